import { parsePageSource } from '../page-source.ts';

export type Screen = ReturnType<typeof parsePageSource>;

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
const icon = (id: string) => part('ImageView')({ id, clickable: 'true' });
const pressed = (text: string) => part('ViewGroup')({ clickable: 'true' }, label('', text));
const counted = (what: string, count: string) =>
  part('ViewGroup')({ 'content-desc': `${what}, ${count} times`, clickable: 'true' }, label('', count));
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
const screen = (part: Part): Screen => {
  const isIos = part.type.startsWith('XCUI');
  const end = isIos ? 'XCUIElementTypeOther' : 'Space';
  const [body] = draw(part);
  const place = isIos ? 'x="0" y="0" width="900" height="3000"' : 'bounds="[0,0][900,3000]"';
  return parsePageSource(`<hierarchy><${end} ${place}>${body}</${end}></hierarchy>`);
};

type Pick = (one: Part) => Part;

/** Draws a screen from its rows, the one that is meant with a star: "*Ann; Open | Bob; Paid". */
const rowsOf =
  (
    around: (attributes: Attributes, ...parts: Part[]) => Part,
    toRow: (texts: string[], pick: Pick) => Part | Part[],
  ) =>
  (rows: string): Screen => {
    const parts = rows.split(' | ').flatMap(row => {
      const pick: Pick = row.startsWith('*') ? meant : one => one;
      return toRow(row.replace('*', '').split('; '), pick);
    });
    return screen(around({ id: 'list' }, ...parts));
  };

const ios = (type: string) => part(`XCUIElementType${type}`);
const table = ios('Table');

/** Nothing but texts, so many in a line, with no box around any of them. */
const textsIn = (columns: number) => rowsOf(part('View', columns), ([text], pick) => pick(label('', text!)));

/** By what they show. */
export const screens = {
  texts: textsIn(1),
  pairs: textsIn(2),
  figures: textsIn(3),
  /** What is wrong with a field stands under it. */
  plainForms: rowsOf(part('ScrollView'), ([hint, message], pick) => [
    part('EditText')({ hint: hint!, text: hint! }),
    ...(message ? [pick(label('', message))] : []),
  ]),
  forms: rowsOf(part('ScrollView'), ([hint, message], pick) =>
    part('ViewGroup')(
      {},
      part('EditText')({ hint: hint!, text: hint! }),
      ...(message ? [pick(label('error', message))] : []),
    ),
  ),
  boxedValues: rowsOf(part('ScrollView'), ([name, value], pick) =>
    line({}, part('ViewGroup')({}, label('', name!)), part('ViewGroup')({}, pick(label('', value!)))),
  ),
  states: rowsOf(list, ([name, payment, delivery], pick) =>
    line({}, label('name', name!), pick(label('payment', payment!)), label('delivery', delivery!)),
  ),
  people: rowsOf(list, ([name, role], pick) =>
    line(
      { id: 'row' },
      image('face'),
      label('name', name!),
      label('role', role!),
      pick(button('delete', 'Delete')),
    ),
  ),
  accounts: rowsOf(part('ScrollView'), ([title, sum, last], pick) =>
    part('ViewGroup')(
      {},
      label('', title!),
      part('ViewGroup')({}, label('', sum!), label('', last!)),
      pick(button('', 'Transfer')),
    ),
  ),
  badges: rowsOf(part('ViewGroup'), ([name, count], pick) =>
    part('ViewGroup')(
      { id: `tab_${name}`, clickable: 'true', 'content-desc': name! },
      image('icon'),
      ...(count ? [pick(label('badge', count))] : []),
      label('label', name!),
    ),
  ),
  desks: rowsOf(list, ([desk, name], pick) =>
    line({}, label('', desk!), button('who', name!), pick(button('release', 'Release'))),
  ),
  choices: rowsOf(list, ([name, chosen], pick) =>
    line(
      {},
      label('name', name!),
      pick(part('Spinner')({ id: 'choice', clickable: 'true' }, label('', chosen!))),
    ),
  ),
  overflow: rowsOf(list, ([name, size], pick) =>
    line({}, label('title', name!), label('detail', size!), pick(image('more', 'More options'))),
  ),
  /** Each with an icon, known by its id or by nothing. */
  icons: rowsOf(list, ([name, id = ''], pick) => line({}, label('', name!), pick(icon(id)))),
  boxedIcons: rowsOf(list, ([name], pick) =>
    line({}, label('', name!), part('FrameLayout')({}, pick(icon('')))),
  ),
  twoIcons: rowsOf(list, ([name], pick) => line({}, label('', name!), icon(''), pick(icon('')))),
  flights: rowsOf(list, ([time, line1], pick) =>
    line({ id: 'flight' }, label('time', time!), label('airline', line1!), pick(button('book', 'Book'))),
  ),
  slots: rowsOf(grid, ([time], pick) => pick(button('slot', time!))),
  photos: rowsOf(grid, (_, pick) => pick(image('photo'))),
  datedPhotos: rowsOf(grid, ([text], pick) => pick(image('photo', text))),
  tasks: rowsOf(list, ([text], pick) =>
    line({}, pick(part('CheckBox')({ id: 'done' })), label('task', text!)),
  ),
  apps: rowsOf(part('ViewGroup', 2), ([name], pick) => pick(pressed(name!))),
  /** Each is written in a field of its own. */
  notes: rowsOf(list, ([text], pick) =>
    line({}, pick(part('CheckBox')({ 'content-desc': 'Item' })), part('EditText')({ text: text! })),
  ),
  ticks: rowsOf(list, ([text], pick) => pick(part('CheckBox')({ id: 'done', text: text! }))),
  settings: rowsOf(list, ([title, state, on], pick) =>
    line(
      {},
      part('LinearLayout')({}, label('android:id/title', title!), label('android:id/summary', state!)),
      pick(part('Switch')({ id: 'android:id/switch_widget', text: on! })),
    ),
  ),
  alarms: rowsOf(list, ([time, days, on], pick) =>
    line({}, label('time', time!), label('days', days!), pick(part('Switch')({ id: 'on', text: on! }))),
  ),
  mail: rowsOf(list, ([from, subject, time], pick) =>
    pick(line({ id: 'mail' }, label('from', from!), label('subject', subject!), label('time', time!))),
  ),
  cart: rowsOf(list, ([name, price, count], pick) =>
    line(
      {},
      image('picture'),
      label('name', name!),
      label('price', price!),
      button('less', '-'),
      label('count', count!),
      pick(button('add', '+')),
    ),
  ),
  payments: rowsOf(list, ([shop, sum, day], pick) =>
    pick(line({}, label('shop', shop!), label('sum', sum!), label('day', day!))),
  ),
  /** An app that draws by itself describes each row in one piece. */
  drawn: rowsOf(part('View'), ([...lines], pick) => pick(part('View')({ 'content-desc': lines.join('\n') }))),
  pressedRows: rowsOf(part('View'), (lines, pick) =>
    pick(part('Button')({ 'content-desc': lines.join('\n'), clickable: 'true' })),
  ),
  dialog: rowsOf(part('LinearLayout'), ([title, yes, id = 'primary', kind = 'Button'], pick) => {
    const answer = part(kind)({ id, text: yes!, clickable: 'true' });
    return [label('title', title!), line({}, button('secondary', 'Cancel'), pick(answer))];
  }),
  /** What can be done is a list of its own. */
  sheet: rowsOf(part('LinearLayout'), ([title, press, detail = ''], pick) =>
    part('LinearLayout')(
      { id: 'bottom_sheet' },
      label('', title!),
      label('', detail),
      list({}, pressed('Share'), pick(pressed(press!))),
    ),
  ),
  /** Each with a button, and said in one piece by the box around it. */
  spoken: rowsOf(part('XCUIElementTypeScrollView'), ([text], pick) =>
    line({}, ios('Other')({ label: text! }), pick(ios('Other')({ label: 'Play' }))),
  ),
  spokenRows: rowsOf(part('XCUIElementTypeScrollView'), ([text], pick) =>
    pick(ios('Other')({ label: text! })),
  ),
  /** Rows to press, each with something else to press, below what they have in common. */
  sections: rowsOf(part('ScrollView'), ([title, ...names], pick) => [
    label('', title!),
    ...names.map((name, at) => {
      const box = part('View')({ clickable: 'true' });
      return line({ clickable: 'true' }, label('', name), at ? box : pick(box));
    }),
  ]),
  sharing: rowsOf(part('XCUIElementTypeSheet'), ([text], pick) => pick(ios('Cell')({ label: text! }))),
  framedPhotos: rowsOf(grid, (_, pick) => pick(part('FrameLayout')({ clickable: 'true' }, image('')))),
  toolbar: rowsOf(part('LinearLayout', 9), (_, pick) => pick(part('ImageButton')({}))),
  /** Boxes and their texts side by side, with nothing around each pair. */
  flatTasks: rowsOf(part('LinearLayout', 2), ([text], pick) => [
    pick(part('CheckBox')({ id: 'done' })),
    label('task', text!),
  ]),
  form: rowsOf(part('LinearLayout'), ([id, hint], pick) =>
    pick(part('EditText')({ id: id!, hint: hint!, text: hint! })),
  ),
  /** Each with its value beside it, as large as its name. */
  values: rowsOf(table, ([name, value], pick) =>
    pick(
      part('XCUIElementTypeCell', 2)(
        {},
        ios('StaticText')({ label: name!, name: name! }),
        ios('StaticText')({ label: value!, name: value! }),
      ),
    ),
  ),
  chats: rowsOf(table, ([text], pick) => pick(ios('Cell')({ label: text!, name: text! }))),
  iosSwitches: rowsOf(table, ([name, value], pick) =>
    ios('Cell')(
      {},
      ios('StaticText')({ label: name!, name: name! }),
      pick(ios('Switch')({ label: name!, name: name!, value: value! })),
    ),
  ),
  iosOrders: rowsOf(table, ([name, sum], pick) =>
    ios('Cell')(
      {},
      ios('StaticText')({ label: name!, name: name! }),
      ios('StaticText')({ label: sum!, name: sum! }),
      pick(ios('Button')({ label: 'Delete', name: 'Delete' })),
    ),
  ),

  /** Drawn by libraries that put no box around a row, or only boxes without ids and types of their own. */
  drawnOrders: rowsOf(part('View', 3), ([name, state], pick) => [
    label('', name!),
    label('', state!),
    pick(part('View')({ clickable: 'true' }, label('', 'Delete'))),
  ]),
  boxedOrders: rowsOf(part('ViewGroup'), ([name, state], pick) =>
    line(
      {},
      part('ViewGroup')({}, label('', name!), label('', state!)),
      part('ViewGroup')({ clickable: 'true' }, pick(label('', 'Delete'))),
    ),
  ),
  /** Cards without a list around them. */
  cards: rowsOf(part('ViewGroup'), ([name, state], pick) =>
    part('ViewGroup')({}, label('', name!), label('', state!), pick(button('', 'Remove'))),
  ),
  dots: rowsOf(part('ViewGroup'), ([name, detail], pick) =>
    part('ViewGroup')({}, label('', name!), label('', detail!), pick(image('', 'More options'))),
  ),
  /** Not even a box around each card. */
  stacked: rowsOf(part('ViewGroup'), ([name, price], pick) => [
    label('', name!),
    label('', price!),
    button('', 'Buy'),
    pick(part('View')({ clickable: 'true' }, label('', 'Remove'))),
  ]),
  /** Some say more than others. */
  uneven: rowsOf(part('ViewGroup'), (texts, pick) => [
    ...texts.map(text => label('', text)),
    pick(part('View')({ clickable: 'true' }, label('', 'Remove'))),
  ]),
  /** What a thing is stands in one box, and what can be done with it in the next. */
  halves: rowsOf(part('ViewGroup'), ([name, price, count], pick) => [
    line({}, image('', name!), part('ViewGroup')({}, label('', name!), label('', price!))),
    line({}, pressed('-'), label('', count!), pick(pressed('+'))),
  ]),
  /** What names a recipe opens it, too. */
  recipes: rowsOf(part('View'), ([name, time], pick) =>
    part('View')(
      {},
      part('View')({ 'content-desc': `${name}\n${time}`, clickable: 'true' }),
      pick(button('', 'Like')),
    ),
  ),
  /** Each button says how many have pressed it. */
  posts: rowsOf(part('ScrollView'), ([author, text, likes], pick) =>
    part('ViewGroup')(
      {},
      label('', author!),
      label('', text!),
      line({}, pick(counted('Like', likes!)), counted('Comment', '3'), counted('Share', '1')),
    ),
  ),
  /** Its name is on a button, too. */
  plants: rowsOf(part('XCUIElementTypeScrollView'), ([name, state], pick) =>
    ios('Other')(
      {},
      ios('Button')({ label: `${name}, ${state}, Kitchen` }),
      pick(ios('Button')({ label: 'Water' })),
    ),
  ),
  /** The same things in several rooms. */
  rooms: rowsOf(part('ScrollView'), ([room, ...things], pick) =>
    part('ViewGroup')(
      {},
      label('', room!),
      ...things.map((name, at) => {
        const box = part('Switch')({});
        return line({}, label('', name), at ? box : pick(box));
      }),
    ),
  ),
  /** The box around them says which room it is. */
  toldRooms: rowsOf(part('ScrollView'), ([room, ...things], pick) =>
    part('View')(
      { 'content-desc': room! },
      ...things.map((name, at) => {
        const box = part('Switch')({ 'content-desc': name, clickable: 'true' });
        return at ? box : pick(box);
      }),
    ),
  ),
  pictured: rowsOf(part('XCUIElementTypeOther'), ([name, town], pick) => [
    ios('Image')({ label: `Picture of ${name}` }),
    ios('StaticText')({ label: name! }),
    ios('StaticText')({ label: town! }),
    line({}, ios('Button')({ label: 'Pass' }), pick(ios('Button')({ label: 'Adopt' }))),
  ]),
  /** The same, with nothing around each room. */
  headings: rowsOf(table, ([room, name], pick) => [
    ios('Other')({}, ios('StaticText')({ label: room! })),
    ios('Cell')({}, ios('StaticText')({ label: name! }), pick(ios('Switch')({ label: name!, value: '0' }))),
    ios('Cell')({}, ios('StaticText')({ label: 'Fan' }), ios('Switch')({ label: 'Fan', value: '0' })),
  ]),
  /** A letter stands for the face. */
  faces: rowsOf(list, ([name, text], pick) =>
    pick(line({ clickable: 'true' }, label('', name![0]!), label('', name!), label('', text!))),
  ),
  days: rowsOf(grid, ([day], pick) =>
    pick(part('TextView')({ text: day!.split(' ')[0]!, 'content-desc': day!, clickable: 'true' })),
  ),
  /** A field has its name above it and in it. */
  labelled: rowsOf(part('ViewGroup'), ([name], pick) =>
    part('ViewGroup')(
      {},
      label('', name!),
      pick(part('EditText')({ id: name!.toLowerCase(), hint: name!, text: name! })),
    ),
  ),
  /** What a page is about stands below its title. */
  titled: rowsOf(part('ScrollView'), ([title, name, detail, press], pick) =>
    part('ViewGroup')(
      {},
      label('', title!),
      part('ViewGroup')({}, label('', name!), label('', detail!)),
      pick(button('', press!)),
    ),
  ),
  chips: rowsOf(part('ScrollView'), ([text], pick) => line({}, label('', text!), pick(image('close')))),
  player: rowsOf(part('LinearLayout'), ([song, by, length], pick) => [
    part('LinearLayout')(
      {},
      ...[label('song', song!), label('by', by!), part('SeekBar')({}), label('', '0:12'), label('', length!)],
      line({}, pick(image('next', 'Next')), image('pause', 'Pause')),
    ),
  ]),
  /** The chosen one is called like the title of its page. */
  tabs: rowsOf(part('XCUIElementTypeOther'), ([title, ...names], pick) => [
    ios('StaticText')({ label: title! }),
    part('XCUIElementTypeTabBar', 9)(
      {},
      ...names.map((name, at) =>
        at ? ios('Button')({ label: name }) : pick(ios('Button')({ label: name })),
      ),
    ),
  ]),
  /** What can be scrolled, and no more. */
  bookings: rowsOf(part('ScrollView'), ([name, sum, day], pick) =>
    pick(line({ clickable: 'true' }, part('View')({}, label('', name!), label('', day!)), label('', sum!))),
  ),
  profile: rowsOf(part('ScrollView'), ([greeting, ...sections], pick) =>
    part('LinearLayout')(
      {},
      label('', greeting!),
      ...sections.map(name => part('FrameLayout')({}, label('', name), part('EditText')({}))),
      pick(button('', 'Save')),
      button('', 'Sign out'),
    ),
  ),
};
