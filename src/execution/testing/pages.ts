import type { Page } from './stage.ts';

/** A page with one thing of each kind that steps act on. `log` keeps what the page felt. */
const workbench = `<!doctype html><title>Workbench</title>
<style>
  body { margin: 8px; font: 14px sans-serif; }
  section { margin: 8px 0; }
  .box { display: inline-block; width: 80px; height: 40px; background: #cde; }
  #far { margin-top: 1600px; }
  #bar { position: fixed; inset: auto 0 0 0; height: 60px; background: #eee; }
  @keyframes slide { from { transform: translateX(300px); } }
  #moving { animation: slide 400ms linear; }
  @keyframes pulse { 50% { transform: scale(1.2); } }
  #restless { animation: pulse 1s infinite; }
  .row:not(:hover) button { display: none; }
</style>
<script>
  const log = [];
  const say = text => log.push(text);
</script>
<h1 id="heading" data-kind="title" style="color: rgb(1, 2, 3)">Order  <b>12</b></h1>
<section>
  <button id="save" onclick="say('saved')">Save</button>
  <button id="twice" ondblclick="say('twice')">Twice</button>
  <button id="menu" oncontextmenu="say('menu'); return false">Menu</button>
 <span id="chip" role="tab" style="display: inline-grid; grid-template-columns: 40px 80px"
    ><b onclick="say('chosen')">Chip</b><i onclick="say('closed')">×</i></span>
  <span id="over" onmouseenter="say('over')">Over</span>
  <button id="bold" style="padding: 0" onclick="say('bold')"
    ><svg width="12" height="12" style="display: block"><rect width="12" height="12"/></svg><i hidden>Bold</i></button>
  <button id="cross" style="width: 12px; padding: 0; margin-right: 50px" onclick="say('closed')"
    ><b>×</b><i style="position: absolute; width: 1px; height: 1px; overflow: hidden">Close</i></button>
  <button id="moving" onclick="say('caught')">Moving</button>
  <button id="restless" onclick="say('pressed')">Restless</button>
  <button id="asleep" disabled onclick="say('awake')">Asleep</button>
  <svg id="icon" width="20" height="20" onclick="say('icon')"><circle cx="10" cy="10" r="9"/></svg>
</section>
<section>
  <span class="box" id="handle">Handle</span> <span class="box" id="place">Place</span>
  <span class="box" id="card" draggable="true">Card</span> <span class="box" id="bin">Bin</span>
  <span class="box" id="track" onclick="say('track ' + event.offsetX)"
    oncontextmenu="setTimeout(() => say(event.defaultPrevented))">Track</span>
  <span class="box" id="palette" style="position: relative" onclick="say('colour ' + event.offsetX)">Palette</span>
  <i style="position: absolute; width: 30px; height: 30px; margin-left: -100px" onmousemove="this.remove()">Tip</i>
</section>
<section>
  <label>Name <input id="name" value="old" onkeydown="say('key ' + event.key)" onchange="say('changed')"></label>
  <textarea id="story" aria-label="Story">old</textarea>
  <div id="editor" contenteditable="true" aria-label="Editor"><p>old</p></div>
 <label>Digits <input id="digits" onkeypress="return /[0-9]/.test(event.key)"></label>
  <label>Town <input id="town" oninput="fetch('/slow-upload').then(() => { dataset.found = 'Ulm'; })"
    onkeydown="event.key === 'Enter' && say(dataset.found)"></label>
  <label>Late <input id="late" oninput="if (value.length === 2) setTimeout(() => digits.focus())"></label>
  <label>Day <input id="day" type="date" oninput="say('day')"></label>
  <label>Disk <input id="disk" type="range" style="height: 0; appearance: none" oninput="say('disk')"></label>
  <label>Secret <input id="secret" type="password"></label>
  <select id="color" aria-label="Color" onchange="say('color ' + value)">
    <option value="r">Red</option><option value="b">Blue</option><option value="g" disabled>Green</option>
  </select>
  <label id="attach">Attach<input id="files" type="file" multiple hidden onchange="say([...files].map(f => f.name))"></label>
</section>
<section>
  <button id="alert" onclick="alert('Careful'); say('after alert')">Alert</button>
  <button id="ask" onclick="say(confirm('Sure?'))">Ask</button>
  <a id="next" href="/next">Next page</a>
  <a id="tab" href="/next?tab" target="_blank">New tab</a>
  <a id="csv" href="/orders.csv">Orders</a>
  <a id="pdf" href="/invoice.pdf">Invoice</a>
</section>
<ul><li>one</li><li>two</li><li>three</li></ul>
<img usemap="#rooms" width="80" height="40" alt="Rooms" src="data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA=">
<map name="rooms"><area id="hall" shape="circle" coords="60,20,15" onclick="say('hall')" href="#hall" alt="Hall"></map>
<div id="rows" style="height: 60px; overflow: auto"><div style="height: 4000px; position: relative"></div></div>
<div class="row" id="milk">Milk <button onclick="say('milk')">Delete</button></div>
<div class="row" id="eggs">Eggs <button onclick="say('eggs')">Delete</button></div>
<iframe id="inner" src="/frame" width="320" height="120"></iframe>
<iframe id="foreign" src="OTHER_SITE/frame?foreign" width="320" height="120"></iframe>
<shop-card></shop-card>
<label style="position: relative" onchange="say('night')"><i id="dot">o</i><input type="radio" style="position: absolute; inset: 0; opacity: 0">Night</label>
<a id="tile" href="#tile" style="display: contents" onclick="say('tile')"><div>Tile</div></a>
<div id="offer" style="width: 90px" onclick="say(event.target.id)"><a href="#x" style="display: block">Shoes</a
  ><i id="picture" style="display: block; height: 200px"></i></div>
<button id="far" onclick="say('far')">Far away</button>
<div style="height: 40px"></div>
<div id="bar">Bar</div>
<script>
  for (const box of document.querySelectorAll('#handle, #place')) {
    box.onmousedown = () => say('take ' + box.id);
    box.onmouseup = () => say('drop ' + box.id);
  }
  card.ondragstart = event => event.dataTransfer.setData('text/plain', 'the card');
  bin.ondragover = event => event.preventDefault();
  bin.ondrop = event => { event.preventDefault(); say('bin got ' + event.dataTransfer.getData('text/plain')); };
  // Of 200 rows only those are there that can be seen.
  rows.onscroll = () => {
    const first = Math.floor(rows.scrollTop / 20);
    rows.firstChild.innerHTML = [0, 1, 2, 3, 4, 5].map(at =>
      \`<p style="position: absolute; margin: 0; top: \${(first + at) * 20}px" onclick="say(innerText)">Row \${first + at}</p>\`
    ).join('');
  };
  rows.onscroll();
  customElements.define('shop-card', class extends HTMLElement {
    constructor() {
      super();
      this.attachShadow({ mode: 'open' }).innerHTML = '<button id="buy">Buy</button>';
      this.shadowRoot.querySelector('button').onclick = () => say('bought');
    }
  });
</script>`;

const frame = `<!doctype html><title>Frame</title><style>body { margin: 0; }</style>
<div style="height: 400px">Scroll down</div>
<button id="inside" onclick="this.textContent = 'Pressed'">Inside</button>`;

const next = `<!doctype html><title>Next</title><h1 id="heading">Next page</h1>
<button id="save" onclick="document.title = 'Saved on the next page'">Save</button>`;

/** The smallest document with a page and a text. */
function makePdf(text: string): Buffer {
  const content = `BT /F1 24 Tf 40 100 Td (${text}) Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 300 200]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ];
  let body = '%PDF-1.4\n';
  const offsets = objects.map((object, at) => {
    const offset = body.length;
    body += `${at + 1} 0 obj${object}endobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 6\n0000000000 65535 f \n${offsets.join('')}`;
  return Buffer.from(`${body}${table}trailer<</Size 6/Root 1 0 R>>\nstartxref\n${body.length}\n%%EOF`);
}

const sendFile =
  (type: string, body: string | Buffer, name?: string): Page =>
  (_request, response) => {
    const disposition = name ? { 'content-disposition': `attachment; filename="${name}"` } : {};
    response.writeHead(200, { 'content-type': type, ...disposition }).end(body);
  };

export const pages: Record<string, Page> = {
  '/': workbench,
  '/frame': frame,
  '/next': next,
  '/orders.csv': sendFile('text/csv', 'id,total\n1,20\n', 'orders.csv'),
  '/invoice.pdf': sendFile('application/pdf', makePdf('Total 20 EUR')),
  '/slow-upload': (request, response) => {
    request.resume().on('end', () => setTimeout(() => response.end('taken'), 700));
  },
  '/echo': (request, response) => {
    let body = '';
    request.on('data', data => {
      body += data;
    });
    request.on('end', () => {
      const answer = { method: request.method, body, login: request.headers.authorization };
      response.writeHead(201, { 'content-type': 'application/json', 'set-cookie': 'session=abc; Path=/' });
      response.end(JSON.stringify(answer));
    });
  },
};
