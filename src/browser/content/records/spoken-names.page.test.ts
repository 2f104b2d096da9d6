/*
 * Puts small pieces of HTML into the document, lets describeElement record one element of them,
 * and compares the phrase that humanizeFindOneDescriptor makes of the recorded selector with the
 * words people would use. The builders at the top write markup that several cases share, and the
 * tables after them pair markup with an expected phrase. Many cases set places and sizes in
 * pixels, because names are also found by what lies above or beside an element, so the tests need
 * a page that really lays out boxes. The last two tests take other ways: one asks isPasswordField
 * about the recorded selector, the other calls headsAt with a mouse event. Each case replaces the
 * whole body before it describes anything.
 */
import { expect, test } from 'vitest';
import { ElementFullSelectorCache, humanizeFindOneDescriptor, isPasswordField } from '../../../find/index.ts';
import { describeElement } from './element-description.ts';
import { headsAt } from './spoken-places.ts';

/**
 * In these three rows without a head, `tr + tr` first matches "Emil", and with a head in front
 * `tr:nth-child(3)` does. Cases swap the words with replaceAll, so the literal pieces "Carl",
 * "Emil", "Unchecked" and the Delete button have to stay as they are written, or those cases
 * silently test the plain rows. With "Delete Emil" on the button the row is not said again, since
 * its first word already stands in the name.
 */
const rows = ['Carl', 'Emil', 'Dora']
  .map(
    name =>
      `<tr><td>${name}</td><td><input type="checkbox" aria-label="Unchecked"></td><td><button>Delete</button></td></tr>`,
  )
  .join('');
/**
 * The radio has no words and no label of its own, so among five of them only its place and the
 * name of the group can tell which one is meant: second of "Rating".
 */
const star = '<span role="radio"><svg width="9" height="9"></svg></span>';

/**
 * Both boxes say "Check", so only the label of the item around them tells them apart. The box
 * itself must not take over that label as its name: it stays the "Check" checkbox of "Paris".
 */
const tick = (name: string) =>
  `<p role="treeitem" aria-label="${name}"><i role="checkbox" aria-label="Check"></i></p>`;
/**
 * `more` goes into the tag as raw attributes. One case passes tabindex="0" and expects the icon to
 * be called by its own name alone, while the one without it is called by the field beside it:
 * "Select" of "Since".
 */
const icon = (name: string, more = '') => `<i role="button" aria-label="${name}" ${more}></i>`;
/**
 * Opens two divs and closes one. The caller puts the field behind it and adds the last `</div>`,
 * so that label and field share the outer div. The "From" case closes it after its first input,
 * which leaves the input "To" outside and lets that one keep its own hint as its name.
 */
const labelled = (name: string) => `<div><div><label>${name}</label></div>`;
/**
 * A span is no element that a label can control, so the browser itself does not tie `for="s"` to
 * it, and the code has to go by the id. Through aria-controls it also points to the listbox "l",
 * by which the option "Fast" is known to belong to "Speed" although it stands outside the
 * combobox.
 */
const list = '<span role="combobox" id="s" aria-controls="l"><u>Slow</u></span>';
/**
 * Takes left, width and height in one string, each with its own unit, so "0, 100vw, 100vh" covers
 * the window. Boxes lie at the top of whatever positioned element holds them: "80px, 10px, 40px"
 * inside a paragraph 90px wide is its last 10px, hence the right edge of "Build".
 */
const box = (place: string) => {
  // The comma needs its space. "0,90px,40px" would stay one piece and leave width and height
  // undefined, which the browser drops as invalid declarations.
  const [left, width, height] = place.split(', ');
  // There is no semicolon at the end, so further declarations such as a cursor have to be written
  // in front of it. The margin is set to 0 because a paragraph's own margin would move it away
  // from the place given.
  return `position: absolute; margin: 0; top: 0; left: ${left}; width: ${width}; height: ${height}`;
};
/**
 * For elements without other styles. A tag keeps only the first of two style attributes, so a case
 * that also sets a cursor writes the attribute itself and puts `box` into it.
 */
const at = (place: string) => `style="${box(place)}"`;

/**
 * The shape is a block, so its word lies on the line beneath it. In a row of two, the word "Step"
 * of the first piece stands right above the second shape, and that one must still be called
 * "Question".
 */
const piece = (name: string) =>
  `<p><i class="shape" style="display: block; width: 90px; height: 60px"></i><b>${name}</b></p>`;

/**
 * The width is the same for all, so pieces written without space between them line up in columns
 * at 0, 90 and 180 pixels. A blank between two inline blocks would be drawn as a gap and push the
 * later columns out of line with their heads.
 */
const sized = (height: number) =>
  `style="display: inline-block; margin: 0; width: 90px; height: ${height}px"`;
/**
 * Kind and place come from the role and the size alone, since a `b` means nothing to a table.
 * `more` takes raw attributes, such as aria-checked for a box that is not ticked.
 */
const cell = (role: string, text: string, more = '') => `<b role="${role}" ${more} ${sized(20)}>${text}</b>`;
/**
 * It has a size but no words, role or class. What it is can only be learned from the cell around
 * it, which carries aria-checked.
 */
const mark = '<i style="display: block; width: 9px; height: 9px"></i>';
/**
 * The ids are there for the selectors of the cases: `#Emil i` is the mark in the second of these
 * rows.
 */
const bills = ['Carl', 'Emil', 'Dora']
  .map(
    name =>
      `<p role="row" id="${name}">${cell('gridcell', name)}${cell('gridcell', mark, 'aria-checked="false"')}</p>`,
  )
  .join('');
/**
 * Built without any table elements. The head "Paid" begins 90px from the left, as does the cell
 * with the mark, so column and row together give the "Paid" checkbox in the row "Emil".
 */
const grid = `<div role="grid"><p role="row">${cell('columnheader', 'Name')}${cell('columnheader', 'Paid')}</p>${bills}</div>`;
/**
 * The same box stands in the head and in each row. In the head it is called the checkbox for all
 * rows, unless it has a label of its own such as "Select all". The head's row lies in a `thead`
 * and is no sibling of the others, so `tr + tr` means "Emil" and not "Carl".
 */
const ticked = (tick: string) =>
  `<table><thead><tr><th>${tick}</th><th>Name</th></tr></thead>${['Carl', 'Emil'].map(name => `<tr><td>${tick}</td><td>${name}</td></tr>`).join('')}</table>`;
/**
 * Each hour makes one line of the left column and one row of the table, both 60px high, so the two
 * stay level.
 */
const hours = ['8 AM', '9 AM', '10 AM', '11 AM'];
/**
 * Days, hours and cells stand in separate parts, and only their places connect them. The days are
 * moved in by 90px, the width of the hours, so "Tuesday" covers 180px to 270px, just as the second
 * column of the table does. The second cell of the second row is therefore "Tuesday" in the row "9
 * AM". Without `line-height: 0` the room a line keeps below its baseline would make the rows
 * higher than 60px and let them drift away from the hours.
 */
const week = `
  <div style="padding-left: 90px">${['Monday', 'Tuesday'].map(day => `<b ${sized(20)}>${day}</b>`).join('')}</div>
  <div style="display: flex">
    <div style="width: 90px">${hours.map(hour => `<p ${sized(60)}>${hour}</p>`).join('')}</div>
    <table cellspacing="0" cellpadding="0">
      ${hours.map(() => `<tr>${`<td style="line-height: 0"><p ${sized(60)}></p></td>`.repeat(2)}</tr>`).join('')}
    </table>
  </div>`;

/**
 * No text names these rows, only what is written in their first field. The amount and the button
 * are called by that value, as in the row "Hotel". The first field itself cannot be told by its
 * own content, so it is counted instead: second "What" text field. The parser closes the open
 * cells and rows.
 */
const costs = `<table>${['Taxi', 'Hotel']
  .map(
    what =>
      `<tr><td><input class="what" aria-label="What" value="${what}"><td><input class="amount" aria-label="Amount"><td><button>Remove</button>`,
  )
  .join('')}</table>`;
/**
 * `inner` is nested in the group, and its shape and word are drawn at the same spot as the outer
 * ones. Place cannot tell them apart, only the group can: the first path is "repeat" and the one
 * two groups deep is "print".
 */
const block = (word: string, inner = ''): string =>
  `<g><path d="M0 0h200v90h-200z"></path><text x="9" y="20">${word}</text>${inner}</g>`;

/** As a font of icons draws a word: one sign, as wide as it is high. */
const drawn = (word: string) =>
  `<i style="font: 20px monospace; letter-spacing: calc(20px / ${word.length} - 1ch)">${word}</i>`;

// Each entry holds a selector, the HTML and the phrase expected, without a leading "the"; the
// title shows the first two. As an example, in "no [box] yes" the label has text on both sides of
// its checkbox, so these are taken for the two states, and the text before the label, "Brought",
// becomes the name of a switch.
test.each([
  ['button', `<button aria-label="Keep Tea">${drawn('favorite_border')}</button>`, '"Keep Tea" button'],
  ['button', `<button aria-label="Basket">${drawn('shopping_cart')}<b>2</b></button>`, '"Basket" button'],
  ['button', `<button>${drawn('favorite_border')}</button>`, '"favorite border" button'],
  ['button', `<button>${drawn('add')} Address</button>`, '"Address" button'],
  ['i', `<p><input aria-label="Town">${drawn('clear')}</p>`, '"clear" icon of "Town"'],
  ['input', `<label>Sort by <input>${drawn('arrow_drop_down')}</label>`, '"Sort by" text field'],
  ['input', `<label>${drawn('search')}<input placeholder="Find tea"></label>`, '"Find tea" text field'],
  [
    'li + li button',
    `<ul>${['Tea', 'Salt'].map(name => `<li><b>1</b><button aria-label="More ${name}">${drawn('add')}</button>`).join('')}</ul>`,
    '"More Salt" button',
  ],
  [
    'a',
    '<div title="Draw a circle"><a href="#" role="button"><i></i></a><ul hidden><li>Finish</ul></div>',
    'link "Draw a circle"',
  ],
  ['b', '<label title="Box, key 2"><input type="radio" aria-label="Box"><b>2</b></label>', '"Box"'],
  [
    'svg',
    [2, 3]
      .map(
        key => `<label title="Box"><input type="radio"><b><svg width="9" height="9"></svg>${key}</b></label>`,
      )
      .join(''),
    '"Box"',
  ],
  [
    '[role=option]',
    '<p>Town</p><div role="combobox" aria-label="Town"><div role="listbox"><b role="option">Rome</b></div></div>',
    '"Rome"',
  ],
  ['input', '<p>Salary</p><div><input type="range"></div>', '"Salary" slider'],
  ['i', '<p>Salary</p><div><i role="slider"></i></div>', '"Salary" slider'],
  [
    'p + input',
    '<p>Town</p><input placeholder="Please enter"><p>Name</p><input placeholder="Please enter">',
    '"Town" text field',
  ],
  [
    'button',
    '<button aria-labelledby="b"><svg></svg><span id="b" hidden>Bold</span></button>',
    '"Bold" button',
  ],
  ['i', '<span title="Open Blocks"><i class="fa"></i></span>', '"Open Blocks"'],
  ['td', '<table><tr><td aria-label="Filter by value:"></td></tr></table>', '"Filter by value"'],
  ['p', '<table><tr><td data-date="2027-03-24"><p class="events"></p></td></tr></table>', '"24 March"'],
  [
    'button',
    '<p><button aria-labelledby="price how"><b id="price">Price</b></button><i id="how" hidden>sortable, activate to sort ascending</i></p>',
    '"Price" button',
  ],
  ['svg', '<i role="img" aria-label="caret-down"><svg width="9" height="9"></svg></i>', '"down" icon'],
  ['i', '<i class="switcher switcher_close"><svg width="9" height="9"></svg></i>', '"expand" icon'],
  [
    'input',
    '<label for="s">Phone<i style="position: absolute; width: 1px; height: 1px; overflow: hidden">, numeric only,</i></label><input id="s">',
    '"Phone" text field',
  ],
  [
    'label + label svg',
    `<b>${'<label><input type="radio"><svg width="9" height="9" aria-label="Star"></svg></label>'.repeat(5)}</b>`,
    'second star',
  ],
  ['span + span', `<div role="radiogroup" aria-label="Rating">${star.repeat(5)}</div>`, 'second of "Rating"'],
  [
    'tr:nth-child(3) input',
    `<table><tr style="visibility: hidden"><th>Name</th><th>Paid</th><th></th></tr>${rows}</table>`,
    '"Paid" checkbox in the row "Emil"',
  ],
  ['tr + tr button', `<table>${rows}</table>`, '"Delete" button in the row "Emil"'],
  [
    'tr:nth-child(3) i',
    `<table><tr><th>Name</th><th>Paid</th><th></th></tr>${rows.replaceAll(/<input[^>]+>/g, 'By card <i>▼</i>')}</table>`,
    '"Paid" list in the row "Emil"',
  ],
  // The first row of a table without a head names nothing but itself.
  [
    'tr + tr select',
    `<table>${rows.replaceAll('<button>Delete</button>', '<select><option>Open<option>Done</select>')}</table>`,
    'list in the row "Emil"',
  ],
  [
    'tr + tr button',
    `<table>${rows.replaceAll('Carl', '東京サーバー').replaceAll('Emil', '大阪サーバー')}</table>`,
    '"Delete" button in the row "大阪サーバー"',
  ],
  [
    'textarea',
    '<div><i style="visibility: hidden">xxxxx</i><textarea></textarea>Prices</div>',
    'text field beside "Prices"',
  ],
  ['p', '<p title="Later">Words</p>', '"Words"'],
  ['i', '<b data-bs-original-title="Print it"><i class="fa"></i></b>', '"Print it"'],
  // What is read out to those who cannot see it names nothing that others see.
  [
    'th + th a',
    `<table><tr><th>All rows</th><th><a href="javascript:void(0)"><b ${at('0, 1px, 1px')}>Sort by:</b><u>Town</u><b ${at('0, 1px, 1px')}>Sorted</b></a></th></tr></table>`,
    'link "Town"',
  ],
  [
    'li + li i',
    `<ul>${['Fire', 'Water'].map(name => `<li>${name} <i title="Remove"><b>, press delete to remove</b></i></li>`).join('')}</ul>`,
    '"Remove" in the row "Water"',
  ],
  ['textarea', '<textarea aria-label="Cursor at row 27"></textarea>', 'a text field'],
  // What is chosen is no name for that.
  ['button', '<label>Room</label><p><button aria-haspopup="listbox">None</button></p>', '"Room" list'],
  [
    'b',
    '<label>Goods</label><label><input type="checkbox"><select hidden></select><b>Rope</b></label>',
    '"Goods" list',
  ],
  ['input', '<p>Brought</p><label>no <input type="checkbox"> yes</label>', '"Brought" switch'],
  ['button', '<p>Haste</p><div class="slider"><button class="marker">0</button></div>', '"Haste" slider'],
  ['input', '<p>User name</p><input name="username" placeholder="john doe">', '"User name" text field'],
  ['input', '<label>Name <input autocomplete="new-password"></label>', '"Name" text field'],
  ['a', '<a href="javascript:void(0)">12</a>', 'link "12"'],
  ['button', '<button><svg class="bi bi-x" width="9" height="9"></svg></button>', '"close" button'],
  ['i', '<i role="slider" aria-label="Range: 20 to 60"></i>', '"Range" slider'],
  // As it is drawn, whatever stands between its texts.
  ['svg', '<svg height="60"><text y="20">Saw</text><text y="40">Press</text></svg>', '"Saw Press"'],
  ['p', '<p><b>North</b><b style="margin-left: 9px">South</b></p>', '"North South"'],
  ['p', '<p><b style="display: inline-block">Ti</b><b>lda Ross</b></p>', '"Tilda Ross"'],
  // Nobody says these signs, nor how to use a thing, nor what the page has not found in its own language.
  ['p', '<p>Keys ▾</p>', '"Keys"'],
  ['input', '<label>Email* <input></label>', '"Email" text field'],
  ['p', '<p>Hugo <i>. To check this option, press Space.</i></p>', '"Hugo"'],
  [
    'button',
    '<button id="size:r98:" aria-label="Press the arrow keys to make it larger" style="cursor: col-resize"></button>',
    'a divider',
  ],
  ['input', '<input aria-label="$t:inputField" placeholder="forms.person.name">', 'a text field'],
  [
    'button',
    `<table><tr><th>Level ↦ <button aria-label="Press Enter to view this column's actions"></button></table>`,
    'button of "Level"',
  ],
  ['i', '<i role="spinbutton" aria-label="hour" tabindex="0">08</i>', '"hour" text field'],
  ['p', '<label>Driver</label><p class="input-wrapper" style="width: 200px; height: 30px"></p>', '"Driver"'],
  [
    'li + li a',
    `<ul>${['Ann', 'Bert', 'Cora'].map(name => `<li><a href="#">Give to ${name}</a></li>`).join('')}</ul>`,
    'link "Give to Bert"',
  ],
  [
    'select',
    '<label><b>Role</b><p>Admins can manage databases, editors cannot</p><select><option>Admin</select></label>',
    '"Role" list',
  ],
  ['button', '<b role="dialog"><h2>New user</h2><button></button></b>', 'button of "New user"'],
  // What could be chosen there is no name for it.
  ['p', '<p>Stock <select><option>Ann<option>Bert</select></p>', '"Stock"'],
  [
    'th select',
    '<table><tr><th>Kind <select><option>Tools<option>Paint</select><th>Age</table>',
    '"Kind" list',
  ],
  [
    'b',
    '<label id="l">Mail:</label><b role="switch" aria-label="OFF" aria-labelledby="l">ON OFF</b>',
    '"Mail" switch',
  ],
  // Whose it is.
  ['p + p i', `${tick('Rome')}${tick('Paris')}`, '"Check" checkbox of "Paris"'],
  ['i', `<div>${icon('Select')}<input aria-label="Since"></div>`, '"Select" of "Since"'],
  ['i', `<div>${icon('Settings', 'tabindex="0"')}<input aria-label="Search"></div>`, '"Settings"'],
  ['a', '<p><input aria-label="Count"><a tabindex="-1" class="spin-up">▲</a></p>', 'link "up" of "Count"'],
  ['b + b i', `<b>Red${icon('close')}</b><b>Green${icon('close')}</b>`, '"close" of "Green"'],
  ['th i', `<table><tr><th>Town${icon('filter')}<th>Age</table>`, '"filter" of "Town"'],
  ['i', `<div>${icon('Undo')}${icon('Undo')}<a href="/draft">Draft</a></div>`, '"Undo"'],
  [
    '#o',
    `<label for="s">Speed</label>${list}<ul role="listbox" id="l"><li role="option" id="o">Fast</ul>`,
    '"Fast" of "Speed"',
  ],
  ['#s u', `<label for="s">Speed</label>${list}`, '"Speed" list'],
  ['i', '<div><i><input role="combobox" aria-label="Tags" style="width: 9px"></i></div>', '"Tags" list'],
  [
    '#o',
    '<div>Chairs <u role="combobox" aria-controls="l">All</u></div><ul role="listbox" id="l"><li role="option" id="o">Rugs</ul>',
    '"Rugs"',
  ],
  ['th i', '<table><tr><th>Price <i></i><th>Age</table>', 'icon of "Price"'],
  ['th i', '<table><tr><th><b>Any</b> <b>Any</b> <i></i><th>Age</table>', 'icon of "Any"'],
  [
    'circle + circle',
    '<svg><g><text>Pump</text><text>Tank</text><circle r="4"/><circle r="4"/></g></svg>',
    'an icon',
  ],
  ['my-tab', '<my-tab role="tab" label="Questions"></my-tab>', '"Questions"'],
  ['i', '<label><input type="checkbox"><i></i></label> Office', '"Office" checkbox'],
  ['li', `<ul><li>West <b ${at('-999px, 90px, 9px')}>West</b></ul>`, '"West"'],
  ['td', `<table><tr><td>14 <b ${at('0, 1px, 1px')}>May 14, 2025</b></table>`, '"May 14, 2025"'],
  ['input', '<b>01/02/2027</b><i data-testid="payee"><input id="x"></i>', '"payee" text field'],
  [
    'tr + tr input',
    `<table>${rows.replaceAll('Unchecked', 'Press Space to choose the row')}</table>`,
    'checkbox in the row "Emil"',
  ],
  // What the page says elsewhere.
  ['u', '<table><tr><td aria-label="Friday, April 17, 2026"><u>17</u></table>', '"Friday, April 17, 2026"'],
  ['a', '<a href="#">Menu</a>', 'link "Menu"'],
  ['i', `<p ${at('0, 90px, 40px')}>Build<i ${at('0, 90px, 40px')}></i></p>`, '"Build"'],
  [
    'i',
    `<p ${at('0, 90px, 40px')}>Build<i style="cursor: e-resize; ${box('80px, 10px, 40px')}"></i></p>`,
    'right edge of "Build"',
  ],
  ['u', `<p ${at('0, 50px, 30px')}>Ada</p><u ${at('50px, 300px, 30px')}></u>`, '"Ada"'],
  ['u', `<p ${at('0, 50px, 30px')}>March</p><u ${at('50px, 30px, 30px')} class="next"></u>`, '"next" icon'],
  ['u', `<u ${at('0, 100vw, 100vh')} class="board"></u>`, 'page'],
  ['u', '<u contenteditable class="editor"></u>', 'a text field'],
  ['td + td i', '<div contenteditable><table><tr><td>Day<td><i></i></table></div>', 'cell beside "Day"'],
  // What it shows.
  ['p', '<p>Order saved</p>', '"Order saved"'],
  ['p', `<p>${cell('cell', 'Lamp')}${cell('cell', 'Oak')}</p>`, '"Lamp Oak"'],
  ['th input', '<table><tr><th>Maker <input><th>Age</table>', '"Maker" text field'],
  ['h2', '<h2>Orders</h2>', '"Orders" heading'],
  ['b', '<b role="tab">Orders</b>', '"Orders" tab'],
  ['td', '<table><tr><td>Oslo</table>', '"Oslo" cell'],
  ['li', '<ul><li><p>West</p><p>West</p></ul>', '"West"'],
  [
    'ul',
    `<ul><li>Garden path<li>Library of the north<li>Harbour master</ul>`,
    '"Garden path Library of the north…"',
  ],
  [
    'p',
    `<p>${'All that somebody has to say of it '.repeat(9)}</p>`,
    '"All that somebody has to say of it All…"',
  ],
  // What it is, by its role or by its makers, and the label that somebody reads before it.
  ['i', `${labelled('Tip')}<b role="slider"><i class="knob"></i></b></div>`, '"Tip" slider'],
  ['i', `${labelled('At home')}<i class="t-switch"></i></div>`, '"At home" switch'],
  [
    'i + i',
    `${labelled('Class')}<p>${'<i class="rate-item"></i>'.repeat(5)}</p></div>`,
    'second star of "Class"',
  ],
  [
    'b + b i',
    `${labelled('Class')}<p>${'<b class="rate-item"><input type="radio" style="opacity: 0"><i></i></b>'.repeat(5)}</p></div>`,
    'second star of "Class"',
  ],
  ['input', `${labelled('Team')}<b><input placeholder="please select"></b></div>`, '"Team" text field'],
  ['#b', `${labelled('Days')}<b><input><input id="b"></b></div>`, '"Days" text field'],
  ['#b', `${labelled('From')}<input></div><b><input id="b" placeholder="To"></b>`, '"To" text field'],
  ['u', `${labelled('Note')}<u contenteditable></u></div>`, '"Note" text field'],
  ['p + p u', `${'<p><u contenteditable></u><label>Sum</label></p>'.repeat(2)}`, 'a text field'],
  ['i', '<b>Green <i class="btn-close"></i></b>', '"close" icon'],
  [
    'i',
    '<u><input id="n" type="radio" style="opacity: 0"><i></i></u><label for="n">Night</label>',
    '"Night"',
  ],
  ['tr + tr button', `<table>${rows.replaceAll('Delete', 'Delete Emil')}</table>`, '"Delete Emil" button'],
  ['#pen', '<table><tr><td>Ann<td>Bob</table><textarea id="pen"></textarea>', 'a text field'],
  ['input', '<input name="amount">', '"amount" text field'],
  ['input', '<b class="list-filter"><input></b>', 'a search field'],
  ['input', '<input type="range" id="s">', 'a slider'],
  ['i', '<b>Green <i part="remove-button"></i></b>', '"remove" icon'],
  ['i + i', '<i class="pin ng-star-inserted"></i>'.repeat(3), 'an icon'],
  ['p + p i', `${piece('Step')}${piece('Question')}`, '"Question"'],
  // One of several.
  ['th input', ticked('<input type="checkbox">'), 'checkbox for all rows'],
  ['th input', ticked('<input type="checkbox" aria-label="Select all">'), '"Select all" checkbox'],
  [
    'tr + tr .x-inner',
    ticked('<b class="x-checkbox"><i class="x-inner"></i></b>'),
    'checkbox in the row "Emil"',
  ],
  ['input', '<input type="checkbox"> By bicycle <input type="checkbox"> By car', '"By bicycle" checkbox'],
  [
    'input:nth-child(3)',
    `<label>Code</label><p>${'<input maxlength="1" style="width: 20px">'.repeat(6)}</p>`,
    'third text field of "Code"',
  ],
  [
    'rect:nth-of-type(2)',
    `<svg>${['May', 'June', 'July'].map((name, at) => `<rect x="${at * 50}" y="${at * 9}" width="40" height="${90 - at * 9}"></rect><text x="${at * 50 + 5}" y="110">${name}</text>`).join('')}</svg>`,
    '"June"',
  ],
  [
    'section + section div',
    ['To do', 'Done'].map(name => `<section><h3>${name}</h3><div ${sized(90)}></div></section>`).join(''),
    '"Done" list',
  ],
  [
    'p + p button',
    ['Age', 'City']
      .map(name => `<p><select><option>${name}</select><button title="Remove">⨯</button></p>`)
      .join(''),
    '"Remove" button of "City"',
  ],
  [
    'p + p button',
    ['Oak chair', 'Pine table']
      .map(name => `<p><b>${name}</b> <i>42 €</i> <button>Add</button></p>`)
      .join(''),
    '"Add" button of "Pine table"',
  ],
  ['tr + tr .amount', costs, '"Amount" text field in the row "Hotel"'],
  ['tr + tr .what', costs, 'second "What" text field'],
  ['tr button', costs, '"Remove" button in the row "Taxi"'],
  ['u + u', '<p><u contenteditable>Now</u><u contenteditable></u></p>', 'second paragraph'],
  ['g g path', `<svg>${block('repeat', block('print'))}</svg>`, '"print"'],
  ['path', `<svg>${block('repeat', block('print'))}</svg>`, '"repeat"'],
  // A large part of the page in which things lie.
  ['b', `<div id="map"><b ${at('0, 100vw, 100vh')}></b></div>`, 'map'],
  ['b', `<img ${at('0, 100vw, 100vh')}><b ${at('0, 100vw, 100vh')}></b>`, 'picture'],
  ['rect', '<svg width="900" height="900"><rect width="900" height="900"></rect></svg>', 'drawing'],
  // By where it stands.
  ['td', '<table><tr><td><a aria-label="May 14, 2027">14</a> Fair</table>', '"May 14, 2027"'],
  [
    '#Emil input',
    `<x-grid style="display: grid; grid-template-columns: repeat(2, 90px)">${['Carl', 'Emil', 'Dora'].map(name => `<x-cell id="${name}"><input type="checkbox"></x-cell><x-cell>${name}</x-cell>`).join('')}</x-grid>`,
    'checkbox in the row "Emil"',
  ],
  ['#Emil i', grid, '"Paid" checkbox in the row "Emil"'],
  ['tr + tr td + td p', week, '"Tuesday" in the row "9 AM"'],
  [
    'u',
    `<p>${['0', '90px'].map(left => `<b ${at(`${left}, 90px, 30px`)}>At ${left}</b>`).join(`<u style="cursor: ew-resize; ${box('88px, 4px, 30px')}"></u>`)}</p>`,
    'right edge of "At 0"',
  ],
  ['u', `<u style="cursor: ns-resize; ${box('0, 90px, 4px')}"></u>`, 'a divider'],
  [
    'p + p b',
    ['red', '#fc0', 'blue'].map(each => `<p><b style="background: ${each}"></b></p>`).join(''),
    '"#ffcc00"',
  ],
  ['b + b', ['red', '#fc0', 'blue'].map(each => `<b style="background: ${each}"></b>`).join(''), '"#ffcc00"'],
])('%s in %s is called as people call it', (selector, html, expected) => {
  // Clearing the body matters beyond the element itself: ids such as "s" and "l" come back in
  // several cases, and a hint counts as shared when any other field in the document has the same
  // placeholder.
  document.body.innerHTML = html;
  // Takes the first match in document order, so `p + p i` is the icon in the second paragraph even
  // where more follow. The `!` is for the type checker only; a mistyped selector gives null here.
  const element = document.querySelector(selector)!;
  // A new cache for each case keeps whatever was stored for an earlier body out of this one.
  const { elementSelectors } = describeElement(element, new ElementFullSelectorCache());
  // What was recorded may be a single selector or a list of them. Wrapping and flattening turns
  // both into a list, of which the first is put into words.
  const phrase = humanizeFindOneDescriptor({ selector: [elementSelectors].flat()[0]! });
  // Only an article at the very start is cut, so "in the row" stays whole. "a" and "an" are kept,
  // which lets the cases tell "an icon" without a name from one that has a name.
  expect(phrase.replace(/^the /, '')).toBe(expected);
});

// Here the HTML comes first and the selector second, the reverse of the table above. The HTML is
// that of a shadow root, so a name may have to come from the slots, from the host or from the row
// of the table around it.
test.each([
  ['<input type="checkbox">', 'input', 'checkbox in the row "Emil"'],
  [
    '<i part="clear-button" style="display: block; width: 9px; height: 9px"></i>',
    'i',
    '"clear" of "CallBy phone" in the row "Emil"',
  ],
  ['<button><slot></slot></button><slot name="help"></slot>', 'button', '"Call" button in the row "Emil"'],
  [
    '<b><slot></slot><i style="position: absolute; width: 1px; height: 1px; overflow: hidden">Is active</i></b>',
    'b',
    '"Call" in the row "Emil"',
  ],
])('%s in a component of a cell is called as people call it', (html, selector, expected) => {
  // "Call" goes into the slot without a name and "By phone" into the one called "help". Where the
  // root has no slots, neither is drawn, and the two run together as "CallBy phone".
  const part = '<my-part>Call<i slot="help">By phone</i></my-part>';
  // Both rows hold the same component, so its own words cannot tell which one is meant and the
  // phrase has to say the row.
  document.body.innerHTML = `<table>${['Carl', 'Emil'].map(name => `<tr><td>${name}<td>${part}`).join('')}</table>`;
  // Skips the component in the row "Carl"; only the one in the row "Emil" gets a root.
  const [, second] = document.querySelectorAll('my-part');
  // An open root can be reached from its host by other code. Nothing has to register `my-part`:
  // its hyphen makes it a valid name for a custom element, which is enough to attach a root.
  const root = second!.attachShadow({ mode: 'open' });
  root.innerHTML = html;
  // The search starts at the root because a query on the document does not enter shadow trees.
  const { elementSelectors } = describeElement(root.querySelector(selector)!, new ElementFullSelectorCache());
  const phrase = humanizeFindOneDescriptor({ selector: [elementSelectors].flat()[0]! });
  expect(phrase.replace(/^the /, '')).toBe(expected);
});

// The same autocomplete value stands in all four cases, and the rest decides. "Name" is no word
// for a password and no button or icon is near, so the field is taken for one that is only kept
// from being filled in. "Heslo" is among the known words. "Gizli" is not, but the button beside
// the field counts as the one that shows or hides what is written. Without a label there is
// nothing to argue against a password.
test.each([
  ['<label>Name <input autocomplete="new-password"></label>', false],
  ['<label>Heslo <input autocomplete="new-password"></label>', true],
  ['<label>Gizli <b><input autocomplete="new-password"><button>Hide</button></b></label>', true],
  ['<input autocomplete="new-password">', true],
])('what is written in %s is shown, or kept secret: %s', (html, isSecret) => {
  // Fields once taken for passwords are remembered by element, so new markup is also what keeps
  // one case's verdict from reaching the next.
  document.body.innerHTML = html;
  const { elementSelectors } = describeElement(
    document.querySelector('input')!,
    new ElementFullSelectorCache(),
  );
  // The question is put to the recorded selector and not to the element, so the verdict has to be
  // part of what was recorded.
  expect(isPasswordField([elementSelectors].flat()[0])).toBe(isSecret);
});

// One element lies under three days here, so its own box cannot say which day is meant; the point
// that was pressed decides.
test('a place on a line through several days is called by the day over it and the hour before it', () => {
  // With the empty piece in front of them, the days begin at 90, 180 and 270 pixels from the left
  // of the block.
  const days = ['Monday', 'Tuesday', 'Wednesday'].map(
    day => `<b role="columnheader" ${sized(20)}>${day}</b>`,
  );
  // The second line has no hour of its own, as the half hours of a calendar often have none. In
  // both lines `u` begins where the column of the hours ends.
  const lines = ['9 AM', ''].map(hour => `<i ${sized(30)}>${hour}</i><u ${sized(30)}></u><br>`);
  // The empty `i` is as wide as the hours, which brings "Monday" above the beginning of the lines.
  document.body.innerHTML = `<div style="line-height: 0"><i ${sized(20)}></i>${days.join('')}<br>${lines.join('')}</div>`;
  // The second `u` belongs to the line without an hour, so "9 AM" can only come from the line
  // above it.
  const line = document.querySelectorAll('u')[1]!;
  // Three times 90px, so the line runs from the beginning of "Monday" to the end of "Wednesday".
  line.style.width = '270px';
  // Measured in the window, as clientX and clientY are, so offsets can be added without regard to
  // scrolling.
  const { left, top } = line.getBoundingClientRect();
  // 120px into the line is past "Monday", which ends at 90, and before "Wednesday", which begins
  // at 180. 15px is half the line's height. The event is not dispatched and only carries the
  // point.
  const press = new MouseEvent('click', { clientX: left + 120, clientY: top + 15 });
  // Going by the left edge of the line would give "Monday", so this fails if the point is ignored.
  expect(headsAt(line, press)).toEqual({ spoken_name: 'Tuesday', spoken_row: '9 AM' });
});
