import { expect, test } from 'vitest';
import { describeElement } from '../../mobile/main/source/identify-element.ts';
import { findInSource } from './find-element.ts';
import { parsePageSource } from './page-source.ts';

type Attributes = Record<string, string>;
interface Part {
  type: string;
  attributes: Attributes;
  parts: Part[];
  /** Side by side, so many in a line. */
  columns: number;
}

const part =
  (type: string, columns = 1) =>
  (attributes: Attributes, ...parts: Part[]): Part => ({ type, attributes, parts, columns });

const [list, grid, line] = [part('RecyclerView'), part('GridView', 3), part('ViewGroup', 9)];
const label = (id: string, text: string) => part('TextView')({ id, text });
const button = (id: string, text: string) => part('Button')({ id, text });
const image = (id: string, description = '') => part('ImageView')({ id, 'content-desc': description });
/** The one that is meant, or it again. */
const meant = (one: Part): Part => ({ ...one, attributes: { ...one.attributes, meant: 'yes' } });

const side = 100;

/** As the automation server describes it, each part as large as what is in it. */
function draw({ type, attributes, parts, columns }: Part, x = 0, y = 0): [xml: string, w: number, h: number] {
  const isIos = type.startsWith('XCUI');
  let [width, height, lineHeight, at] = [0, 0, 0, 0];
  const inner = parts.map((each, index) => {
    if (index % columns === 0) [height, lineHeight, at] = [height + lineHeight, 0, 0];
    const [xml, w, h] = draw(each, x + at, y + height);
    [at, lineHeight] = [at + w, Math.max(lineHeight, h)];
    width = Math.max(width, at);
    return xml;
  });
  const [w, h] = parts.length ? [width, height + lineHeight] : [side, side];
  const { id, ...others } = attributes;
  const all = {
    ...(isIos ? { type, x, y, width: w, height: h } : { class: `android.widget.${type}` }),
    ...(!isIos && { package: 'shop', bounds: `[${x},${y}][${x + w},${y + h}]` }),
    ...(id && { 'resource-id': id.includes(':') ? id : `shop:id/${id}` }),
    ...others,
  };
  const given = Object.entries(all).map(
    ([name, value]) => `${name}="${String(value).replaceAll('\n', '&#10;')}"`,
  );
  const tag = isIos ? type : `android.widget.${type}`;
  return [`<${tag} ${given.join(' ')}>${inner.join('')}</${tag}>`, w, h];
}

/** A screen is taller than what stands on it. */
const screen = (...parts: Part[]) => {
  const [first] = parts;
  const isIos = first!.type.startsWith('XCUI');
  const end = isIos ? 'XCUIElementTypeOther' : 'Space';
  const body = parts.map((each, at) => draw(each, 0, at * 2 * side)[0]).join('');
  const place = isIos ? 'x="0" y="0" width="900" height="3000"' : 'bounds="[0,0][900,3000]"';
  return parsePageSource(`<hierarchy><${end} ${place}>${body}</${end}></hierarchy>`);
};

/** Draws the rows of a list, the one with a star as meant: "*Ann, Open". */
const rowsOf =
  (
    around: (attributes: Attributes, ...parts: Part[]) => Part,
    toRow: (texts: string[], pick: (one: Part) => Part) => Part,
  ) =>
  (...rows: string[]) =>
    screen(
      around(
        { id: 'list' },
        ...rows.map(row => toRow(row.replace('*', '').split('; '), row.startsWith('*') ? meant : one => one)),
      ),
    );

const people = rowsOf(list, ([name, role], pick) =>
  line(
    { id: 'row' },
    image('face'),
    label('name', name!),
    label('role', role!),
    pick(button('delete', 'Delete')),
  ),
);
const overflow = rowsOf(list, ([name, size], pick) =>
  line({}, label('title', name!), label('detail', size!), pick(image('more', 'More options'))),
);
const flights = rowsOf(list, ([time, line1], pick) =>
  line({ id: 'flight' }, label('time', time!), label('airline', line1!), pick(button('book', 'Book'))),
);
const slots = rowsOf(grid, ([time], pick) => pick(button('slot', time!)));
const photos = rowsOf(grid, (_, pick) => pick(image('photo')));
const datedPhotos = rowsOf(grid, ([text], pick) => pick(image('photo', text)));
const tasks = rowsOf(list, ([text], pick) =>
  line({}, pick(part('CheckBox')({ id: 'done' })), label('task', text!)),
);
const ticks = rowsOf(list, ([text], pick) => pick(part('CheckBox')({ id: 'done', text: text! })));
const settings = rowsOf(list, ([title, state, on], pick) =>
  line(
    {},
    part('LinearLayout')({}, label('android:id/title', title!), label('android:id/summary', state!)),
    pick(part('Switch')({ id: 'android:id/switch_widget', text: on! })),
  ),
);
const alarms = rowsOf(list, ([time, days, on], pick) =>
  line({}, label('time', time!), label('days', days!), pick(part('Switch')({ id: 'on', text: on! }))),
);
const mail = rowsOf(list, ([from, subject, time], pick) =>
  pick(line({ id: 'mail' }, label('from', from!), label('subject', subject!), label('time', time!))),
);
const cart = rowsOf(list, ([name, price, count], pick) =>
  line(
    {},
    image('picture'),
    label('name', name!),
    label('price', price!),
    button('less', '-'),
    label('count', count!),
    pick(button('add', '+')),
  ),
);
const payments = rowsOf(list, ([shop, sum, day], pick) =>
  pick(line({}, label('shop', shop!), label('sum', sum!), label('day', day!))),
);
/** An app that draws by itself describes each row in one piece. */
const drawn = rowsOf(part('View'), ([...lines], pick) =>
  pick(part('View')({ 'content-desc': lines.join('\n') })),
);
const dialog = (title: string, yes: string, id = 'primary', kind = 'Button') => {
  const answer = part(kind)({ id, text: yes.replace('*', ''), clickable: 'true' });
  const buttons = line({}, button('secondary', 'Cancel'), yes.startsWith('*') ? meant(answer) : answer);
  return screen(part('LinearLayout')({}, label('title', title), buttons));
};
const framedPhotos = rowsOf(grid, (_, pick) => pick(part('FrameLayout')({ clickable: 'true' }, image(''))));
const toolbar = rowsOf(part('LinearLayout', 9), (_, pick) => pick(part('ImageButton')({})));
/** Boxes and their texts side by side, with nothing around each pair. */
const flatTasks = (...texts: string[]) =>
  screen(
    part('LinearLayout', 2)(
      {},
      ...texts.flatMap(text => {
        const box = part('CheckBox')({ id: 'done' });
        return [text.startsWith('*') ? meant(box) : box, label('task', text.replace('*', ''))];
      }),
    ),
  );
const form = (...fields: string[]) =>
  screen(
    part('LinearLayout')(
      {},
      ...fields.map(field => {
        const [id = '', hint = ''] = field.replace('*', '').split('; ');
        const one = part('EditText')({ id, hint, text: hint });
        return field.startsWith('*') ? meant(one) : one;
      }),
    ),
  );
const ios = (type: string) => part(`XCUIElementType${type}`);
const table = ios('Table');
const chats = rowsOf(table, ([text], pick) => pick(ios('Cell')({ label: text!, name: text! })));
const iosSwitches = rowsOf(table, ([name, value], pick) =>
  ios('Cell')(
    {},
    ios('StaticText')({ label: name!, name: name! }),
    pick(ios('Switch')({ label: name!, name: name!, value: value! })),
  ),
);
const iosOrders = rowsOf(table, ([name, sum], pick) =>
  ios('Cell')(
    {},
    ios('StaticText')({ label: name!, name: name! }),
    ios('StaticText')({ label: sum!, name: sum! }),
    pick(ios('Button')({ label: 'Delete', name: 'Delete' })),
  ),
);

type Screen = ReturnType<typeof screen>;

const cases: [name: string, before: Screen, after: Screen][] = [
  [
    'a person who moved',
    people('Ann; Admin', '*Bob; Guest', 'Cid; Guest'),
    people('Eve; Guest', 'Cid; Admin', '*Bob; Admin'),
  ],
  [
    'a person who has gone',
    people('Ann; Admin', '*Bob; Guest', 'Cid; Guest'),
    people('Ann; Admin', 'Dan; Guest', 'Cid; Guest'),
  ],
  ['a person who was alone', people('*Bob; Guest'), people('Ann; Guest', '*Bob; Guest')],
  ['a person who was alone and has gone', people('*Bob; Guest'), people('Ann; Guest')],
  [
    'the menu of a file',
    overflow('backup-2024-05-01.zip; 3 MB', '*backup-2024-05-02.zip; 3 MB'),
    overflow('*backup-2024-05-02.zip; 4 MB', 'backup-2024-05-03.zip; 3 MB'),
  ],
  [
    'the menu of a file that has gone',
    overflow('*backup-2024-05-01.zip; 3 MB', 'backup-2024-05-02.zip; 3 MB'),
    overflow('backup-2024-05-02.zip; 3 MB', 'backup-2024-05-03.zip; 3 MB'),
  ],
  [
    'a flight known by its time',
    flights('09:15; KLM', '*10:15; KLM', '11:15; KLM'),
    flights('*10:15; KLM', '11:15; KLM', '12:15; KLM'),
  ],
  [
    'a flight that has gone',
    flights('09:15; KLM', '*10:15; KLM', '11:15; KLM'),
    flights('11:15; KLM', '12:15; KLM', '13:15; KLM'),
  ],
  [
    'the only flight of its airline, at another time',
    flights('09:15; Iberia', '*10:15; KLM'),
    flights('09:15; Iberia', '13:15; KLM'),
  ],
  ['the only flight of all, at another time', flights('*10:15; KLM'), flights('13:15; KLM')],
  ['a free time', slots('09:00', '*09:30', '10:00', '10:30'), slots('*09:30', '10:30')],
  [
    'a time that is taken',
    slots('09:00', '*09:30', '10:00', '10:30'),
    slots('09:00', '10:00', '10:30', '11:00'),
  ],
  ['a photo where it was', photos('', '', '*', '', ''), photos('', '', '*', '', '')],
  ['a photo of fewer', photos('', '', '*', '', ''), photos('', '', '', '')],
  ['a photo of more', photos('', '', '*', '', ''), photos('', '', '', '', '', '')],
  [
    'a photo known by its description',
    datedPhotos('Photo, 3 May 14:22', '*Photo, 4 May 09:10'),
    datedPhotos('Photo, 5 May 10:00', 'Photo, 3 May 14:22', '*Photo, 4 May 09:10'),
  ],
  [
    'a described photo that has gone',
    datedPhotos('Photo, 3 May 14:22', '*Photo, 4 May 09:10'),
    datedPhotos('Photo, 3 May 14:22', 'Photo, 5 May 10:00'),
  ],
  ['a task', tasks('Buy milk', '*Call Ann', 'Pay rent'), tasks('Buy bread', 'Buy milk', '*Call Ann')],
  [
    'a task that has gone',
    tasks('Buy milk', '*Call Ann', 'Pay rent'),
    tasks('Buy milk', 'Pay rent', 'Water plants'),
  ],
  ['a task that the box itself says', ticks('Buy milk', '*Call Ann'), ticks('*Call Ann', 'Buy milk')],
  ['a task that the box itself said', ticks('Buy milk', '*Call Ann'), ticks('Buy milk', 'Call Bob')],
  [
    'a setting that is on now',
    settings('Wi-Fi; Home; ON', '*Bluetooth; Off; OFF', 'NFC; Off; OFF'),
    settings('Wi-Fi; Home; ON', 'Hotspot; Off; OFF', '*Bluetooth; 1 device; ON', 'NFC; Off; OFF'),
  ],
  [
    'a setting that has gone',
    settings('Wi-Fi; Home; ON', '*Bluetooth; Off; OFF', 'NFC; Off; OFF'),
    settings('Wi-Fi; Home; ON', 'NFC; Off; OFF', 'Hotspot; Off; OFF'),
  ],
  [
    'an alarm',
    alarms('07:00; Mon; ON', '*08:30; Mon; OFF'),
    alarms('06:00; Mon; ON', '07:00; Mon; ON', '*08:30; Mon; ON'),
  ],
  [
    'an alarm that has gone',
    alarms('07:00; Mon; ON', '*08:30; Mon; OFF'),
    alarms('07:00; Mon; ON', '09:30; Mon; OFF'),
  ],
  [
    'a mail below newer ones',
    mail('Ann; Lunch?; 09:10', '*Bob; Invoice 12; 08:00'),
    mail('Cid; Hello; 11:00', 'Ann; Lunch?; 09:10', '*Bob; Invoice 12; Yesterday'),
  ],
  [
    'a mail that has gone',
    mail('Ann; Lunch?; 09:10', '*Bob; Invoice 12; 08:00'),
    mail('Cid; Hello; 08:00', 'Ann; Lunch?; 09:10'),
  ],
  [
    'a product in the basket',
    cart('Tea; € 4; 1', '*Coffee; € 6; 1', 'Milk; € 1; 1'),
    cart('Milk; € 1; 2', '*Coffee; € 7; 3'),
  ],
  [
    'a product that is not in the basket',
    cart('Tea; € 4; 1', '*Coffee; € 6; 1', 'Milk; € 1; 1'),
    cart('Tea; € 4; 1', 'Cocoa; € 6; 1', 'Milk; € 1; 1'),
  ],
  [
    'a payment in a shop of several',
    payments('Bakery; € 4; 1 May', '*Bakery; € 9; 2 May', 'School; € 4; 2 May'),
    payments('Club; € 4; 3 May', 'Bakery; € 4; 1 May', '*Bakery; € 9; 2 May'),
  ],
  [
    'a payment that has gone',
    payments('Bakery; € 4; 1 May', '*Bakery; € 9; 2 May', 'School; € 4; 2 May'),
    payments('Bakery; € 4; 1 May', 'Bakery; € 7; 3 May', 'School; € 4; 2 May'),
  ],
  [
    'a contact drawn in one piece',
    drawn('Ann; Seen today', '*Bob; Seen today'),
    drawn('*Bob; Seen yesterday', 'Ann; Seen today'),
  ],
  [
    'a contact drawn in one piece who has gone',
    drawn('Ann; Seen today', '*Bob; Seen today'),
    drawn('Ann; Seen today', 'Cid; Seen today'),
  ],
  [
    'the button of another dialog of the app',
    dialog('Keep your changes?', '*Save'),
    dialog('Delete all orders?', 'Delete'),
  ],
  [
    'the button of the same dialog',
    dialog('Keep your changes?', '*Save'),
    dialog('Keep 3 changes?', '*Save'),
  ],
  [
    'the button of another dialog of the system',
    dialog('Saved.', '*OK', 'android:id/button1'),
    dialog('Delete all?', 'Delete', 'android:id/button1'),
  ],
  [
    'a text that is a button, in another dialog',
    dialog('Keep?', '*Save', 'primary', 'TextView'),
    dialog('Delete?', 'Delete', 'primary', 'TextView'),
  ],
  [
    'a chat with newer words',
    chats('*Mum, See you at 7, 09:40', 'Ann, Lunch?, 09:00'),
    chats('Ann, Yes, 10:00', '*Mum, On my way, 11:12'),
  ],
  [
    'a chat that has gone',
    chats('*Mum, See you at 7, 09:40', 'Ann, Lunch?, 09:00'),
    chats('Dad, See you at 7, 09:40', 'Ann, Lunch?, 09:00'),
  ],
  [
    'a switch of a tablet that is on now',
    iosSwitches('Wi-Fi; 1', '*Bluetooth; 0'),
    iosSwitches('Flight mode; 0', 'Wi-Fi; 1', '*Bluetooth; 1'),
  ],
  [
    'a switch of a tablet that has gone',
    iosSwitches('Wi-Fi; 1', '*Bluetooth; 0'),
    iosSwitches('Wi-Fi; 1', 'Hotspot; 0'),
  ],
  ['an order on a tablet', iosOrders('Ann; € 4', '*Bob; € 4'), iosOrders('*Bob; € 5', 'Cid; € 4')],
  [
    'an order on a tablet that has gone',
    iosOrders('Ann; € 4', '*Bob; € 4'),
    iosOrders('Ann; € 4', 'Cid; € 4'),
  ],
  [
    'the only flight of its airline, now two others',
    flights('09:15; Iberia', '*10:15; KLM'),
    flights('13:15; KLM', '15:15; KLM'),
  ],
  [
    'an order that is made anew for each test',
    flights('14:02; Kay', '*14:03; Bob'),
    flights('15:31; Kay', '*15:33; Bob'),
  ],
  ['the only photo, now two', photos('*'), photos('', '')],
  ['a photo in a frame', framedPhotos('', '*', ''), framedPhotos('', '*', '')],
  ['a photo in a frame of more', framedPhotos('', '*', ''), framedPhotos('', '', '', '')],
  ['a bare button', toolbar('', '*', ''), toolbar('', '*', '')],
  ['a bare button beside a new one', toolbar('', '*', ''), toolbar('', '', '', '')],
  [
    'a box beside its text',
    flatTasks('Buy milk', '*Call Ann', 'Pay rent'),
    flatTasks('Buy bread', 'Buy milk', '*Call Ann'),
  ],
  [
    'a box whose text has gone',
    flatTasks('Buy milk', '*Call Ann', 'Pay rent'),
    flatTasks('Buy milk', 'Call Bob', 'Pay rent'),
  ],
  ['a button with another number', dialog('Seats', '*Table 4'), dialog('Seats', 'Table 7')],
  ['a button with another count', dialog('Basket', '*Pay (4)'), dialog('Basket', '*Pay (7)')],
  ['a button that says more now', dialog('Basket', '*Save', 'save'), dialog('Basket', '*Save all', 'save')],
  [
    'a button whose word another one has',
    dialog('Plan', '*Delete', 'delete'),
    dialog('Plan', 'Delete account', 'delete_account'),
  ],
  [
    'a field whose word another one has',
    form('mail; Email', '*password; Password'),
    form('mail; Email', 'new; New password'),
  ],
];

test.each(cases)('finds the right one or none: %s', (_, before, after) => {
  const recorded = Object.values(before).find(each => each.meant)!;
  const platform = recorded.type.startsWith('XCUI') ? 'ios' : 'android';
  const selector = describeElement(structuredClone(recorded), before, platform);
  const look = (elements: Screen) => {
    const finding = findInSource(selector, elements, platform);
    if (!('element' in finding)) return 'refused';
    return finding.element.meant ? 'found' : 'wrong';
  };
  expect(look(before), 'on the same screen').toBe('found');
  const isThere = Object.values(after).some(each => each.meant);
  expect(look(after)).toBe(isThere ? 'found' : 'refused');
});
