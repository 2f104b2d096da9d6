/** One kind of list as people have it. Cells of a row stand between bars; `*` marks the row whose element is recorded. */
export interface ListKind {
  /** The list around its rows, which stand at "…". */
  list: string;
  /** `$1` is the first cell, `$#` the number of the row, `$it` marks the element. */
  row: string;
  /**
   * The rows at the time the element is recorded. A star may only stand at the very start of a
   * row, and one row has it, except in kinds where the element sits in a cell that differs from
   * row to row: the compared phones and the icons write the attribute `it` into the cell itself
   * and use no star. Cells are separated by bars, so none can contain one. An empty cell still
   * needs its bar: "Rice|" has the cells "Rice" and an empty one.
   */
  before: readonly string[];
  /** The same list later, with the row still in it. */
  there: readonly string[];
  /** And without it. */
  gone: readonly string[];
}

/**
 * Builds the markup around the rows, with one head per column; an empty string gives the column of
 * buttons an empty head. table('Name', 'Role', 'Office', '') has four heads for the four cells of
 * its row, and both must be changed together. Heads go in as markup, unescaped, and must not
 * contain "…", because showList puts the rows at the first one it meets. That happens in the
 * string, before parsing: loose text inside a table would be moved out in front of it by the HTML
 * parser.
 */
const table = (...heads: string[]) =>
  `<table><thead><tr>${heads.map(head => `<th>${head}</th>`).join('')}</tr></thead><tbody>…</tbody></table>`;
/**
 * Used as the last cell of a card, to end the column the card stands in and begin another. It
 * closes one div and opens one, so the tags stay balanced however often it occurs, and the closing
 * tags of the list end the last column. In the kind with one card alone, the rows before are a
 * first card, a second with this cell, the recorded one with this cell and a fourth: columns of
 * two, one and one card. It contains no bar, which would split it into two cells.
 */
const nextColumn = '</div><div class="column"><h3>Next</h3>';
/**
 * A drawing without text, title or label, so a button that holds nothing else has no words of its
 * own, as with the button to play a song. The path goes into the attribute unescaped and becomes
 * part of the row template, so it must contain no quote and nothing like `$1`, which showList
 * would fill in. This function, like `table`, has to stand above the lists: they call it while the
 * module loads, when a const further down could not be used yet.
 */
const icon = (path: string) => `<svg width="16" height="16"><path d="${path}"/></svg>`;
/**
 * One constant for all rows, so the drawing cannot tell one row from another. What differs lies
 * around it: in the list of members the button's label contains the name, as in "Remove Kay
 * Garland", while for the files being sent each button has the same title, "Stop", and only the
 * rest of the row tells them apart.
 */
const bin = icon('M3 6h18l-2 15H5z');
/**
 * The same drawing serves buttons of several kinds, under the labels More, Share, Pin, Menu and
 * Comments. Within one kind the label is the same in each row too, so neither drawing nor label
 * singles out the recorded button; the texts beside it have to.
 */
const dots = icon('M4 12h1M12 12h1M20 12h1');

/**
 * The key says what the list is. The later states are built so that the obvious clues mislead.
 * Among the users, Kay Garland is the administrator in York in the second row. In `there` she is
 * an editor in the fourth row, while Hugo Weiss is now the administrator in York; in `gone` he
 * even has her old place. Only the name decides. Among the flights, 10:15 stays the same flight
 * when its price goes from € 120 to € 133, while 11:15 for € 120 is another one. Whoever edits a
 * row must keep this contrast, or the kind becomes an easy one.
 */
export const lists: Record<string, ListKind> = {
  'users of one role in one town': {
    list: table('Name', 'Role', 'Office', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><button $it>Delete</button></td></tr>',
    before: ['Ann Bell|Editor|Leeds', '*Kay Garland|Administrator|York', 'Tom Reed|Editor|York'],
    there: [
      'Hugo Weiss|Administrator|York',
      'Tom Reed|Editor|York',
      'Ann Bell|Editor|Leeds',
      '*Kay Garland|Editor|York',
    ],
    gone: ['Ann Bell|Editor|Leeds', 'Hugo Weiss|Administrator|York', 'Tom Reed|Editor|York'],
  },
  'backup files, of which four are kept': {
    list: '<ul class="files">…</ul>',
    row: '<li><span class="name">$1</span> <span>$2</span> <button $it>Delete</button></li>',
    before: [
      '*backup-2024-05-01.zip|1.2 GB',
      'backup-2024-05-02.zip|1.2 GB',
      'backup-2024-05-03.zip|1.3 GB',
      'backup-2024-05-04.zip|1.3 GB',
    ],
    there: [
      'backup-2024-04-30.zip|1.2 GB',
      '*backup-2024-05-01.zip|1.2 GB',
      'backup-2024-05-02.zip|1.2 GB',
      'backup-2024-05-03.zip|1.3 GB',
    ],
    gone: [
      'backup-2024-05-02.zip|1.2 GB',
      'backup-2024-05-03.zip|1.3 GB',
      'backup-2024-05-04.zip|1.3 GB',
      'backup-2024-05-05.zip|1.3 GB',
    ],
  },
  'tables booked for an evening': {
    list: '<div class="bookings">…</div>',
    row: '<div class="booking"><time>$1</time><div><strong>$2</strong><small>$3</small></div><button $it>Cancel</button></div>',
    before: ['18:00|Rosa Lind|2 persons', '*19:30|Kay Garland|4 persons', '20:00|Omar Nasser|2 persons'],
    there: ['18:00|Rosa Lind|2 persons', '19:00|Hugo Weiss|4 persons', '*19:30|Kay Garland|5 persons'],
    gone: ['18:00|Rosa Lind|2 persons', '19:30|Hugo Weiss|4 persons', '20:00|Omar Nasser|2 persons'],
  },
  'patients of a day, each in a room at a time': {
    list: table('Time', 'Patient', 'Room', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><button title="Edit">✎</button> <button $it>Cancel</button></td></tr>',
    before: ['09:00|Ann Bell|Room 1', '*10:15|Kay Garland|Room 2', '11:00|Tom Reed|Room 1'],
    there: ['09:00|Ann Bell|Room 1', '10:15|Hugo Weiss|Room 1', '*11:30|Kay Garland|Room 2'],
    gone: ['08:30|Ivo Marsh|Room 2', '10:15|Hugo Weiss|Room 2', '11:00|Tom Reed|Room 1'],
  },
  'people in lines of one text each': {
    list: '<section>…</section>',
    row: '<p>$1 · $2 · $3 <button $it>Remove</button></p>',
    before: ['Kay Garland|Driver|3 trips', '*Ann Bell|Nurse|1 trip', 'Tom Reed|Driver|9 trips'],
    there: ['*Ann Bell|Nurse|2 trips', 'Tom Reed|Driver|9 trips'],
    gone: ['Kay Garland|Driver|3 trips', 'Hugo Weiss|Nurse|1 trip', 'Tom Reed|Driver|9 trips'],
  },
  'things to do, with ticks': {
    list: '<ul class="todos">…</ul>',
    row: '<li><label><input type="checkbox" $it> $1</label></li>',
    before: ['Buy milk', '*Call the bank', 'Water the plants'],
    there: ['Pay the rent', 'Buy milk', 'Water the plants', 'Buy bread', '*Call the bank'],
    gone: ['Buy milk', 'Call the school', 'Water the plants'],
  },
  'mails with a star of their own': {
    list: '<div role="table">…</div>',
    row: '<div role="row"><span role="cell"><button $it aria-label="Star">☆</button></span><span role="cell">$1</span><span role="cell"><a href="#">$2</a></span><span role="cell">$3</span></div>',
    before: [
      'Mia Stone|Lunch on Friday|09:40',
      '*City Library|Your books are due|08:15',
      'City Library|New opening hours|Yesterday',
    ],
    there: [
      'Lee Park|Photos from Rome|10:05',
      'Mia Stone|Lunch on Friday|Yesterday',
      '*City Library|Your books are due|Yesterday',
      'City Library|New opening hours|2 May',
    ],
    gone: [
      'Mia Stone|Lunch on Friday|09:40',
      'City Library|Your card expires soon|08:15',
      'City Library|New opening hours|Yesterday',
    ],
  },
  'a cart with amounts': {
    list: table('Article', 'Price', 'Amount', 'Total'),
    row: '<tr><td><a href="#">$1</a></td><td>$2</td><td><input type="number" value="1" $it></td><td>$2</td></tr>',
    before: ['Desk lamp|€ 39.00', '*Oak shelf|€ 79.00', 'Door mat|€ 12.50'],
    there: ['*Oak shelf|€ 69.00', 'Door mat|€ 12.50'],
    gone: ['Desk lamp|€ 39.00', 'Pine shelf|€ 79.00', 'Door mat|€ 12.50'],
  },
  'flights of one airline': {
    list: '<div class="flights">…</div>',
    row: '<div class="flight"><span>$1</span><span>Blue Air</span><span>Rome</span><span>$2</span><button $it>Select</button></div>',
    before: ['08:30|€ 140', '*10:15|€ 120', '13:15|€ 99'],
    there: ['07:00|€ 88', '08:30|€ 151', '*10:15|€ 133', '13:15|€ 99'],
    gone: ['08:30|€ 140', '11:15|€ 120', '13:15|€ 99'],
  },
  'plans to choose from': {
    list: '<section class="plans">…</section>',
    row: '<article class="plan"><h3>$1</h3><p class="price">$2</p><ul><li>$3</li><li>Support by mail</li></ul><a href="#" class="btn" $it>Choose</a></article>',
    before: ['Free|€ 0 a month|1 user', '*Team|€ 12 a month|10 users', 'Company|€ 48 a month|100 users'],
    there: [
      'Free|€ 0 a month|2 users',
      'Starter|€ 5 a month|5 users',
      '*Team|€ 14 a month|20 users',
      'Company|€ 48 a month|100 users',
    ],
    gone: ['Free|€ 0 a month|1 user', 'Studio|€ 12 a month|10 users', 'Company|€ 48 a month|100 users'],
  },
  'dates of a calendar': {
    list: '<ol class="agenda">…</ol>',
    row: '<li><span class="when">$1</span> <span class="what">$2</span> <a href="#" $it>Edit</a></li>',
    before: ['9:00|Stand-up', '*12:00|Lunch with Ann', '14:00|Review'],
    there: ['9:00|Stand-up', '10:00|Interview', '*12:00|Lunch with Ann', '12:30|Dentist'],
    gone: ['9:00|Stand-up', '12:00|Lunch with Hugo', '14:00|Review'],
  },
  'invoices known by number': {
    list: table('Number', 'Customer', 'Amount', 'State', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><span class="badge">$4</span></td><td><button $it>Send</button></td></tr>',
    before: [
      '2024-016|Mill & Sons|€ 450|Paid',
      '*2024-017|Mill & Sons|€ 450|Open',
      '2024-018|Blue Door|€ 90|Open',
    ],
    there: [
      '2024-019|Mill & Sons|€ 450|Open',
      '2024-018|Blue Door|€ 90|Open',
      '*2024-017|Mill & Sons|€ 450|Late',
      '2024-016|Mill & Sons|€ 450|Paid',
    ],
    gone: [
      '2024-016|Mill & Sons|€ 450|Paid',
      '2024-019|Mill & Sons|€ 450|Open',
      '2024-018|Blue Door|€ 90|Open',
    ],
  },
  'buttons that name the person': {
    list: '<ul class="members">…</ul>',
    row: `<li><img alt="" src="data:,"><b>$1</b> <i>$2</i> <button $it aria-label="Remove $1">${bin}</button></li>`,
    before: ['Ann Bell|online', '*Kay Garland|away', 'Tom Reed|online'],
    there: ['Tom Reed|away', 'Ann Bell|away', 'Hugo Weiss|online', '*Kay Garland|online'],
    gone: ['Ann Bell|online', 'Hugo Weiss|away', 'Tom Reed|online'],
  },
  'buttons with an id of their place': {
    list: '<div id="servers">…</div>',
    row: '<div class="server"><span>$1</span><code>$2</code><button $it id="restart-$#" class="small">Restart</button></div>',
    before: ['mail|running', '*shop|running', 'wiki|stopped'],
    there: ['*shop|stopped', 'wiki|running'],
    gone: ['mail|running', 'blog|running', 'wiki|stopped'],
  },
  'contacts to call': {
    list: '<div class="contacts">…</div>',
    row: '<div class="contact"><div class="avatar">$1</div><div><div class="name">$2</div><div class="mobile">$3</div></div><a href="tel:$3" $it>Call</a></div>',
    before: ['AB|Ann Bell|0113 496 01', '*KG|Kay Garland|0113 496 02', 'TR|Tom Reed|0113 496 03'],
    there: ['*KG|Kay Garland|0113 496 77', 'TR|Tom Reed|0113 496 03', 'ZW|Zoe Wright|0113 496 04'],
    gone: ['AB|Ann Bell|0113 496 01', 'KH|Karl Hauser|0113 496 05', 'TR|Tom Reed|0113 496 03'],
  },
  'songs with a picture to press': {
    list: '<ol class="songs">…</ol>',
    row: `<li class="song"><button class="play" $it>${icon('M5 3l14 9-14 9z')}</button><span>$1</span><span>$2</span><span>$3</span></li>`,
    before: [
      'Northern Rain|The Harbours|3:12',
      '*Slow Train|The Harbours|4:02',
      'Glass House|The Harbours|2:58',
    ],
    there: [
      'Glass House|The Harbours|2:58',
      'Northern Rain|The Harbours|3:12',
      'Paper Moon|Ida Vale|3:40',
      '*Slow Train|The Harbours|4:02',
    ],
    gone: [
      'Northern Rain|The Harbours|3:12',
      'Last Summer|The Harbours|4:02',
      'Glass House|The Harbours|2:58',
    ],
  },
  'cards of a board with a menu': {
    list: '<div class="column"><h2>Doing</h2>…</div>',
    row: `<div class="card"><div class="title">$1</div><div class="foot"><span>$2</span><button aria-label="More" $it>${dots}</button></div></div>`,
    before: ['New logo|Ann', '*Fix the log-in|Kay', 'Write the guide|Tom'],
    there: ['*Fix the log-in|Tom', 'Translate texts|Kay', 'Write the guide|Tom'],
    gone: ['New logo|Ann', 'Test the shop|Kay', 'Write the guide|Tom'],
  },
  'messages to dismiss': {
    list: '<div class="notices">…</div>',
    row: '<div role="alert" class="notice"><p><b>$1</b> $2</p><button class="close" $it>×</button></div>',
    before: ['Disk almost full|on server 2', '*Update ready|Restart to install it', 'New log-in|from York'],
    there: [
      'New log-in|from Leeds',
      'Backup done|4 files',
      'Disk almost full|on server 2',
      '*Update ready|Restart to install it',
    ],
    gone: ['Disk almost full|on server 2', 'Licence expired|Restart to renew it', 'New log-in|from York'],
  },
  'comments to answer': {
    list: '<div class="thread">…</div>',
    row: '<div class="comment"><header><a href="#">$1</a> <time>$2</time></header><p>$3</p><footer><button>Like</button> <button $it>Reply</button></footer></div>',
    before: [
      'Ann Bell|2 hours ago|Great work!',
      '*Kay Garland|1 hour ago|Thank you all',
      'Tom Reed|5 minutes ago|Great work!',
    ],
    there: [
      'Hugo Weiss|3 hours ago|Thank you all',
      'Ann Bell|3 hours ago|Great work!',
      '*Kay Garland|2 hours ago|Thank you all',
      'Tom Reed|1 hour ago|Great work!',
    ],
    gone: [
      'Ann Bell|2 hours ago|Great work!',
      'Hugo Weiss|1 hour ago|Thank you all',
      'Tom Reed|5 minutes ago|Great work!',
    ],
  },
  'switches of devices': {
    list: '<div class="devices">…</div>',
    row: '<div class="device"><div><span>$1</span><small>$2</small></div><button role="switch" aria-checked="true" $it></button></div>',
    before: ['Kitchen light|On', '*Heating|21 °C', 'Front door|Closed'],
    there: ['Front door|Open', 'Kitchen light|Off', '*Heating|19 °C'],
    gone: ['Kitchen light|On', 'Fan|21 °C', 'Front door|Closed'],
  },
  'articles of a shop': {
    list: '<div class="grid">…</div>',
    row: '<div class="col"><div class="product"><img alt="$1" src="data:,"><h4>$1</h4><div><span>$2</span> <span>★ $3</span></div><button $it class="buy">Add to cart</button></div></div>',
    before: ['Red mug|€ 8|4.5', '*Blue mug|€ 8|4.5', 'Tea pot|€ 25|4.1', 'Tray|€ 15|3.9'],
    there: ['Tea pot|€ 22|4.2', 'Tray|€ 15|3.9', 'Green mug|€ 8|4.5', '*Blue mug|€ 9|4.4', 'Red mug|€ 8|4.5'],
    gone: ['Red mug|€ 8|4.5', 'Green mug|€ 8|4.5', 'Tea pot|€ 25|4.1', 'Tray|€ 15|3.9'],
  },
  'jobs of one title': {
    list: '<ul class="jobs">…</ul>',
    row: '<li><h3>$1</h3><p>$2 · $3</p><a href="#apply" $it>Apply</a></li>',
    before: ['Nurse|City Hospital|York', '*Nurse|St Mary|Leeds', 'Cook|City Hospital|York'],
    there: [
      'Cook|City Hospital|York',
      'Nurse|City Hospital|York',
      '*Nurse|St Mary|Leeds',
      'Driver|Red Van|Leeds',
    ],
    gone: ['Nurse|City Hospital|York', 'Nurse|Park Clinic|Leeds', 'Cook|City Hospital|York'],
  },
  'reports of faults': {
    list: '<div class="issues">…</div>',
    row: '<div class="issue"><span>#$1</span> <a href="/issues/$1">$2</a> <span class="tag">$3</span> <button $it>Close</button></div>',
    before: ['1043|Cart is empty|bug', '*1044|Log-in fails|bug', '1045|Dark colours|wish'],
    there: [
      '1046|Log-in fails|bug',
      '1045|Dark colours|wish',
      '*1044|Log-in fails|done',
      '1043|Cart is empty|bug',
    ],
    gone: ['1043|Cart is empty|bug', '1046|Log-in fails|bug', '1045|Dark colours|wish'],
  },
  'free hours of a doctor': {
    list: '<ul class="slots">…</ul>',
    row: '<li><span>$1</span> <button $it>Book</button></li>',
    before: ['09:00', '*09:30', '11:00', '11:30'],
    there: ['*09:30', '11:30', '14:00'],
    gone: ['09:00', '10:30', '11:00', '11:30'],
  },
  'payments to one shop': {
    list: table('Date', 'To', 'Amount', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><a href="#" $it>Details</a></td></tr>',
    before: ['3 May|Green Grocer|€ 18.20', '*2 May|Green Grocer|€ 41.75', '1 May|City Rent|€ 650.00'],
    there: [
      '4 May|Green Grocer|€ 7.10',
      '3 May|Green Grocer|€ 18.20',
      '*2 May|Green Grocer|€ 41.75',
      '1 May|City Rent|€ 650.00',
    ],
    gone: ['5 May|Green Grocer|€ 9.30', '4 May|Green Grocer|€ 7.10', '3 May|Green Grocer|€ 18.20'],
  },
  'marks of a class': {
    list: table('Pupil', 'Maths', 'Music'),
    row: '<tr><th scope="row">$1</th><td><input type="number" value="$2" $it></td><td><input type="number" value="$3"></td></tr>',
    before: ['Abe Cole|2|1', '*Bea Dunn|3|2', 'Cal Ford|2|2'],
    there: ['Abe Cole|2|1', 'Amy Ames|1|1', '*Bea Dunn|3|2', 'Cal Ford|1|2'],
    gone: ['Abe Cole|2|1', 'Ben Dorn|3|2', 'Cal Ford|2|2'],
  },
  'a role to choose for each': {
    list: '<div role="list">…</div>',
    row: '<div role="listitem"><span>$1</span><select $it><option>Reader</option><option>Writer</option><option>Owner</option></select></div>',
    before: ['ann@example.com', '*kay@example.com', 'tom@example.com'],
    there: ['zoe@example.com', 'tom@example.com', '*kay@example.com', 'ann@example.com'],
    gone: ['ann@example.com', 'hugo@example.com', 'tom@example.com'],
  },
  'seats at a price': {
    list: '<div class="seats">…</div>',
    row: '<div class="seat"><span>Row $1</span> <span>Seat $2</span> <span>€ $3</span> <button $it>Take</button></div>',
    before: ['4|12|30', '*4|13|30', '5|12|25'],
    there: ['3|13|40', '*4|13|35', '5|13|25'],
    gone: ['4|12|30', '4|14|30', '5|12|25'],
  },
  'keys for programs': {
    list: table('Key', 'Made', 'Last used', ''),
    row: '<tr><td><code>sk-…$1</code></td><td>$2</td><td>$3</td><td><button $it>Revoke</button></td></tr>',
    before: ['a41f|2 May|today', '*77b0|2 May|never', 'c9d2|3 May|today'],
    there: ['0e55|4 May|never', 'c9d2|3 May|today', '*77b0|2 May|today', 'a41f|2 May|today'],
    gone: ['a41f|2 May|today', '81ce|2 May|never', 'c9d2|3 May|today'],
  },
  'hours worked on each day': {
    list: '<div class="week">…</div>',
    row: '<div class="day"><b>$1</b><span>$2</span><span>$3</span><a href="#" $it>Edit</a></div>',
    before: ['Monday|8:00|17:00', '*Tuesday|8:00|17:00', 'Wednesday|8:00|12:00'],
    there: ['Sunday|free|free', 'Monday|8:00|17:00', '*Tuesday|9:30|18:00', 'Wednesday|8:00|12:00'],
    gone: ['Monday|8:00|17:00', 'Thursday|8:00|17:00', 'Friday|8:00|12:00'],
  },
  'vouchers known by what they are worth': {
    list: '<div class="vouchers">…</div>',
    row: '<div class="voucher"><div>€ $1</div><button $it>Buy</button></div>',
    before: ['10', '*25', '50', '100'],
    there: ['*25', '75', '100'],
    gone: ['10', '20', '50', '100'],
  },
  'numbers that may not call': {
    list: '<ul>…</ul>',
    row: '<li>$1 <button $it>Unblock</button></li>',
    before: ['0113 496 0101', '*0113 496 0102', '0113 496 0177'],
    there: ['0161 496 0108', '0113 496 0101', '*0113 496 0102'],
    gone: ['0113 496 0101', '0113 496 0155', '0113 496 0177'],
  },
  'parts of a series': {
    list: '<div class="episodes">…</div>',
    row: `<div class="episode"><button $it title="Play">${icon('M5 3l14 9-14 9z')}</button><div>Episode $1</div><div>$2 min</div></div>`,
    before: ['1|45', '*2|45', '3|50'],
    there: ['3|50', '*2|45', '1|45'],
    gone: ['1|45', '4|45', '3|50'],
  },
  'cars by their plates': {
    list: '<div class="fleet">…</div>',
    row: '<div class="car"><span>$1</span><span>Van, white</span><span>$2 km</span><label><input type="checkbox" $it> In service</label></div>',
    before: ['YK21 ABC|12 400', '*YK21 ABD|12 400', 'YK22 ZZA|900'],
    there: ['YK23 QRS|10', 'YK22 ZZA|1 700', '*YK21 ABD|13 050', 'YK21 ABC|12 400'],
    gone: ['YK21 ABC|12 400', 'YK21 ABE|12 400', 'YK22 ZZA|900'],
  },
  'tabs of a sheet to close': {
    list: '<div class="tabs">…</div>',
    row: '<div class="tab"><a href="#">$1</a><i class="close" role="button" aria-label="Close" $it>✕</i></div>',
    before: ['Costs', '*Income', 'Notes'],
    there: ['Notes', 'Plan', 'Costs', '*Income'],
    gone: ['Costs', 'Taxes', 'Notes'],
  },
  'answers to tick, one of them right': {
    list: '<div class="answers">…</div>',
    row: '<div class="answer"><input type="radio" name="q1" value="$#" $it><span>$1</span></div>',
    before: ['Paris', '*Rome', 'Berlin'],
    there: ['Berlin', 'Madrid', '*Rome', 'Paris'],
    gone: ['Paris', 'Madrid', 'Berlin'],
  },
  'lines of a log, newest first': {
    list: '<div class="log">…</div>',
    row: '<div class="line"><time>$1</time> <span>$2</span> <span>$3</span> <a href="#" $it>Open</a></div>',
    before: [
      '12:04:11|error|Payment refused',
      '*12:03:58|warning|Slow answer',
      '12:01:20|error|Payment refused',
    ],
    there: [
      '12:09:40|error|Slow answer',
      '12:04:11|error|Payment refused',
      '*12:03:58|warning|Slow answer',
      '12:01:20|error|Payment refused',
    ],
    gone: [
      '12:22:17|error|Payment refused',
      '12:21:05|warning|Slow answer',
      '12:18:49|error|Payment refused',
    ],
  },
  'people of one name': {
    list: table('Name', 'Born', 'Town', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><button $it>Open</button></td></tr>',
    before: ['Ann Bell|1970|York', '*Ann Bell|1988|York', 'Tom Reed|1988|York'],
    there: ['Tom Reed|1988|York', 'Ann Bell|1970|Leeds', '*Ann Bell|1988|York'],
    gone: ['Ann Bell|1970|York', 'Ann Bell|1991|York', 'Tom Reed|1988|York'],
  },
  'rows of boxes, and one of them changes the amount': {
    list: '<div class="stock">…</div>',
    row: '<div class="line"><div>$1</div><div>$2</div><div>$3 pieces <button $it>Change</button></div></div>',
    before: ['Bolts|Shelf A|40', '*Nuts|Shelf A|25', 'Screws|Shelf B|60'],
    there: ['Screws|Shelf B|25', '*Nuts|Shelf C|12', 'Bolts|Shelf A|40'],
    gone: ['Bolts|Shelf A|40', 'Nails|Shelf A|25', 'Screws|Shelf B|60'],
  },
  'a list of one': {
    list: '<ul class="saved">…</ul>',
    row: '<li><span>$1</span> <button $it>Delete</button></li>',
    before: ['*Summer in Rome'],
    there: ['Winter in Oslo', '*Summer in Rome'],
    gone: ['Winter in Oslo'],
  },
};

/** The engine was tried out on these only when it was right about all others. */
export const furtherLists: Record<string, ListKind> = {
  'rooms of a hotel': {
    list: '<div class="rooms">…</div>',
    row: '<section class="room"><h3>$1</h3><p>$2 beds, $3 m²</p><p><b>$4</b> a night</p><button $it>Reserve</button></section>',
    before: ['Garden room|2|18|€ 90', '*Sea view|2|22|€ 120', 'Family room|4|35|€ 150'],
    there: ['Attic|1|12|€ 60', '*Sea view|2|22|€ 135', 'Garden room|2|18|€ 90'],
    gone: ['Garden room|2|18|€ 90', 'Park view|2|22|€ 120', 'Family room|4|35|€ 150'],
  },
  'addresses to deliver to': {
    list: '<fieldset><legend>Deliver to</legend>…</fieldset>',
    row: '<div class="address"><input type="radio" name="to" value="$#" $it><div><b>$1</b><br>$2<br>$3</div></div>',
    before: ['Home|1 Mill Lane|York', '*Office|20 High Street|York', 'Parents|7 Bay Road|Whitby'],
    there: ['Parents|7 Bay Road|Whitby', '*Office|20 High Street|York', 'Home|3 Park Row|Leeds'],
    gone: ['Home|1 Mill Lane|York', 'Gym|20 High Street|York', 'Parents|7 Bay Road|Whitby'],
  },
  'parcels on their way': {
    list: '<ul>…</ul>',
    row: '<li><div>Parcel $1</div><div>from $2</div><div>$3</div><a href="#" $it>Track</a></li>',
    before: [
      'JD014600|Book World|Arrives today',
      '*JD014633|Shoe Box|Arrives today',
      'JD014651|Shoe Box|Arrives Friday',
    ],
    there: [
      'JD014702|Tool Shed|Arrives Friday',
      'JD014651|Shoe Box|Arrives today',
      '*JD014633|Shoe Box|Delivered',
    ],
    gone: [
      'JD014600|Book World|Arrives today',
      'JD014688|Shoe Box|Arrives today',
      'JD014651|Shoe Box|Arrives Friday',
    ],
  },
  'versions of a document': {
    list: '<div class="history">…</div>',
    row: '<div class="entry"><span>Version $1</span><span>$2</span><span>$3</span><button $it>Restore</button></div>',
    before: ['14|today|Ann', '*13|yesterday|Ann', '12|yesterday|Tom'],
    there: ['15|today|Ann', '14|yesterday|Ann', '*13|2 days ago|Ann', '12|2 days ago|Tom'],
    gone: ['17|today|Ann', '16|yesterday|Ann', '15|yesterday|Tom'],
  },
  'departures of one bus': {
    list: table('Time', 'Line', 'To', ''),
    row: '<tr><td>$1</td><td>$2</td><td>$3</td><td><button $it>Remind me</button></td></tr>',
    before: ['16:05|12|Station', '*16:20|12|Station', '16:35|12|Station', '16:50|12|Station'],
    there: ['*16:20|12|Station', '16:35|12|Station', '16:50|12|Station', '17:05|12|Station'],
    gone: ['16:35|12|Station', '16:50|12|Station', '17:05|12|Station', '17:20|12|Station'],
  },
  'pictures with a tick': {
    list: '<div class="photos">…</div>',
    row: '<figure><img alt="$1" src="data:,"><figcaption>$1</figcaption><input type="checkbox" $it></figure>',
    before: ['Beach', '*Old harbour', 'Market', 'Sunset'],
    there: ['Lighthouse', 'Sunset', '*Old harbour', 'Beach', 'Market'],
    gone: ['Beach', 'New bridge', 'Market', 'Sunset'],
  },
  'words to take away': {
    list: '<div class="chips">…</div>',
    row: '<span class="chip"><span>$1</span><button $it aria-label="Remove">×</button></span>',
    before: ['Travel', '*Music', 'Cooking'],
    there: ['Cooking', '*Music', 'Sports', 'Travel'],
    gone: ['Travel', 'Films', 'Cooking'],
  },
  'files being sent': {
    list: '<ul class="uploads">…</ul>',
    row: `<li><div><div class="name">$1</div><progress value="$2" max="100"></progress><small>$2 %</small></div><i role="button" title="Stop" $it>${bin}</i></li>`,
    before: ['report.pdf|80', '*party.mp4|35', 'plan.docx|0'],
    there: ['*party.mp4|90', 'plan.docx|45', 'song.mp3|0'],
    gone: ['report.pdf|80', 'beach.mp4|35', 'plan.docx|0'],
  },
  'questions with an answer to open': {
    list: '<div class="faq">…</div>',
    row: '<div class="item"><h4>$1</h4><button $it aria-expanded="false">Show</button></div>',
    before: ['How do I pay?', '*How do I send it back?', 'Where is my parcel?'],
    there: ['Where is my parcel?', 'Do you have a shop?', 'How do I pay?', '*How do I send it back?'],
    gone: ['How do I pay?', 'How do I change my address?', 'Where is my parcel?'],
  },
  'a menu of a restaurant': {
    list: '<dl>…</dl>',
    row: '<div><dt>$1</dt><dd>$2</dd><dd>$3 <button $it>+</button></dd></div>',
    before: ['Tomato soup|with bread|€ 6', '*Mushroom pie|with salad|€ 11', 'Fish and chips|with peas|€ 13'],
    there: ['Pea soup|with bread|€ 6', 'Fish and chips|with salad|€ 13', '*Mushroom pie|with rice|€ 12'],
    gone: ['Tomato soup|with bread|€ 6', 'Onion tart|with salad|€ 11', 'Fish and chips|with peas|€ 13'],
  },
  'rules of a wall against strangers': {
    list: '<div role="grid">…</div>',
    row: '<div role="row"><div role="gridcell">$1</div><div role="gridcell">$2</div><div role="gridcell">$3</div><div role="gridcell"><a role="button" tabindex="0" $it>Edit</a></div></div>',
    before: ['10.0.0.1|80|Allow', '*10.0.0.2|80|Allow', '10.0.0.3|22|Deny'],
    there: ['10.0.0.3|22|Deny', '10.0.0.9|80|Allow', '*10.0.0.2|443|Allow', '10.0.0.1|80|Allow'],
    gone: ['10.0.0.1|80|Allow', '10.0.0.7|80|Allow', '10.0.0.3|22|Deny'],
  },
  'files that a button with their name opens': {
    list: '<div class="files">…</div>',
    row: `<div class="file"><button class="open">$1</button><span>$2</span><button $it aria-label="Share">${dots}</button></div>`,
    before: ['Agenda.docx|Ann Bell', '*Training plan.xlsx|Ann Bell', 'Budget.xlsx|Tom Reed'],
    there: [
      'Minutes.docx|Ann Bell',
      'Agenda.docx|Ann Bell',
      'Budget.xlsx|Tom Reed',
      '*Training plan.xlsx|Tom Reed',
    ],
    gone: ['Agenda.docx|Ann Bell', 'Room list.xlsx|Ann Bell', 'Budget.xlsx|Tom Reed'],
  },
  'parcels below the day they came on': {
    list: '<div class="parcels">…</div>',
    row: '<div class="parcel"><h4>$1</h4><p>$2</p><button $it>Buy again</button></div>',
    before: [
      'Delivered March 2|Desk lamp',
      '*Delivered February 27|Long cable',
      'Delivered January 9|Door mat',
    ],
    there: [
      'Delivered March 4|Oak shelf',
      '*Delivered February 27|Long cable',
      'Delivered March 2|Desk lamp',
    ],
    gone: [
      'Delivered March 2|Desk lamp',
      'Delivered February 27|Phone cover',
      'Delivered January 9|Door mat',
    ],
  },
  'what was done with a customer': {
    list: '<ul class="timeline">…</ul>',
    row: `<li><strong>$1</strong> <span>$2</span><p>$3</p><button $it aria-label="Pin">${dots}</button></li>`,
    before: [
      'Call|Eva Lorenz|Asked for an offer.',
      '*Note|Eva Lorenz|Prefers mail.',
      'Mail|Tom Reed|Thanks for your visit.',
    ],
    there: [
      'Note|Tom Reed|Is on holiday.',
      '*Note|Eva Lorenz|Prefers mail.',
      'Call|Eva Lorenz|Asked for an offer.',
    ],
    gone: [
      'Call|Eva Lorenz|Asked for an offer.',
      'Note|Eva Lorenz|Has moved.',
      'Mail|Tom Reed|Thanks for your visit.',
    ],
  },
  'people whose buttons a library has numbered': {
    list: '<ul class="people">…</ul>',
    row: '<li><span>$1</span> <span>$2</span> <button $it id="view$#7">Connect</button></li>',
    before: ['Ann Bell|Leeds', 'Tom Reed|York', '*Kay Garland|York', 'Mia Stone|Hull'],
    there: ['Hugo Weiss|York', 'Mia Stone|Hull', 'Tom Reed|York', '*Kay Garland|Leeds'],
    gone: ['Ann Bell|Leeds', 'Tom Reed|York', 'Hugo Weiss|York', 'Mia Stone|Hull'],
  },
};

/** What names a row stands in no row with its button, or is no text. */
export const looseLists: Record<string, ListKind> = {
  'settings below each other': {
    list: '<dl>…</dl>',
    row: '<dt>$1</dt><dd>$2 <a href="#" $it>Change</a></dd>',
    before: ['Language|English', '*Time zone|London', 'Currency|Pound'],
    there: ['Country|Kenya', 'Language|English', '*Time zone|Paris', 'Currency|Pound'],
    gone: ['Language|English', 'Region|London', 'Currency|Pound'],
  },
  'bills in a grid of boxes': {
    list: '<div style="display: grid; grid-template-columns: 1fr 1fr 1fr">…</div>',
    row: '<div>$1</div><div>$2</div><div><button $it>Pay</button></div>',
    before: ['Water|€ 20', '*Power|€ 45', 'Gas|€ 30'],
    there: ['Gas|€ 31', 'Water|€ 20', '*Power|€ 47'],
    gone: ['Water|€ 20', 'Heating|€ 45', 'Gas|€ 30'],
  },
  'lines of a form': {
    list: '<form>…</form>',
    row: '<div><input value="$1"> <input value="$2"> <button type="button" title="Remove" $it>×</button></div>',
    before: ['Bolts|4', '*Nuts|4', 'Screws|9'],
    there: ['Rope|1', 'Bolts|4', '*Nuts|5', 'Screws|9'],
    gone: ['Bolts|4', 'Nails|4', 'Screws|9'],
  },
  'faces to follow': {
    list: '<div>…</div>',
    row: '<div><img alt="$1" src="data:," width="30" height="30"><button $it>Follow</button></div>',
    before: ['Ann Bell', '*Kay Garland', 'Tom Reed'],
    there: ['Tom Reed', 'Ann Bell', '*Kay Garland'],
    gone: ['Ann Bell', 'Hugo Weiss', 'Tom Reed'],
  },
  'pictures, some of them with a badge': {
    list: '<div>…</div>',
    row: '<div><i class="badge">$2</i><img alt="$1" src="data:," width="30" height="30"><button $it>Buy</button></div>',
    before: ['Tea|new', '*Milk|sale', 'Rice|'],
    there: ['Rice|', 'Tea|sale', '*Milk|new'],
    gone: ['Tea|new', 'Oats|sale', 'Rice|'],
  },
  'drafts that only their codes tell': {
    list: '<ul>…</ul>',
    row: '<li data-id="$1">Draft <button $it>Open</button></li>',
    before: ['9017', '*9218', '9339'],
    there: ['9339', '9017', '*9218'],
    gone: ['9017', '9440', '9339'],
  },
  'orders of two rows': {
    list: '<table>…</table>',
    row: '<tr class="order"><td>$1</td></tr><tr class="more"><td>Sent by mail <button $it>Refund</button></td></tr>',
    before: ['Order 17', '*Order 18', 'Order 19'],
    there: ['Order 19', 'Order 17', '*Order 18'],
    gone: ['Order 17', 'Order 20', 'Order 19'],
  },
  'offices of each country': {
    list: '<ul>…</ul>',
    row: '<li><b>$1</b><ul><li>Office <button $it>Call</button></li><li>Store <button>Call</button></li></ul></li>',
    before: ['Italy', '*Japan', 'Kenya'],
    there: ['Chile', 'Kenya', '*Japan', 'Italy'],
    gone: ['Italy', 'Korea', 'Kenya'],
  },
  'ticks with their words behind them': {
    list: '<p>…</p>',
    row: '<input type="checkbox" $it> $1<br>',
    before: ['Milk', '*Bread', 'Eggs'],
    there: ['*Bread', 'Eggs'],
    gone: ['Milk', 'Butter', 'Eggs'],
  },
  'articles of two lines without a box around them': {
    list: '<div style="display: grid; grid-template-columns: 1fr 1fr">…</div>',
    row: '<img alt="" src="data:," width="30" height="30"><div>$1<br>€ $2</div><span>in stock</span><button $it>Add</button>',
    before: ['Red mug|8', '*Blue mug|8', 'Tea pot|25'],
    there: ['*Blue mug|9', 'Tea pot|25'],
    gone: ['Red mug|8', 'Green mug|8', 'Tea pot|25'],
  },
  'people in one line who get a mail': {
    list: '<p>To: …</p>',
    row: '<span>$1</span><button title="Remove" $it>×</button> ',
    before: ['Ann', '*Bob', 'Cleo'],
    there: ['Cleo', 'Ann', '*Bob'],
    gone: ['Ann', 'Dan', 'Cleo'],
  },
  'vans, each with a table of its own': {
    list: '<table>…</table>',
    row: '<tr><td>$1</td><td><table><tr><td>$2</td><td><button $it>Report</button></td></tr></table></td></tr>',
    before: ['Van 1|Lamps', '*Van 2|Chairs', 'Van 3|Lamps'],
    there: ['Van 3|Lamps', '*Van 2|Desks'],
    gone: ['Van 1|Lamps', 'Van 5|Chairs', 'Van 3|Lamps'],
  },
  'fields in a grid, each with something written in it': {
    list: '<div style="display: grid; grid-template-columns: 1fr 1fr 1fr">…</div>',
    row: '<div class="cell">$1</div><div class="cell">$2</div><div class="cell"><input value="$3" $it></div>',
    before: ['Bolts|A1|40', '*Nuts|A2|25', 'Screws|B1|60'],
    there: ['Rope|C1|5', 'Bolts|A1|40', '*Nuts|A3|11', 'Screws|B1|60'],
    gone: ['Bolts|A1|40', 'Nails|A2|25', 'Screws|B1|60'],
  },
  'rooms with two prices': {
    list: table('Room', 'Room only', 'With breakfast'),
    row: '<tr><th>$1</th><td>€ $2 <button>Book</button></td><td>€ $3 <button $it>Book</button></td></tr>',
    before: ['Garden|90|104', '*Sea view|120|134', 'Attic|60|74'],
    there: ['Attic|66|80', '*Sea view|130|144', 'Garden|90|104'],
    gone: ['Garden|90|104', 'Park view|120|134', 'Attic|60|74'],
  },
  'fields that are sent as a list': {
    list: table('Bread', 'Pieces'),
    row: '<tr><td>$1</td><td><input type="number" name="items[$#][count]" $it></td></tr>',
    before: ['Rye', '*Spelt', 'White'],
    there: ['White', 'Corn', '*Spelt'],
    gone: ['Rye', 'Oat', 'White'],
  },
  'the only list, with its bin beside its title': {
    list: '<div>…</div>',
    row: '<section><div><h3>$1</h3><button aria-label="Delete" $it></button></div><ul><li>$2</li><li>Tea</li></ul></section>',
    before: ['*Groceries|Milk'],
    there: ['*Groceries|Bread'],
    gone: ['Holiday|Tent'],
  },
  'the only card': {
    list: '<div>…</div>',
    row: '<div class="card"><div><h5>$1</h5><p>$2 members</p><button $it>Leave</button></div></div>',
    before: ['*Hiking club|12'],
    there: ['Book circle|7', '*Hiking club|14'],
    gone: ['Chess club|12'],
  },
  'cards of a board, one of them alone in its column': {
    list: '<div><div class="column"><h3>Todo</h3>…</div></div>',
    row: '<div class="card"><p>$1</p><button $it>Delete</button></div>$2',
    before: ['Fix the log-in', `New logo|${nextColumn}`, `*Write the guide|${nextColumn}`, 'Open the shop'],
    there: ['Fix the log-in', `New logo|${nextColumn}`, `Call Tom|${nextColumn}`, '*Write the guide'],
    gone: ['Fix the log-in', `New logo|${nextColumn}`, `Call Tom|${nextColumn}`, 'Open the shop'],
  },
  'cards of a board, one in each column': {
    list: '<div><div class="column"><h2>Todo</h2>…</div></div>',
    row: '<div class="card"><h3>$1</h3><button $it>Delete</button></div>$2',
    before: [`*New logo|${nextColumn}`, 'Open the shop|'],
    there: [`Call Tom|${nextColumn}`, '*New logo|'],
    gone: [`Call Tom|${nextColumn}`, 'Open the shop|'],
  },
  'departures, each on a platform': {
    list: '<ul>…</ul>',
    row: '<li><time>$1</time> <span>Leeds</span> <span>Platform $2</span> <a href="#" $it>Select</a></li>',
    before: ['08:05|3', '08:35|3', '*09:05|4', '09:35|3', '10:05|3'],
    there: ['08:35|2', '*09:05|3', '09:35|4', '10:05|3', '10:35|3'],
    gone: ['08:35|3', '09:35|4', '10:05|3', '10:35|3'],
  },
  'courses of a week': {
    list: '<ul>…</ul>',
    row: '<li><span>$1</span> <span>$2</span> <span>with $3</span> <button $it>Book</button></li>',
    before: [
      'Mon 18:00|Yoga|Ann',
      '*Tue 19:00|Back fitness|Tom',
      'Wed 18:00|Pilates|Ann',
      'Thu 20:00|Zumba|Kay',
    ],
    there: [
      'Mon 18:00|Yoga|Tom',
      'Tue 18:00|Boxing|Tom',
      '*Tue 19:00|Back fitness|Ann',
      'Thu 20:00|Zumba|Kay',
    ],
    gone: ['Mon 18:00|Yoga|Ann', 'Tue 19:00|Boxing|Tom', 'Wed 18:00|Pilates|Tom', 'Thu 20:00|Zumba|Kay'],
  },
  'lines of a cart whose links count them': {
    list: '<div>…</div>',
    row: '<div><b>$1</b><span>$2</span><a href="/cart/remove/$#" $it>Remove</a></div>',
    before: ['T-shirt|Blue, M', '*Hoodie|Grey, L', 'Socks|Black', 'Cap|Red'],
    there: ['Jacket|Grey, L', 'T-shirt|Blue, M', '*Hoodie|Grey, M', 'Cap|Red'],
    gone: ['T-shirt|Blue, M', 'Jacket|Grey, L', 'Socks|Black', 'Cap|Red'],
  },
  'rights whose fields count them': {
    list: table('', 'Read', 'Write'),
    row: '<tr><td>$1</td><td><input type="checkbox" name="r$#"></td><td><input type="checkbox" name="w$#" $it></td></tr>',
    before: ['Articles', 'Pictures', '*Comments', 'Users', 'Logs'],
    there: ['Articles', 'Files', 'Pictures', '*Comments', 'Users', 'Logs'],
    gone: ['Articles', 'Pictures', 'Users', 'Logs', 'Backups'],
  },
  'ideas whose buttons say only how many want them': {
    list: '<div>…</div>',
    row: '<div><button $it><i></i>▲ <span>$1</span></button><div><a href="/ideas/$2">$2</a><span>$3</span></div></div>',
    before: ['88|Export|Open', '*61|Shortcuts|Open', '40|Calendar|Open'],
    there: ['*97|Shortcuts|Planned', '90|Export|Open', '61|Calendar|Open', '3|Fonts|Open'],
    gone: ['90|Export|Open', '61|Calendar|Open', '3|Fonts|Open'],
  },
  'matches with three odds each': {
    list: '<div>…</div>',
    row: '<div><b>$1</b><button>$2</button><button $it>$3</button><button>$4</button></div>',
    before: ['York : Leeds|1.8|3.4|4.1', '*Hull : Bath|1.9|3.6|3.8', 'Deal : Rye|2.6|3.1|2.7'],
    there: ['Deal : Rye|2.5|3.1|2.7', '*Hull : Bath|1.9|3.5|4', 'York : Leeds|1.7|3.5|4.2'],
    gone: ['York : Leeds|1.8|3.4|4.1', 'Ely : Ware|1.9|3.6|3.8', 'Deal : Rye|2.6|3.1|2.7'],
  },
  'alerts of one kind': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <span>$3 min</span> <button $it>Hide</button></div>',
    before: ['Disk full|alpha-3|12', 'High load|beta-1|14', '*Disk full|delta-7|20', 'Clock|beta-1|60'],
    there: ['Disk full|alpha-3|42', '*Disk full|delta-7|50', 'Clock|beta-1|90'],
    gone: ['Disk full|alpha-3|12', 'High load|beta-1|14', 'Disk full|gamma-2|20', 'Clock|beta-1|60'],
  },
  'matches of teams that play more than once': {
    list: '<div>…</div>',
    row: '<div><b>$1</b> <span>$3</span> <b>$2</b> <button $it>Remind me</button></div>',
    before: ['Rovers|United|Sat 15:00', '*Rovers|Albion|Sat 18:00', 'City|Albion|Sun 15:00'],
    there: ['City|Albion|Sun 17:00', 'Rovers|Athletic|Sat 18:00', '*Rovers|Albion|Mon 20:00'],
    gone: ['Rovers|United|Sat 15:00', 'Rovers|Athletic|Sat 18:00', 'City|Albion|Sun 15:00'],
  },
  'orders that only have a number': {
    list: '<div>…</div>',
    row: '<div><span>#$1</span> <span>$2</span> <button $it>Pack</button></div>',
    before: ['10481|paid', '*10482|paid', '10483|open'],
    there: ['10488|paid', '10483|paid', '*10482|on hold'],
    gone: ['10481|paid', '10483|open', '10492|paid'],
  },
  'trains with a number, which may be late': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <span>$3</span> <button $it>Follow</button></div>',
    before: ['10:05|IC 381|York', '*10:20|TLK 530|Hull', '10:20|R 701|Ely'],
    there: ['10:20|R 701|Ely', '10:25|IC 152|Hull', '*10:35|TLK 530|Hull'],
    gone: ['10:05|IC 381|York', '10:20|R 701|Ely', '10:25|IC 152|Hull'],
  },
  'people who come at another time': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <button $it>Move</button></div>',
    before: ['09:00|Mrs Bell', '*09:45|Mr Garland', '10:30|Dr Reed'],
    there: ['09:00|Dr Reed', '09:45|Mrs Bell', '*14:30|Mr Garland'],
    gone: ['09:00|Mrs Bell', '09:45|Mr Weiss', '10:30|Dr Reed'],
  },
  'trains to one town each, an hour later': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <button $it>Select</button></div>',
    before: ['08:10|Leeds', '*08:40|Bristol', '09:05|York'],
    there: ['*08:40|Bristol', '09:05|York', '09:10|Leeds'],
    gone: ['09:05|York', '09:10|Leeds', '09:40|Bristol'],
  },
  'questions that are all answered with yes or no': {
    list: '<form>…</form>',
    row: '<div><p>$1</p><label><input type="radio" name="p$#" value="yes" $it> For</label><label><input type="radio" name="p$#" value="no"> Against</label></div>',
    before: ['Raise the fee', '*Buy a bus', 'Move to Leeds'],
    there: ['Move to Leeds', 'Elect Tom', '*Buy a bus'],
    gone: ['Raise the fee', 'Elect Tom', 'Move to Leeds'],
  },
  'addresses that are written under their names': {
    list: '<form>…</form>',
    row: '<fieldset><legend>$1</legend><label>Street <input name="s$#"></label><label>Town <input name="t$#" $it></label></fieldset>',
    before: ['Bills', '*Parcels', 'Holidays'],
    there: ['Holidays', 'Bills', '*Parcels'],
    gone: ['Bills', 'Office', 'Holidays'],
  },
  'recordings that only their addresses tell': {
    list: '<div>…</div>',
    row: '<div><a href="/audio/$1.mp3" $it>Listen</a></div>',
    before: ['vermeer', '*rembrandt', 'hals'],
    there: ['steen', 'hals', '*rembrandt'],
    gone: ['vermeer', 'steen', 'hals'],
  },
  'phones that are compared, each in a column': {
    list: '<table>…</table>',
    row: '<tr><th>$1</th><td>$2</td><td>$3</td><td>$4</td></tr>',
    before: [
      'Model|Pixa 3|Nova 5|Orbit X',
      'Screen|6.1"|6.4"|6.7"',
      'Order|<button>Buy</button>|<button it>Buy</button>|<button>Buy</button>',
    ],
    there: [
      'Model|Nova 5|Orbit X|Pixa 3',
      'Screen|6.4"|6.7"|6.1"',
      'Order|<button it>Buy</button>|<button>Buy</button>|<button>Buy</button>',
    ],
    gone: [
      'Model|Pixa 3|Zeta 2|Orbit X',
      'Screen|6.1"|6.5"|6.7"',
      'Order|<button>Buy</button>|<button>Buy</button>|<button>Buy</button>',
    ],
  },
  'chats that are pressed as a whole': {
    list: '<div>…</div>',
    row: '<a href="#" class="chat" $it><i>$1</i> <b>$2</b> <span>$3</span> <small>$4</small></a>',
    before: [
      'AB|Ann Bell|Where are you?|09:40',
      '*KG|Kay Garland|See you at seven|09:12',
      'F|Family|Mum: Hello|Monday',
    ],
    there: [
      '*KG|Kay Garland|I took the bus|10:15',
      'AB|Ann Bell|Where are you?|09:40',
      'F|Family|Mum: Hello|Monday',
    ],
    gone: [
      'AB|Ann Bell|Where are you?|09:40',
      'KG|Karl Gross|See you at seven|09:12',
      'F|Family|Mum: Kay Garland|Monday',
    ],
  },
  'orders that open, and say how they are': {
    list: '<div>…</div>',
    row: '<div class="item"><div role="button" tabindex="0" $it><span>Order $1</span> <span>$2</span></div></div>',
    before: ['A-77|New', '*A-78|New', 'A-79|Sent'],
    there: ['A-80|New', 'A-77|Sent', '*A-78|Waiting', 'A-79|Sent'],
    gone: ['A-77|New', 'A-81|New', 'A-79|Sent'],
  },
  'parts of a form that open, and say in one text how they are': {
    list: '<div>…</div>',
    row: '<details><summary $it>$1 ($2)</summary></details>',
    before: ['Address|complete', '*Payment|missing', 'Delivery|missing'],
    there: ['Address|complete', '*Payment|complete', 'Delivery|missing'],
    gone: ['Address|complete', 'Voucher|missing', 'Delivery|missing'],
  },
  'films in links that count them': {
    list: '<div>…</div>',
    row: '<a href="/watch/$#" $it><span>$2</span> <span>$1</span></a>',
    before: ['Roses|8:12', '*Bulbs|8:12', 'Ponds|14:40'],
    there: ['Herbs|8:12', 'Ponds|14:40', '*Bulbs|8:12', 'Roses|8:12'],
    gone: ['Roses|8:12', 'Grass|8:12', 'Ponds|14:40'],
  },
  'notes about what has happened': {
    list: '<div>…</div>',
    row: '<a href="/n/$1" $it>$2</a>',
    before: ['901|Ann likes it', '*902|Kay invited you', '903|Tom likes it'],
    there: ['902|Lee wrote', '901|Ann likes it', '*902|Kay invited you'],
    gone: ['901|Ann likes it', '902|Lee wrote', '903|Tom likes it'],
  },
  'icons that only their drawings tell': {
    list: '<ul>…</ul>',
    row: '<li>$1 <button class="icon"><span class="pi-pencil"></span></button>$2</li>',
    before: [
      'Milk|<button class="icon"><span class="pi-trash"></span></button>',
      'Bread|<button class="icon" it><span class="pi-trash"></span></button>',
      'Eggs|<button class="icon"><span class="pi-trash"></span></button>',
    ],
    there: [
      'Eggs|<button class="icon"><span class="pi-trash"></span></button>',
      'Bread|<button class="icon" it><span class="pi-trash"></span></button>',
    ],
    gone: ['Milk|<button class="icon"><span class="pi-trash"></span></button>', 'Bread|', 'Eggs|'],
  },
  'who reads on which Sunday': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <span>$3</span> <a href="#" $it>Swap</a></div>',
    before: ['7 June|Edith|Psalm 23', '*14 June|Paul|Romans 8', '21 June|Edith|Luke 15'],
    there: ['*14 June|Paul|Acts 2', '21 June|Ruth|Luke 15', '28 June|Edith|Romans 8'],
    gone: ['21 June|Edith|Luke 15', '28 June|Ruth|Romans 8', '5 July|Paul|Psalm 23'],
  },
  'people, one of them with two flats': {
    list: '<div>…</div>',
    row: '<div><span>$1</span> <span>$2</span> <button $it>Write</button></div>',
    before: ['Ann|Lime Road', '*Kay|Wall Street', 'Ann|Harbour Way'],
    there: ['Tom|Lime Road', '*Kay|Wall Street'],
    gone: ['Ann|Lime Road', 'Tom|Wall Street', 'Ann|Harbour Way'],
  },
  'lessons under headings that open them': {
    list: '<div>…</div>',
    row: '<section><h3><button>$1</button></h3><div><p>$2 lessons</p><a href="#" $it>Start</a></div></section>',
    before: ['Fractions|6', '*Percentages|6', 'Geometry|9'],
    there: ['Revision|6', 'Fractions|6', 'Geometry|9', '*Percentages|7'],
    gone: ['Fractions|6', 'Decimals|6', 'Geometry|9'],
  },
  'claims whose ids count the rows': {
    list: '<table>…</table>',
    row: '<tr><td>$1</td><td>$2</td><td><input type="submit" id="grid_0$#_settle" value="Settle" $it></td></tr>',
    before: ['SC-7701|Water', '*SC-7702|Window', 'SC-7709|Bicycle'],
    there: ['SC-7690|Window', 'SC-7701|Water', '*SC-7702|Window'],
    gone: ['SC-7701|Water', 'SC-7711|Window', 'SC-7709|Bicycle'],
  },
  'flats of so many rooms': {
    list: '<div>…</div>',
    row: '<div><button $it>Save</button><p>$1 rooms · $2 m²</p><p>$3</p></div>',
    before: ['3|72|Lime Road', '*3|74|Wall Street', '4|95|Harbour Way'],
    there: ['3|74|Park Lane', '4|95|Harbour Way', '*3|75|Wall Street'],
    gone: ['3|72|Lime Road', '3|74|Rose Lane', '4|95|Harbour Way'],
  },
  'lines of a cart, each with how many in a part of its own': {
    list: '<ul>…</ul>',
    row: '<li class="line"><div class="text"><div><div class="head"><h3><a href="/$1">$1</a></h3><p>$4</p></div><p>$2</p></div><div class="foot"><p>Qty $3</p><div class="actions"><button $it>Remove</button></div></div></div></li>',
    before: ['Mug|Blue|1|€ 9', '*Plate|White|4|€ 32', 'Bowl|Blue|2|€ 18'],
    there: ['Jug|White|4|€ 32', 'Mug|Blue|1|€ 9', '*Plate|White|2|€ 16', 'Bowl|Blue|2|€ 18'],
    gone: ['Jug|White|4|€ 32', 'Mug|Blue|1|€ 9', 'Bowl|Blue|2|€ 18'],
  },
  'mails that are read out as a whole': {
    list: '<div role="listbox">…</div>',
    row: '<div role="option" aria-label="Unread $1 $2 $4 $3"><div><span>$1</span><p>$2</p><time>$4</time><p>$3</p><button aria-label="Flag" $it></button></div></div>',
    before: [
      'Ann Bell|Offer for the roof|As we said|10:44',
      '*Garden News|Time for tomatoes|Sow them in pots|07:00',
      'Tom Reed|Visit on Thursday|At nine|06:10',
    ],
    there: [
      'Canteen|Menu of the week|Lentils|07:00',
      'Ann Bell|Offer for the roof|As we said|Wed 15/04',
      '*Garden News|Time for tomatoes|Sow them in pots|Wed 15/04',
      'Tom Reed|Visit on Thursday|At nine|Wed 15/04',
    ],
    gone: [
      'Garden News|How to cut roses|With a film|07:00',
      'Ann Bell|Offer for the roof|As we said|Wed 15/04',
      'Tom Reed|Visit on Thursday|At nine|Wed 15/04',
    ],
  },
  'ticks whose names and codes count them': {
    list: table('', 'Case', 'Subject', 'State'),
    row: '<tr><td><input type="checkbox" name="options-$#" id="tick-$#" aria-label="Select item $#" $it></td><td>$1</td><td>$2</td><td>$3</td></tr>',
    before: [
      '00001026|Generator stands still|New',
      '00001025|Seal is broken|Working',
      '*00001023|Manual missing|New',
    ],
    there: [
      '00001031|Wrong plug|New',
      '00001026|Generator stands still|New',
      '*00001023|Manual missing|Closed',
    ],
    gone: ['00001031|Wrong plug|New', '00001026|Generator stands still|New', '00001025|Seal is broken|New'],
  },
  'things whose sort stands before their name, another in each row': {
    list: '<div>…</div>',
    row: `<div class="line"><span class="text-muted">$1</span><div class="line__title">$2</div><span>$3</span><button aria-label="Menu" $it>${dots}</button></div>`,
    before: [
      'Home|Pack the kitchen|20 Apr',
      '*Papers|Cancel the electricity|20 Apr',
      'Kids|Find a school|4 May',
    ],
    there: [
      'Kids|Find a school|4 May',
      'Home|Pack the kitchen|20 Apr',
      '*Papers|Cancel the electricity|24 Apr',
    ],
    gone: ['Kids|Find a school|4 May', 'Papers|Change the address|20 Apr', 'Home|Pack the kitchen|20 Apr'],
  },
  'tasks in buttons, with a button beside each': {
    list: '<ul>…</ul>',
    row: `<li><div role="button" tabindex="0"><b>$1</b><p>$2</p></div><button aria-label="Comments" $it>${dots}</button></li>`,
    before: ['Check the alarm|Building B', '*Replace the filter|Building B', 'Test the light|Building A'],
    there: ['Clean the gutters|Building B', 'Test the light|Building A', '*Replace the filter|Building B'],
    gone: ['Clean the gutters|Building B', 'Test the light|Building A', 'Check the alarm|Building B'],
  },
  'rows that are components': {
    list: '<div>…</div>',
    row: '<list-row><template shadowrootmode="open"><slot></slot><button $it>Delete</button></template>$1</list-row>',
    before: ['Ann Bell', '*Kay Garland', 'Tom Reed'],
    there: ['Tom Reed', 'Ann Bell', '*Kay Garland'],
    gone: ['Ann Bell', 'Hugo Weiss', 'Tom Reed'],
  },
};

/** The page with its list; `it` is the element that is meant, if it is there. */
export function showList({ list, row }: ListKind, rows: readonly string[]): Element | undefined {
  // Fills the row template for one entry. Here `at` is the index from map, beginning at 0. An
  // entry is not always one element: for the orders of two rows it becomes two table rows, and for
  // the articles without a box around them it becomes four siblings with nothing that holds them
  // together. Places are counted by entry, whatever the entry turns into.
  const toRow = (data: string, at: number) => {
    // The star has to go before the split, or it would become part of the first cell: "*Kay
    // Garland|Administrator|York" gives "Kay Garland", "Administrator" and "York". Only the first
    // star is removed, wherever it stands, while the mark itself depends on the start of the
    // entry. A star inside a cell would therefore disappear without marking anything, so cells
    // should not contain one. A bar at the end leaves an empty string as the last cell.
    const cells = data.replace('*', '').split('|');
    // The number is that of the place and not of the entry, so it moves when the list does. The
    // recorded shop server is second and its button has the id restart-2; in `there` it is first
    // and has restart-1, while restart-2 now belongs to the wiki. The star only picks the row;
    // where `$it` stands in the template picks the element in it. Of the two Call buttons of
    // Japan, only the one of the office is marked. In other rows the mark becomes an empty string,
    // which leaves just a space in the tag.
    const values: Record<string, string> = { '#': String(at + 1), it: data.startsWith('*') ? 'it' : '' };
    // A single digit is read, so `$1` to `$9` work and `$10` would be cell 1 followed by a 0. That
    // is why "view$#7" gives view37 in the third row. Digits are no keys of `values` and fall
    // through to the cells, one lower, since those count from 0. The operator must be `??`: with
    // `||` the empty mark of an ordinary row would fall through as well, find no cell and put the
    // word undefined into the tag. Cells are inserted as markup, in one pass, so a `$2` inside a
    // cell stays as it is.
    return row.replace(/\$(\d|#|it)/g, (_, key) => values[key] ?? cells[key - 1]!);
  };
  // Replaces the whole body, so elements from an earlier call are no longer in the page. Unlike
  // innerHTML, setHTMLUnsafe also turns a template with shadowrootmode into a shadow root, which
  // the rows that are components need. Only the first "…" of the list is replaced, so the one in
  // the keys for programs stays as text. The joined rows are a replacement string here, in which
  // `$$` and `$&` have a meaning of their own, so cells must not contain these. Rows are joined
  // without a space; a template that needs one between rows ends with it.
  document.body.setHTMLUnsafe(
    `<nav><a href="/home">Home</a> <a href="/help">Help</a></nav><main><h1>Overview</h1>${list.replace('…', rows.map(toRow).join(''))}<button>New</button></main><footer>All rights reserved</footer>`,
  );
  // A selector does not reach into shadow roots, so those of the component rows are collected to
  // be searched one by one. In other lists there is no such element and the array is empty. The
  // roots are there at once because the parser attached them, without any component being defined.
  // They must be open, as shadowRoot is null for a closed one, and a kind with another component
  // tag would have to be added to this query.
  const hosts = Array.from(document.querySelectorAll('list-row'), host => host.shadowRoot!);
  // The document is asked first, then each shadow root in the order of the rows. For the
  // components before the change, the document gives null, as do the first and third root, and the
  // second gives the button of Kay Garland. The selector asks only whether the attribute exists,
  // so it finds marks written by `$it` and those written straight into a cell. Were two elements
  // in the document marked, the first would win. Without any mark, as in the rows of `gone`, find
  // returns undefined.
  const it = [document, ...hosts].map(root => root.querySelector('[it]')).find(Boolean) ?? undefined;
  // The mark must be gone before the caller sees the element. Left in place, it would be an
  // attribute that no other element has, and the element could be recorded and found again by it
  // alone. It can be removed only after the search above, which depends on it. Just the element
  // found is cleaned, one more reason to mark no second one.
  it?.removeAttribute('it');
  // The element is a live one and belongs to the page only until the next call replaces the body.
  // What is to be recorded from the earlier rows has to be taken before the later rows are shown.
  // An undefined result is the expected answer for `gone`, but a forgotten star in `before` or
  // `there` looks just the same.
  return it;
}
