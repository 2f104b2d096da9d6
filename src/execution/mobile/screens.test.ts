/*
 * Checks that an element recorded on one mobile screen is recognised on a later one, or that the
 * search gives up rather than name a look-alike. Two short texts describe the screen before and
 * after; a builder from `screens` turns each into a set of elements, where `meant` marks the
 * starred one. `describeElement` makes a selector from the first screen, and `findInSource` runs
 * it against the second. The largest table searches with the default purpose, while later tests
 * pass 'value' or 'presence', for which a different answer can be right after the same kind of
 * change.
 */
import { expect, test } from 'vitest';
import { describeElement } from '../../mobile/main/source/identify-element.ts';
import { findInSource } from './find-element.ts';
import { wordsOf } from './row-texts.ts';
import { screens } from './testing/screens.ts';

/**
 * Builds the before and after texts of one sheet about signing out, to be spread into a row of
 * `cases`; the declared pair type is what lets the spread fill exactly the last two places. The
 * star on the second text depends on the names being equal. With 'Pixel 7' twice it begins '*Sign
 * out of Pixel 7?' and has to be found although the day and the town differ. With 'Galaxy Tab' as
 * the other name there is no star, so the button has to be refused although it still says 'Sign
 * out'.
 */
const elsewhere = (one: string, other: string): [string, string] => [
  `*Sign out of ${one}?; Sign out; Last used today in Leeds.`,
  `${one === other ? '*' : ''}Sign out of ${other}?; Sign out; Last used 3 May in Hull.`,
];

/** What has a star was recorded, and is what has to be found, if it is there. */
const cases: [name: string, kind: keyof typeof screens, before: string, after: string][] = [
  [
    'a person who moved',
    'people',
    'Ann; Admin | *Bob; Guest | Cid; Guest',
    'Eve; Guest | Cid; Admin | *Bob; Admin',
  ],
  [
    'a person who has gone',
    'people',
    'Ann; Admin | *Bob; Guest | Cid; Guest',
    'Ann; Admin | Dan; Guest | Cid; Guest',
  ],
  [
    'a guest whose room somebody else has now',
    'people',
    'Birch; Ines Falk | *Cedar; Kay Garland | Oak; Otto Brandt',
    'Birch; Ines Falk | Cedar; Hugo Weiss | Oak; Otto Brandt',
  ],
  [
    'a boat whose berth another one has now',
    'people',
    'A 3; Seagull | *A 4; Northern Star | B 1; Old Tom',
    'A 4; Albatross | B 1; Old Tom | A 3; Seagull | *C 12; Northern Star',
  ],
  [
    'a group that somebody else leads',
    'people',
    'Group 1; Ida Fell | *Group 3; Jon Oker | Group 4; Kim Poe',
    'Group 1; Ida Fell | Group 3; Lea Dorn | Group 4; Kim Poe | Group 5; Jon Oker',
  ],
  [
    'a line that ends elsewhere, where another one ends as it did',
    'people',
    'Line 4; North Harbour | *Line 12; Old Market | Line 31; City Zoo',
    'Line 4; City Zoo | Line 12; North Harbour | Line 31; Old Market',
  ],
  [
    'a desk of somebody else, whose name can be pressed',
    'desks',
    'D 11; Ann | *D 12; Bob | D 15; Cid',
    'D 11; Ann | D 12; Dan | D 15; Cid',
  ],
  [
    'the only car below a title, now another',
    'titled',
    '*Your car; Blue van; Market; Unlock',
    'Your car; Red bus; Station; Unlock',
  ],
  [
    'what is ordered whatever is cooked',
    'titled',
    '*Today; Lentil soup; Apple cake; Order lunch',
    '*Today; Fish fingers; Yoghurt; Order lunch',
  ],
  [
    'the start of an app, in a list of its own',
    'iosOrders',
    '*Hello Mina; Nearest taxi: 4 min',
    '*Hello Mina; Nearest taxi: 11 min',
  ],
  [
    'the only visit to a doctor, now of another child',
    'iosOrders',
    '*Dr Weiss; For: Mila',
    'Dr Weiss; For: Jonas',
  ],
  ['the only filter, now another', 'chips', '*Vegan', 'Spicy'],
  [
    'a hotel that costs more, below one for its old price',
    'people',
    'Adria; € 92 | *Mimosa; from € 120',
    'Falken; from € 120 | *Mimosa; from € 131',
  ],
  [
    'a car that is parked until another time',
    'cards',
    'G 412; until 14:30 | *G 98; until 15:00',
    'G 220; until 15:00 | G 412; until 13:10 | *G 98; until 11:45',
  ],
  [
    'a recipe that takes as long as another one',
    'recipes',
    'Soup; 35 min | *Pie; 60 min | Duck; 120 min',
    'Quiche; 60 min | Duck; 120 min | *Pie; 60 min',
  ],
  [
    'a recipe that has gone',
    'recipes',
    'Soup; 35 min | *Pie; 60 min | Duck; 120 min',
    'Soup; 35 min | Quiche; 60 min | Duck; 120 min',
  ],
  [
    'a visit to the same person, later',
    'flights',
    '08:00; Mrs Lane | *09:15; Mr Okoro',
    '08:00; Mr Lennox | 09:15; Mrs Lane | *12:00; Mr Okoro',
  ],
  [
    'a mail of yesterday, in a list with several of one person',
    'mail',
    'Ann; Minutes; 10:10 | *Bob; Contract; 09:30 | Ann; Lunch?; 09:30',
    'Eve; Offer; 09:30 | Ann; Minutes; Mar 4 | *Bob; Contract; Mar 4 | Ann; Lunch?; Mar 4',
  ],
  [
    'a point whose number begins as a Hungarian Friday does',
    'people',
    'P-1040; 8 May | *P-1052; 7 May | P-1060; 1 May',
    'P-1055; 7 May | *P-1052; 9 May | P-1040; 8 May',
  ],
  [
    'an album below its band, which has another one with as many songs',
    'mail',
    'Ada Wren; Blue Hours; 12 songs | *Harbours; Northbound; 10 songs | Moss; Glass; 8 songs',
    'Harbours; Silver; 10 songs | Moss; Glass; 8 songs | *Harbours; Northbound; 11 songs',
  ],
  [
    'a locker that only its number names',
    'people',
    '11; free | *12; free | 14; in use | 15; free',
    '8; free | 11; in use | *12; in use | 15; free',
  ],
  [
    'a customer who comes at another time',
    'mail',
    '10:00; Kay Garland; cut | *11:00; Hugo Weiss; beard | 13:00; Ida Moor; cut',
    '11:00; Ole Brandt; beard | 12:00; Kay Garland; cut | *15:30; Hugo Weiss; beard',
  ],
  [
    'a list that shows another choice',
    'choices',
    'Press; Read | *Interns; None | Guests; Read',
    'Guests; None | Press; Write | *Interns; Read',
  ],
  [
    'the only account, where something else was paid last',
    'accounts',
    '*Balance; € 1204; Last: Corner Shop',
    '*Balance; € 988; Last: Blue Lamp',
  ],
  [
    'what is done below a greeting',
    'accounts',
    '*Good morning, Kay; € 310; Bakery Holm, € 4.20',
    '*Good evening, Kay; € 88; Cinema Astoria, € 23.00',
  ],
  [
    'the only scooter, which each run of a test hires anew',
    'accounts',
    '*Your rental; 62 %; Scooter 4417',
    '*Your rental; 48 %; Scooter 9020',
  ],
  ['a list that has gone', 'choices', 'Press; Read | *Interns; None', 'Press; Read | Guests; None'],
  ['a person behind a state', 'people', 'Open; Ann | Open; Bob | *Paid; Cid', 'Paid; Ann | *Open; Cid'],
  [
    'a person behind a state who has gone',
    'people',
    'Open; Ann | Open; Bob | *Paid; Cid',
    'Open; Ann | Paid; Dan',
  ],
  [
    'a person behind a state that each has another of',
    'people',
    'Open; Ann | Paid; Bob | *Shipped; Cid',
    'Shipped; Ann | *Paid; Cid | Open; Bob',
  ],
  [
    'a person who has gone, behind such a state',
    'people',
    '準備中; 田中 花子 | *発送済み; 佐藤 健',
    '準備中; 田中 花子 | 発送済み; 高橋 愛',
  ],
  [
    'a person who has gone, behind what may be a state',
    'boxedOrders',
    'Avoin; Ann | *Maksettu; Bob',
    'Avoin; Ann | Maksettu; Eve',
  ],
  [
    'a teaser, now of another show',
    'titled',
    '*Today; Winter birds; Museum; Kup bilety',
    '*Today; The sea in glass; Harbour Hall; Kup bilety',
  ],
  [
    'a letter, where its sender has written again',
    'people',
    'Mia Stone; Lunch on Friday with Ann | *City Library; Your books are due | Blue Bank; Your new statement',
    'City Library; Your card expires soon | Mia Stone; Lunch on Friday with Ann | Blue Bank; Your new statement',
  ],
  [
    'a chat that goes on in long sentences',
    'mail',
    'Mia Stone; See you at seven then; 9:40 | *Kay Garland; Where are all the keys?; 8:15 | Tom Reed; Thanks for all your help; 7:00',
    '*Kay Garland; Found them in my coat; 11:15 | Mia Stone; See you at seven then; 9:40 | Tom Reed; Thanks for all your help; 7:00',
  ],
  [
    'a passenger on another seat',
    'people',
    '11A; Ann | *12B; Kay Garland | 14C; Tom',
    '11A; Ann | 12B; Hugo Weiss | 14C; Tom | *17F; Kay Garland',
  ],
  ['a seat that is taken', 'slots', '12A | *12B | 12C | 12D', '12A | 12C | 12D'],
  [
    'a guest in another room with three digits',
    'people',
    '101; Ann Bell | *102; Kay Garland | 104; Tom Reed',
    '101; Ann Bell | 102; Hugo Weiss | *107; Kay Garland | 104; Tom Reed',
  ],
  [
    'a train that leaves at any minute, from another platform',
    'mail',
    '09:12; Leeds; Platform 4 | *10:12; Leeds; Platform 4 | 11:12; Leeds; Platform 2',
    '*10:12; Leeds; Platform 7 | 11:12; Leeds; Platform 2 | 12:12; Leeds; Platform 4',
  ],
  ['the only card below a word for its kind', 'cards', '*Invitation; Book club', 'Invitation; Chess club'],
  ['the only card, now another', 'cards', '*Ann; Admin', 'Eve; Admin'],
  ['the only file, now the next one', 'cards', '*backup-01.zip; 3 MB', 'backup-02.zip; 3 MB'],
  ['the only card of then', 'cards', '*Ann; Admin', 'Eve; Admin | *Ann; Guest'],
  [
    'a product without a box',
    'stacked',
    'Tea; € 4 | *Milk; € 1 | Salt; € 2',
    'Oil; € 1 | Tea; € 4 | *Milk; € 2',
  ],
  ['a product without a box that has gone', 'stacked', 'Tea; € 4 | *Milk; € 1', 'Tea; € 4 | Oil; € 1'],
  [
    'a payment of the same sum on another day',
    'payments',
    '*Bakery; € 4; 1 May | Bakery; € 9; 2 May',
    'Bakery; € 4; 4 May | Bakery; € 9; 2 May',
  ],
  [
    'one of two namesakes',
    'people',
    'Bob; Admin | *Bob; Guest | Ann; Guest',
    'Ann; Guest | *Bob; Guest | Bob; Admin',
  ],
  [
    'one of two namesakes who has gone',
    'people',
    'Bob; Admin | *Bob; Guest | Ann; Guest',
    'Bob; Admin | Eve; Guest | Ann; Guest',
  ],
  ['a person who was alone', 'people', '*Bob; Guest', 'Ann; Guest | *Bob; Guest'],
  ['a person who was alone and has gone', 'people', '*Bob; Guest', 'Ann; Guest'],
  [
    'the menu of a file',
    'overflow',
    'backup-2024-05-01.zip; 3 MB | *backup-2024-05-02.zip; 3 MB',
    '*backup-2024-05-02.zip; 4 MB | backup-2024-05-03.zip; 3 MB',
  ],
  [
    'the menu of a file that has gone',
    'overflow',
    '*backup-2024-05-01.zip; 3 MB | backup-2024-05-02.zip; 3 MB',
    'backup-2024-05-02.zip; 3 MB | backup-2024-05-03.zip; 3 MB',
  ],
  [
    'a flight known by its time',
    'flights',
    '09:15; KLM | *10:15; KLM | 11:15; KLM',
    '*10:15; KLM | 11:15; KLM | 12:15; KLM',
  ],
  [
    'a flight that has gone',
    'flights',
    '09:15; KLM | *10:15; KLM | 11:15; KLM',
    '11:15; KLM | 12:15; KLM | 13:15; KLM',
  ],
  [
    'the only flight of its airline, at another time',
    'flights',
    '09:15; Iberia | *10:15; KLM',
    '09:15; Iberia | 13:15; KLM',
  ],
  ['the only flight of all, at another time', 'flights', '*10:15; KLM', '13:15; KLM'],
  [
    'the only flight of its airline, now two others',
    'flights',
    '09:15; Iberia | *10:15; KLM',
    '13:15; KLM | 15:15; KLM',
  ],
  [
    'an order that is made anew for each test',
    'flights',
    '14:02; Kay | *14:03; Bob',
    '15:31; Kay | *15:33; Bob',
  ],
  ['a free time', 'slots', '09:00 | *09:30 | 10:00 | 10:30', '*09:30 | 10:30'],
  ['a time that is taken', 'slots', '09:00 | *09:30 | 10:00 | 10:30', '09:00 | 10:00 | 10:30 | 11:00'],
  ['a photo where it was', 'photos', ' |  | * |  | ', ' |  | * |  | '],
  ['a photo of fewer', 'photos', ' |  | * |  | ', ' |  |  | '],
  ['a photo of more', 'photos', ' |  | * |  | ', ' |  |  |  |  | '],
  ['the only photo, now two', 'photos', '*', ' | '],
  [
    'a photo known by its description',
    'datedPhotos',
    'Photo, 3 May 14:22 | *Photo, 4 May 09:10',
    'Photo, 5 May 10:00 | Photo, 3 May 14:22 | *Photo, 4 May 09:10',
  ],
  [
    'a described photo that has gone',
    'datedPhotos',
    'Photo, 3 May 14:22 | *Photo, 4 May 09:10',
    'Photo, 3 May 14:22 | Photo, 5 May 10:00',
  ],
  ['a task', 'tasks', 'Buy milk | *Call Ann | Pay rent', 'Buy bread | Buy milk | *Call Ann'],
  ['a task that has gone', 'tasks', 'Buy milk | *Call Ann | Pay rent', 'Buy milk | Pay rent | Water plants'],
  ['a task that the box itself says', 'ticks', 'Buy milk | *Call Ann', '*Call Ann | Buy milk'],
  ['a task that the box itself said', 'ticks', 'Buy milk | *Call Ann', 'Buy milk | Call Bob'],
  [
    'a setting that is on now',
    'settings',
    'Wi-Fi; Home; ON | *Bluetooth; Off; OFF | NFC; Off; OFF',
    'Wi-Fi; Home; ON | Hotspot; Off; OFF | *Bluetooth; 1 device; ON | NFC; Off; OFF',
  ],
  [
    'a setting that has gone',
    'settings',
    'Wi-Fi; Home; ON | *Bluetooth; Off; OFF | NFC; Off; OFF',
    'Wi-Fi; Home; ON | NFC; Off; OFF | Hotspot; Off; OFF',
  ],
  [
    'an alarm',
    'alarms',
    '07:00; Mon; ON | *08:30; Mon; OFF',
    '06:00; Mon; ON | 07:00; Mon; ON | *08:30; Mon; ON',
  ],
  [
    'an alarm that has gone',
    'alarms',
    '07:00; Mon; ON | *08:30; Mon; OFF',
    '07:00; Mon; ON | 09:30; Mon; OFF',
  ],
  [
    'a mail below newer ones',
    'mail',
    'Ann; Lunch?; 09:10 | *Bob; Invoice 12; 08:00',
    'Cid; Hello; 11:00 | Ann; Lunch?; 09:10 | *Bob; Invoice 12; Yesterday',
  ],
  [
    'a mail that has gone',
    'mail',
    'Ann; Lunch?; 09:10 | *Bob; Invoice 12; 08:00',
    'Cid; Hello; 08:00 | Ann; Lunch?; 09:10',
  ],
  [
    'a product in the basket',
    'cart',
    'Tea; € 4; 1 | *Coffee; € 6; 1 | Milk; € 1; 1',
    'Milk; € 1; 2 | *Coffee; € 7; 3',
  ],
  [
    'a product that is not in the basket',
    'cart',
    'Tea; € 4; 1 | *Coffee; € 6; 1 | Milk; € 1; 1',
    'Tea; € 4; 1 | Cocoa; € 6; 1 | Milk; € 1; 1',
  ],
  [
    'a payment in a shop of several',
    'payments',
    'Bakery; € 4; 1 May | *Bakery; € 9; 2 May | School; € 4; 2 May',
    'Club; € 4; 3 May | Bakery; € 4; 1 May | *Bakery; € 9; 2 May',
  ],
  [
    'a payment that has gone',
    'payments',
    'Bakery; € 4; 1 May | *Bakery; € 9; 2 May | School; € 4; 2 May',
    'Bakery; € 4; 1 May | Bakery; € 7; 3 May | School; € 4; 2 May',
  ],
  [
    'a payment of the same sum elsewhere',
    'payments',
    'Bakery; € 4; 1 May | *Bakery; € 9; 2 May',
    'Bakery; € 4; 1 May | Club; € 9; 3 May',
  ],
  [
    'an order known by its number',
    'people',
    '#1044; Open | *#1045; Open',
    '#1044; Open | *#1045; Paid | #1046; Open',
  ],
  [
    'a contact drawn in one piece',
    'drawn',
    'Ann; Seen today | *Bob; Seen today',
    '*Bob; Seen yesterday | Ann; Seen today',
  ],
  [
    'a contact drawn in one piece who has gone',
    'drawn',
    'Ann; Seen today | *Bob; Seen today',
    'Ann; Seen today | Cid; Seen today',
  ],
  [
    'the button of another dialog of the app',
    'dialog',
    '*Keep your changes?; Save',
    'Delete all orders?; Delete',
  ],
  ['the button of the same dialog', 'dialog', '*Keep your changes?; Save', '*Keep 3 changes?; Save'],
  [
    'the button of another dialog of the system',
    'dialog',
    '*Saved.; OK; android:id/button1',
    'Delete all?; Delete; android:id/button1',
  ],
  [
    'a text that is a button, in another dialog',
    'dialog',
    '*Keep?; Save; primary; TextView',
    'Delete?; Delete; primary; TextView',
  ],
  [
    'the question about a thing whose name says how something is',
    'dialog',
    '*Delete “Running 2025”?; Delete',
    'Delete “Wedding dance”?; Delete',
  ],
  ['a button with another number', 'dialog', '*Seats; Table 4', 'Seats; Table 7'],
  ['a button with another count', 'dialog', '*Basket; Pay (4)', '*Basket; Pay (7)'],
  ['a button that says more now', 'dialog', '*Basket; Save; save', '*Basket; Save all; save'],
  ['a button without an id that says more now', 'dialog', '*Basket; Save; ', '*Basket; Save all; '],
  [
    'a button whose word another one has',
    'dialog',
    '*Plan; Delete; delete',
    'Plan; Delete account; delete_account',
  ],
  [
    'a chat with newer words',
    'chats',
    '*Mum, See you at 7, 09:40 | Ann, Lunch?, 09:00',
    'Ann, Yes, 10:00 | *Mum, On my way, 11:12',
  ],
  [
    'a chat that has gone',
    'chats',
    '*Mum, See you at 7, 09:40 | Ann, Lunch?, 09:00',
    'Dad, See you at 7, 09:40 | Ann, Lunch?, 09:00',
  ],
  [
    'a switch of a tablet that is on now',
    'iosSwitches',
    'Wi-Fi; 1 | *Bluetooth; 0',
    'Flight mode; 0 | Wi-Fi; 1 | *Bluetooth; 1',
  ],
  ['a lamp that is on now', 'chats', '*Kitchen, Off | Hall, On', 'Hall, Off | *Kitchen, On'],
  [
    'a setting with another value',
    'values',
    '*Language; English | Region; Malta',
    'Region; Malta | *Language; Suomi | Currency; Euro',
  ],
  ['a switch of a tablet that has gone', 'iosSwitches', 'Wi-Fi; 1 | *Bluetooth; 0', 'Wi-Fi; 1 | Hotspot; 0'],
  ['an order on a tablet', 'iosOrders', 'Ann; € 4 | *Bob; € 4', '*Bob; € 5 | Cid; € 4'],
  ['an order on a tablet that has gone', 'iosOrders', 'Ann; € 4 | *Bob; € 4', 'Ann; € 4 | Cid; € 4'],
  ['a photo in a frame', 'framedPhotos', ' | * | ', ' | * | '],
  ['a photo in a frame of more', 'framedPhotos', ' | * | ', ' |  |  | '],
  ['a bare button', 'toolbar', ' | * | ', ' | * | '],
  ['a bare button beside a new one', 'toolbar', ' | * | ', ' |  |  | '],
  [
    'a box beside its text',
    'flatTasks',
    'Buy milk | *Call Ann | Pay rent',
    'Buy bread | Buy milk | *Call Ann',
  ],
  [
    'a box whose text has gone',
    'flatTasks',
    'Buy milk | *Call Ann | Pay rent',
    'Buy milk | Call Bob | Pay rent',
  ],
  [
    'a field whose word another one has',
    'form',
    'mail; Email | *password; Password',
    'mail; Email | new; New password',
  ],
  [
    'an order without a box',
    'drawnOrders',
    'Ann; Open | *Bob; Open | Cid; Paid',
    'Eve; Open | Ann; Paid | *Bob; Paid',
  ],
  [
    'an order without a box that has gone',
    'drawnOrders',
    'Ann; Open | *Bob; Open | Cid; Paid',
    'Ann; Open | Eve; Open | Cid; Paid',
  ],
  ['an order in boxes', 'boxedOrders', 'Ann; Open | *Bob; Open', 'Eve; Open | Ann; Paid | *Bob; Paid'],
  ['an order in boxes that has gone', 'boxedOrders', 'Ann; Open | *Bob; Open', 'Ann; Open | Eve; Open'],
  ['the only order of then', 'boxedOrders', '*Bob; Open', 'Eve; Open | *Bob; Open'],
  ['the only order of then, now two others', 'boxedOrders', '*Bob; Open', 'Eve; Open | Ann; Open'],
  [
    'a product whose buttons stand in a box of their own',
    'halves',
    'Tea; € 4; 1 | *Milk; € 1; 1 | Salt; € 2; 3',
    'Oil; € 1; 1 | Tea; € 4; 2 | *Milk; € 1; 5',
  ],
  [
    'a product that has gone, whose buttons stood in a box of their own',
    'halves',
    'Tea; € 4; 1 | *Milk; € 1; 1 | Salt; € 2; 3',
    'Tea; € 4; 1 | Oil; € 1; 1 | Salt; € 2; 3',
  ],
  ['a post that more people like', 'posts', 'Ann; Hi; 12 | *Bob; Yes; 7', '*Bob; Yes; 12 | Eve; No; 7'],
  ['a post that has gone', 'posts', 'Ann; Hi; 12 | *Bob; Yes; 7', 'Ann; Hi; 14 | Eve; No; 7'],
  ['a row named by a button', 'plants', 'Fern; Dry | *Ivy; Wet', 'Palm; Dry | *Ivy; Dry | Fern; Wet'],
  ['a row named by a button that has gone', 'plants', 'Fern; Dry | *Ivy; Wet', 'Fern; Dry | Palm; Wet'],
  [
    'a light of a room',
    'rooms',
    'Hall; Light; Fan | *Kitchen; Light; Oven',
    'Attic; Light; Fan | *Kitchen; Light; Fan; Oven | Hall; Light; Fan',
  ],
  [
    'a light of a room that has gone',
    'rooms',
    'Hall; Light; Fan | *Kitchen; Light; Oven',
    'Hall; Light; Fan | Attic; Light; Oven',
  ],
  ['a light below a heading', 'headings', '*Hall; Light | Attic; Light', 'Attic; Light | *Hall; Light'],
  ['a light whose heading has gone', 'headings', '*Hall; Light | Attic; Light', 'Attic; Light | Bath; Light'],
  [
    'a day of a week with other plans',
    'boxedOrders',
    '*Monday; Rest | Tuesday; Run | Wednesday; Rest',
    '*Monday; Run | Tuesday; Rest | Wednesday; Rest',
  ],
  [
    'what somebody has asked who asked twice, now asked by another',
    'boxedOrders',
    '*Ann; Holiday | Bob; Costs | Ann; A chair',
    'Eve; Holiday | Bob; Costs | Ann; A chair',
  ],
  ['a person with a letter for a face', 'faces', 'Ann; Hi | *Bob; Yes | Cid; No', '*Bob; Bye | Ben; Yes'],
  [
    'a person with a letter for a face who has gone',
    'faces',
    'Ann; Hi | *Bob; Yes | Cid; No',
    'Ann; Hi | Ben; Yes | Cid; No',
  ],
  ['a day of another month', 'days', '4 May 2025 | *5 May 2025', '4 June 2025 | 5 June 2025'],
  ['a field called like its label', 'labelled', '*Email | Password', 'Name | *Email | Password'],
  [
    'a caller without a name',
    'faces',
    '*+49 171 5550101; Hi | Ann; Yes | Bob; No',
    'Ann; Yes | Bob; No | *+49 171 5550101; Bye | +49 171 5550199; Hi',
  ],
  [
    'the button of a page that greets somebody else',
    'profile',
    '*Hello Ann; Email',
    '*Hello Bob; Name; Email',
  ],
  ['the button of a player once the song has changed', 'player', '*Blue; Ann; 3:20', '*Away; Bob; 4:05'],
  [
    'what a recipe for more persons takes',
    'tasks',
    '2 eggs | *200 g flour',
    '3 eggs | *250 g flour | 1 l milk',
  ],
  ['what a recipe takes no more', 'tasks', '2 eggs | *200 g flour', '2 eggs | 200 g sugar'],
  ['a tile that has moved', 'apps', 'Mail | *Maps | Notes', 'Bank | Mail | Notes | *Maps'],
  ['a tile that has gone', 'apps', 'Mail | *Maps | Notes', 'Mail | Music | Notes'],
  [
    'a tank known by its number',
    'people',
    '1; Ready | *2; Paused | 3; Ready',
    '1; Paused | *2; Ready | 3; Ready',
  ],
  ['a note in a field', 'notes', 'Milk | *Bread | Eggs', 'Rice | Milk | *Bread'],
  ['a note in a field that has gone', 'notes', 'Milk | *Bread | Eggs', 'Milk | Butter | Eggs'],
  [
    'the only hotel, now for more',
    'cards',
    '*Sol, Palma; from €90',
    'Mar, Palma; from €80 | *Sol, Palma; from €95',
  ],
  ['a tab that has gone', 'tabs', '*Home; Home; Orders', 'Home; Orders; Profile'],
  [
    'the only payment in a shop, now another',
    'payments',
    '*Bakery; € 9; 2 May | School; € 4; 2 May',
    'Bakery; € 7; 6 May | School; € 4; 2 May',
  ],
  [
    'a payment below newer ones',
    'bookings',
    '*Bakery; -€ 9; Today | School; -€ 4; 2 May',
    'Bakery; -€ 7; Today | *Bakery; -€ 9; Yesterday',
  ],
  ['the only payment of all, now another', 'bookings', '*Bakery; -€ 9; 2 May', 'Bakery; -€ 7; 2 May'],
  [
    'an invoice from the same sender',
    'chats',
    '*Billing, Your invoice 8841, 09:55 | Ann, Lunch?, 09:00',
    'Billing, Your invoice 8907, 09:55 | Ann, Lunch?, 09:00',
  ],
  ['the only advertisement, now a like one', 'cards', '*Red bike, as new; York', 'Blue bike, as new; York'],
  [
    'somebody with another telephone number',
    'people',
    'Ann; +44 20 1100 | *Bob; +44 20 2200 | Cid; +44 20 3300',
    'Ann; +44 20 1100 | *Bob; +44 20 2255 | Cid; +44 20 3300',
  ],
  [
    'a guest in another room',
    'people',
    'Ann; Room 104 | *Bob; Room 112 | Cid; Room 120',
    'Ann; Room 104 | *Bob; Room 115 | Cid; Room 120',
  ],
  [
    'a car whose plate begins as "ab 14:30" does, after it has gone',
    'people',
    'TR 263; Ann | *AB 601; Bob | KL 421; Cid',
    'TR 263; Ann | TR 740; Bob | KL 421; Cid',
  ],
  [
    'the greeting of somebody else',
    'cards',
    '*Good morning, Kay; 120 points',
    '*Good morning, Hugo; 40 points',
  ],
  ['the news', 'cards', '*The bridge is closed for repairs; 2 May', '*A new pool has opened in York; 3 May'],
  [
    'the button of a dialog about another order',
    'dialog',
    '*Delete order 1204?; Delete',
    '*Delete order 1377?; Delete',
  ],
  ['the button of a like dialog', 'dialog', '*Delete this photo?; Delete', 'Delete this album?; Delete'],
  [
    'what is done with another watch, in a language that writes all things like names',
    'sheet',
    '*Omars Uhr vergessen?; Vergessen',
    'Nilas Uhr vergessen?; Vergessen',
  ],
  ['what is done with another channel', 'sheet', '*Garden talk; Mute', 'Chess news; Mute'],
  ['what is done with a member who was elsewhere', 'sheet', ...elsewhere('Pixel 7', 'Pixel 7')],
  ['what is done with another member', 'sheet', ...elsewhere('Pixel 7', 'Galaxy Tab')],
  [
    'a photo of the minute before',
    'datedPhotos',
    'Photo taken on 3 May 2024, 10:11 | *Photo taken on 3 May 2024, 10:12',
    'Photo taken on 3 May 2024, 10:11 | Photo taken on 2 May 2024, 10:12',
  ],
  [
    'a list with more songs, read out without a comma',
    'spoken',
    'Morning 12 songs | *Evening 31 songs',
    'Focus 31 songs | *Evening 32 songs',
  ],
  [
    'a chat that goes on, read out without a comma',
    'spokenRows',
    'Ann Reed ok 09:58 | *Kay Garland See you at 7 09:40',
    '*Kay Garland Did you eat? 10:12 | Ann Reed See you at 7 09:40',
  ],
  [
    'the only chat, read out without a comma, now one of two',
    'spokenRows',
    '*Kay Garland See you at 7 09:40',
    'Ann Reed ok 09:58 | *Kay Garland Did you eat? 10:12',
  ],
  [
    'a task behind its day, when another one has that day',
    'chats',
    'Today, Call Ann | *1 June, Buy stamps | Tomorrow, Mend the roof',
    'Today, Buy bread | 1 June, Pay rent | *Tomorrow, Buy stamps',
  ],
  [
    'a chat that has gone, read out without a comma',
    'spokenRows',
    'Ann Reed ok then 09:58 | *Kay Garland See you at 7 09:40',
    'Ann Reed ok then 09:58 | Ida Fell See you at 7 09:40',
  ],
  [
    'a task of the evening that stands under the morning, too',
    'sections',
    'Morning; Zinc; Iron | *Evening; Zinc',
    'Morning; Iron; Zinc | *Evening; Zinc; Iron',
  ],
  ['a car that is parked elsewhere', 'people', 'YK 19; Zone 4401 | *YK 21; Zone 4410', '*YK 21; Zone 4401'],
  [
    'somebody to share with, among others now',
    'sharing',
    'Mum, Messages | *Kay Garland, Messages',
    '*Kay Garland, Messages | Tom Hale, Messages',
  ],
  ['the menu of the only medicine, now of another', 'dots', '*Iron; 08:00', 'Zinc; 08:00'],
  [
    'a pet of which something else is asked today',
    'pictured',
    '*Bello, 3; Comes from York',
    '*Bello, 3; Who takes me to Leeds?',
  ],
  [
    'a club that costs more',
    'stacked',
    'Chess Club; £5 a month | *Riverside Gym; £28 a month',
    '*Riverside Gym; £30 a month | Chess Club; £28 a month',
  ],
  [
    'a row that says less than the others, with nothing around each',
    'uneven',
    'Bread; New; € 3 | *Milk; € 2 | Salt; € 1',
    'Milk powder; € 2 | *Milk; Sale; € 1 | Bread; € 3',
  ],
  [
    'a row below one whose name the edge of the screen has cut off',
    'uneven',
    'Bread; € 3 | *Milk; € 2 | Salt; € 1',
    '€ 3 | *Milk; € 2 | Salt; € 1',
  ],
  [
    'a row that has gone from between such ones',
    'uneven',
    'Bread; New; € 3 | *Milk; € 2 | Salt; € 1',
    'Bread; New; € 3 | Rice; € 2 | Salt; € 1',
  ],
  ['the only row, now one of two', 'bookings', '*Bob; York; 3 May', 'Ann; York; 3 May | *Bob; York; 4 May'],
  [
    'the only row, read out in one piece',
    'pressedRows',
    '*Bob; Seen today; York',
    '*Bob; Seen yesterday; York',
  ],
  [
    'one of several of one name, each of which says something else by now',
    'pressedRows',
    'Barn; Pool; 2 faults | *Clinic; Otley; 11 faults; late',
    'Clinic; Guiseley; 11 faults; late | Barn; Pool; 2 faults | Clinic; Otley; 7 faults; on schedule',
  ],
  ['the only row, now another', 'pressedRows', '*Bob; Seen today; York', 'Ann; Seen today; York'],
  ['the only doctor, now another', 'cards', '*Dr. Weiss; 3 May', 'Dr. Sato; 3 May'],
  ['the only file, now that of the day before', 'cards', '*log-05-06.zip; 12 MB', 'log-05-05.zip; 12 MB'],
  [
    'a patient who comes for something else',
    'people',
    'Blood test; Ann Reed | *Vaccination; Kay Garland | Vaccination; Tom Hale',
    '*Blood test; Kay Garland | Vaccination; Tom Hale | Blood test; Ann Reed',
  ],
  [
    'somebody on a day, who is there on another one, too',
    'headings',
    'Mon 4 May; Ann | *Tue 5 May; Ann',
    '*Tue 5 May; Ann | Wed 6 May; Ann',
  ],
  [
    'somebody who is there only on another day now',
    'headings',
    'Mon 4 May; Ann | *Tue 5 May; Ann',
    'Mon 4 May; Ann | Tue 5 May; Bob',
  ],
  [
    'a thing of a room that is told',
    'toldRooms',
    'Hall; Lamp; Fan | *Study; Lamp; Fan',
    '*Study; Lamp; Fan | Hall; Lamp; Fan',
  ],
  [
    'the same thing of another room',
    'toldRooms',
    'Hall; Lamp; Fan | *Study; Lamp; Fan',
    'Hall; Lamp; Fan | Attic; Lamp; Fan',
  ],
  ['a pet to choose, with its picture', 'pictured', '*Bello, 3; York', 'Minka, 3; York'],
  [
    'an appointment behind its time, later',
    'chats',
    '9:00 – 9:15: Meeting, Leeds | *10:30 – 11:00: Dentist, York',
    '*11:30 – 12:00: Dentist, York | 10:30 – 11:00: Meeting, Leeds',
  ],
  [
    'an appointment at the same time',
    'chats',
    '9:00 – 9:15: Meeting, Leeds | *10:30 – 11:00: Dentist, York',
    '9:00 – 9:15: Meeting, Leeds | 10:30 – 11:00: Hairdresser, York',
  ],
  [
    'a parcel that comes on another day',
    'people',
    'Garden hose; Arrives Tuesday | *Winter boots; Arrives Wednesday | Coffee beans; Arrives Thursday',
    'Coffee beans; Arrives Wednesday | Summer boots; Arrives Friday | *Winter boots; Arrives today',
  ],
  [
    'a room that the same person has until another day',
    'people',
    'Birch; Ann Reed until Friday | *Oak; Kay Garland until Monday | Cedar; Tom Hale until Sunday',
    'Birch; Ann Reed until Friday | *Oak; Kay Garland until Friday | Cedar; Tom Hale until Sunday',
  ],
  [
    'a room that somebody else has until that day',
    'people',
    'Birch; Ann Reed until Friday | *Oak; Kay Garland until Monday | Cedar; Tom Hale until Sunday',
    'Birch; Ann Reed until Friday | Oak; Hugo Weiss until Monday | Cedar; Tom Hale until Sunday',
  ],
  [
    'one of two chairs, which goes on its way in words of its own',
    'accounts',
    'Chair; £ 40; Delivered | *Chair; £ 60; Being packed | Table; £ 40; Delivered',
    'Chair; £ 40; Being packed | *Chair; £ 60; Delivered | Table; £ 40; Delivered',
  ],
  [
    'one of two chairs that only their states tell',
    'people',
    'Chair; Packed | *Chair; Sent | Table; Packed',
    'Table; Packed | *Chair; Sent | Chair; Packed',
  ],
  [
    'a song of a band whose other one was called like a state',
    'people',
    'The Tides; Away | *The Tides; North | Ana Sol; Winter',
    'Ana Sol; Winter | *The Tides; North',
  ],
  [
    'one of two such chairs, once both have gone on',
    'people',
    'Chair; Packed | *Chair; Sent | Table; Packed',
    'Chair; Sent | Chair; Delivered | Table; Packed',
  ],
  [
    'a day of another month, read out with it',
    'chats',
    '*3, Monday, May 3, 2027',
    '3, Thursday, June 3, 2027',
  ],
];

// Every row goes through the same steps, and the first column only serves the title. A new row
// needs exactly one decision, which is whether the after text gets a star. Leaving it out does not
// skip the check but reverses it: the search must then refuse, so a forgotten star makes a right
// find count as a failure.
test.each(cases)('finds the right one or none: %s', (_, kind, was, is) => {
  // Both screens come from the same builder, so within a row the differences lie in the texts:
  // which entries there are, their order, their words and the star. A change of layout between two
  // releases needs two builders and is tested further below.
  const [before, after] = [screens[kind](was), screens[kind](is)];
  // The before text must have a star. The exclamation mark only quiets the type checker; without a
  // starred entry `recorded` would be undefined, and reading its type on the next line would throw
  // before anything is compared. Were there several stars, the first in the order of
  // `Object.values` would be the recorded one.
  const recorded = Object.values(before).find(each => each.meant)!;
  // Element types of Apple's XCUITest begin with XCUI, so the recorded element itself tells which
  // platform its screen belongs to. That lets one table mix kinds of both platforms without a
  // column for it. The same value has to go into describing and finding, since the selector is
  // made for one platform.
  const platform = recorded.type.startsWith('XCUI') ? 'ios' : 'android';
  // The selector is made before the later screen is looked at and gets nothing from it, as in a
  // real recording. The element is handed over as a deep copy, so it is not the same object as its
  // counterpart in `before`. Describing it therefore has to work from its contents, because a
  // comparison by identity would find no match, and changes to the copy would leave the screen as
  // it was for the first check below.
  const selector = describeElement(structuredClone(recorded), before, platform);
  // Reduces a search to one of three words, so that a failed check shows at once whether the
  // search gave up or took a neighbour. It closes over the one selector, which is thus used
  // unchanged on both screens. The last two arguments of `findInSource` are left to their defaults
  // here, unlike in the tests for values and presence.
  const look = (elements: typeof before) => {
    const finding = findInSource(selector, elements, platform);
    // An answer without an `element` key counts as a refusal whatever reason it gives, so this
    // table does not tell one kind of refusal from another.
    if (!('element' in finding)) return 'refused';
    // Finding something is not enough, as the found element must be the starred one. For 'Ann;
    // Admin | *Bob; Guest | Cid; Guest' followed by 'Ann; Admin | Dan; Guest | Cid; Guest', taking
    // Dan's element because it stands second and says Guest gives 'wrong', where 'refused' is
    // expected.
    return finding.element.meant ? 'found' : 'wrong';
  };
  // This check has to come with each row, because a selector that matched nothing at all would
  // otherwise pass wherever the element has gone. It also shows that the recorded element can be
  // told from its neighbours before anything has changed. The message marks a failure here as one
  // of the recording and not of the later screen.
  expect(look(before), 'on the same screen').toBe('found');
  // Only the star counts, not whether the old words are still on the screen. In 'a guest whose
  // room somebody else has now', Cedar is still there but Kay Garland is not, so no entry has a
  // star and this is false. In 'a boat whose berth another one has now', A 4 belongs to Albatross,
  // while Northern Star has the star at C 12, so this is true.
  const isThere = Object.values(after).some(each => each.meant);
  // Which text identifies a row differs from case to case, and the selector has to work that out
  // from the first screen. With '08:00; Mrs Lane | *09:15; Mr Okoro' the person counts, so Mr
  // Okoro must be found at 12:00. With '09:15; KLM | *10:15; KLM | 11:15; KLM' the airline tells
  // nothing apart, so the time counts, and a later list from 11:15 to 13:15 must be refused
  // although it is full of KLM flights. A change that helps one of these can easily break the
  // other.
  expect(look(after)).toBe(isThere ? 'found' : 'refused');
});

// Here the layout changes and not only the texts. Each row is recorded with the `icons` builder
// and searched on a screen of the builder named in the third column. The expected result is a
// column of its own, because the star does not decide it: in the last row Bob is still there and
// starred, yet the answer must be 'refused', as his row now has two icons and nothing says which
// one was meant. `as const` keeps the builder names as literals, so that they can index `screens`.
test.each([
  ['in a box of its own', 'Ann | *Bob', 'boxedIcons', '*Bob | Ann', 'found'],
  ['with another id', 'Ann; more | *Bob; more', 'icons', '*Bob; menu | Ann; menu', 'found'],
  ['behind another one', 'Ann | *Bob', 'twoIcons', '*Bob | Ann', 'refused'],
] as const)('The only icon of a row in the next release, %s', (_, was, later, is, result) => {
  // The first text always goes to `icons`, so the recorded row has a single icon. In the second
  // row of the table the same builder is used again, and what differs is the last part of each
  // entry, from 'more' to 'menu'.
  const [before, after] = [screens.icons(was), screens[later](is)];
  const recorded = Object.values(before).find(each => each.meant)!;
  // The platform is fixed to Android for describing and finding alike, so a builder added to this
  // table has to produce Android elements.
  const selector = describeElement(structuredClone(recorded), before, 'android');
  const finding = findInSource(selector, after, 'android');
  // Uses the same three words as the large table, so that 'wrong' stays apart from 'refused'. In
  // the row with two icons, a guess fails whether it hits the starred icon or the other one.
  expect('element' in finding ? (finding.element.meant ? 'found' : 'wrong') : 'refused').toBe(result);
});

/**
 * Rows for questions about what an element says, where its own words may change while it stays the
 * same thing. The star on the after text follows the thing and not the old word. In the first row
 * 'Status | *Paid | Sent | No' becomes 'Status | *Open | Sent | Paid': the answer must be Open,
 * although the word Paid is still on the screen, now beside Sent. Without a star the value has to
 * be reported as missing.
 */
const values: [name: string, kind: keyof typeof screens, before: string, after: string][] = [
  ['what another thing says now', 'texts', 'Status | *Paid | Sent | No', 'Status | *Open | Sent | Paid'],
  ['on a line that has moved', 'pairs', 'Sum | *€ 4 | All | € 5', 'Tax | € 4 | Sum | *€ 6 | All | € 10'],
  ['of what has gone', 'pairs', 'Name | *Ann | Host | Bob | Room | 4', 'Host | Ann | Room | 4'],
  ['above its label', 'figures', '3 | *7 | 9 | Lost | Won | Drawn', '7 | *3 | 1 | Lost | Won | Drawn'],
  ['which another column says now', 'states', 'Ann; Paid; Open | *Bob; Paid; Open', '*Bob; Open; Paid'],
  [
    'that told its row, too',
    'states',
    'Ann; Lunch?; 9:40 | *Bob; Tea?; 8:00',
    'Ann; Tea?; 9:40 | *Bob; Yes; 9:50',
  ],
  ['in a box of its own', 'boxedValues', '*Status; Paid | Sent; No', '*Status; Open | Sent; Paid'],
  ['of a row that has gone', 'states', 'Ann; Paid; Open | *Bob; Paid; Open', 'Ann; Paid; Open'],
  ['in one text with its label', 'texts', '*Status: Paid | Sent: No', 'Sent: Paid | *Status: Open'],
  ['read out with its label', 'chats', '*Status, Paid | Sent, No', '*Status, Open | Sent, Paid'],
  ['that is drawn anew', 'texts', 'Your order is | *AB-1044-X', 'Your order is | *ZK-2210-Q'],
  ['in a greeting', 'texts', '*Hello, Kay | 120 points', '*Hello, Hugo | 40 points'],
  [
    'that has only moved',
    'texts',
    '*Hello, Kay | 120 points',
    'Try our new shop! | *Hello, Kay | 120 points',
  ],
  ['known by its words', 'tasks', 'Milk | *Bread', 'Milk | Rice | *Bread'],
  [
    'that is wrong with a field',
    'forms',
    '*Email; No email | PIN; Too short',
    '*Email; Taken | PIN; Too short',
  ],
  ['of a form without boxes', 'plainForms', '*Email; Required | PIN', '*Email; Taken | PIN; Required'],
  [
    'of a message that another field has now',
    'plainForms',
    '*Email; Required | PIN',
    'Email | PIN; Required',
  ],
  [
    'that is wrong with a field beside others',
    'forms',
    '*Email; Required | PIN',
    'Name; Required | *Email; Required',
  ],
  ['on a tab', 'badges', '*Chats; 3 | Dates | People; 1', '*Chats; 5 | Dates; 3 | People; 1'],
  [
    'on a tab that counts nothing any more',
    'badges',
    '*Chats; 3 | Dates | People',
    'Chats | Dates; 3 | People',
  ],
  ['on a tab, in words', 'badges', '*Chats; New | Dates | Map', 'Chats | Dates; New | Map'],
  ['that is wrong with another field now', 'forms', '*Email; Required | PIN', 'Email | PIN; Required'],
];

// Goes further than the large table in two ways: it checks what the answer says about a change,
// and it requires a missing element to be reported as missing rather than accept just any answer
// without an element.
test.each(values)('What is asked of a value is asked of the same thing: one %s', (_, kind, was, is) => {
  const [before, after] = [screens[kind](was), screens[kind](is)];
  // The two screens are treated alike, but only the first must have a star. `present` is undefined
  // where the after text has none, and that is what chooses the expected answer at the end.
  const [recorded, present] = [before, after].map(screen => Object.values(screen).find(each => each.meant));
  const platform = recorded!.type.startsWith('XCUI') ? 'ios' : 'android';
  // Describing takes no purpose, so the selector is the same as one made for a press. That a value
  // is wanted is said only when searching, which means one selector has to carry enough for either
  // question.
  const selector = describeElement(structuredClone(recorded!), before, platform);
  // Passes the purpose 'value', under which the old words of the element are no proof of identity
  // and new ones no reason to refuse. The fourth argument has to be written out only to reach the
  // fifth.
  const ask = (elements: typeof before) => findInSource(selector, elements, platform, false, 'value');
  // On its own screen the element must be found with nothing reported as changed. `toMatchObject`
  // compares the listed fields by their contents and not by identity. As `recorded` includes its
  // `meant` mark, a neighbour without the mark does not match even if it says the same.
  expect(ask(before)).toMatchObject({ element: recorded, hasChanged: false });
  // Works out from the two elements whether a change has to be reported, so the table needs no
  // column for it. '*Hello, Kay' followed by '*Hello, Hugo' gives true; in the row 'that has only
  // moved' the greeting is the same and only its place differs, which gives false. Where nothing
  // is present, the recorded element is compared with itself, and the resulting false is not used.
  const hasChanged = wordsOf(present ?? recorded!) !== wordsOf(recorded!);
  // A value that has gone must not be replaced by an equal text elsewhere. For 'Name | *Ann | Host
  // | Bob | Room | 4' followed by 'Host | Ann | Room | 4', Ann is still on the screen but now as
  // the host, so the expected answer is missing.
  expect(ask(after)).toMatchObject(present ? { element: present, hasChanged } : { missing: true });
});

// The same change can be right for one purpose and wrong for another. 'Status, Paid' turning into
// 'Status, Open' is still the same value in the table above, but here it counts as missing,
// because whoever asks whether 'Status, Paid' is there also means Paid. A count, a day or a last
// message does not count in that way: 'Inbox, 3' is still there as 'Inbox, 4', and Mum's chat is
// still there with other words at another time.
test.each([
  ['chats', '*Status, Paid | Sent, No', 'Status, Open | Sent, No'],
  ['chats', '*Inbox, 3 | Sent, 1', '*Inbox, 4 | Sent, 1'],
  ['chats', '*Call Ann, Tomorrow | Pay rent, 1 June', '*Call Ann, Overdue | Pay rent, 1 June'],
  ['chats', '*Mum, See you at 7, 09:40 | Ann, Hi, 9:00', '*Mum, On my way, 10:15 | Ann, Hi, 9:00'],
  [
    'spokenRows',
    '*Kay Garland See you at 7 09:40 | Ann Reed Hi 9:00',
    '*Kay Garland Did you eat? 10:12 | Ann Reed Hi 9:00',
  ],
] as const)(
  'Who asks whether a row is there means its name, and its state where it says no more: %s, %s',
  (kind, was, is) => {
    // The builder itself is the callback, so `map` also hands it the index and the whole array,
    // and calls it detached from `screens`. A kind used here must therefore take its text from the
    // first parameter and need neither further ones nor `this`.
    const [before, after] = [was, is].map(screens[kind]);
    // As in the test for values, the first text needs its star, while the second goes without one
    // where the row has to count as missing. In this table that is only the first row.
    const [recorded, present] = [before!, after!].map(screen =>
      Object.values(screen).find(each => each.meant),
    );
    // The platform is written out here and not read from the element's type, so a row added to
    // this table must use a kind that is built of iOS elements.
    const selector = describeElement(structuredClone(recorded!), before!, 'ios');
    // The purpose 'presence' is what makes Paid and Open different answers. With 'value' in its
    // place, the first row would be about what Status says now, and the search would be expected
    // to find it.
    const finding = findInSource(selector, after!, 'ios', false, 'presence');
    // Without a star the answer must say outright that the row is missing. A refusal for some
    // other reason would not do, since the question is whether the row is there.
    expect(finding).toMatchObject(present ? { element: present } : { missing: true });
  },
);

// Holds the screen and the selector fixed and varies only the purpose, so a difference between the
// two answers can come from nothing else.
test('A button is there, whatever its row says beside its name', () => {
  // The button belongs to Bed 5 before and after, and only the person beside that name changes,
  // from Bob to Dan. The row of Bed 4 stays the same, so it gives no reason to report a change.
  const [before, after] = ['Bed 4; Ann | *Bed 5; Bob', 'Bed 4; Ann | *Bed 5; Dan'].map(screens.people);
  const recorded = Object.values(before!).find(each => each.meant)!;
  const selector = describeElement(structuredClone(recorded), before!, 'android');
  // With the default purpose the new person matters: whoever presses a button recorded in Bob's
  // row has to learn that the row now says Dan.
  expect(findInSource(selector, after!, 'android')).toMatchObject({ hasChanged: true });
  // For presence the same difference is not a change, because the question is about the button and
  // Bed 5 still has it. Both checks look at `hasChanged` alone, as the two purposes differ in this
  // flag.
  expect(findInSource(selector, after!, 'android', false, 'presence')).toMatchObject({ hasChanged: false });
});

// Each row gives the text beside the button on the later screen and what has to be told about it.
// With 'Hello Hugo' both wordings must be named, the old one under `before` and the new one under
// `now`. With 'Hello Kay' nothing may be told, although the other text on the card still goes from
// 120 to 40 points, so a mere change of number must not be reported.
test.each([
  ['Hello Hugo', { before: 'Hello Kay', now: 'Hello Hugo' }],
  ['Hello Kay', undefined],
])('What stands beside the only button of its name is told if it is another text: %s', (after, otherName) => {
  // The star is part of the template, so the later card is marked in both rows. The points differ
  // in both as well, which leaves the greeting as the only thing that varies between the two rows.
  const [before, now] = ['*Hello Kay; 120 points', `*${after}; 40 points`].map(screens.cards);
  const recorded = Object.values(before!).find(each => each.meant)!;
  const selector = describeElement(structuredClone(recorded), before!, 'android');
  const finding = findInSource(selector, now!, 'android');
  // Checks the flag and the names together, so that neither can be right without the other. The
  // second entry is false only if the finding has no `otherName` key at all. A key that is present
  // but undefined would give undefined, which `toEqual` does not take for false, so the search has
  // to leave the key out when there is nothing to tell.
  expect([finding, 'otherName' in finding && finding.otherName]).toEqual([
    expect.objectContaining({ hasChanged: otherName !== undefined }),
    otherName ?? false,
  ]);
});

// A row with two names may keep only one of them and still be answered, but then the answer has to
// say so. This does not hold for each pair of texts: in the large table, 'Cedar; Kay Garland'
// followed by 'Cedar; Hugo Weiss' must be refused.
test('Where a row keeps one of its names and changes the other, it is told that it has changed', () => {
  const before = screens.people('Mend the roof; Ann | *Paint the door; Bob | Clean the pool; Cid');
  const recorded = Object.values(before).find(each => each.meant)!;
  const selector = describeElement(structuredClone(recorded), before, 'android');
  // Describing happens once, outside this helper, so the two later screens below are searched with
  // the very same selector.
  const look = (after: string) => findInSource(selector, screens.people(after), 'android');
  // The change from Cid to Eve is in another row. The recorded row still says 'Paint the door' and
  // Bob, so the flag must stay false; a comparison of whole screens would wrongly set it.
  expect(look('Mend the roof; Ann | *Paint the door; Bob | Clean the pool; Eve')).toMatchObject({
    hasChanged: false,
  });
  // Now the change is in the recorded row itself: 'Paint the door' stays and Bob becomes Dan. The
  // kept name still leads to the row, and the lost one must set the flag, so that a caller can
  // tell this answer from a full match.
  expect(look('Mend the roof; Ann | *Paint the door; Dan | Clean the pool; Cid')).toMatchObject({
    hasChanged: true,
  });
});
