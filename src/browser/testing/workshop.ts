import type { Page } from '../../execution/testing/stage.ts';

const strict = "default-src 'none'; script-src 'self'; style-src 'self'; frame-src *; form-action 'self'";

const html =
  (title: string, body: string, headers: Record<string, string> = {}): Page =>
  (request, response) => {
    const { port } = new URL(`http://${request.headers.host}`);
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', ...headers });
    response.end(
      `<!doctype html><title>${title}</title>${body}`.replaceAll(/\bhttp:\/\/(\w+)\//g, `http://$1:${port}/`),
    );
  };

const redirect =
  (to: string, headers: Record<string, string> = {}): Page =>
  (request, response) => {
    request.resume().on('end', () => response.writeHead(303, { location: to, ...headers }).end());
  };

const controls = `
<style>
  body { font: 14px sans-serif; margin: 12px; }
  .row { margin: 10px 0; }
  li, .tile { width: 160px; padding: 6px; background: #cde; margin: 4px 0; list-style: none; }
  .menu { position: relative; } .menu > div { display: none; position: absolute; top: 16px; left: 0; }
  .menu:hover > div { display: block; }
  #editor { border: 1px solid; min-height: 40px; width: 300px; }
</style>
<div class="row">
  <button aria-label="Cart" id="cart"><svg width="24" height="24"><path d="M2 2h20v20H2z"/></svg></button>
  <a href="#details" id="details"><span><b>Details</b></span></a>
  <button id="twice">Open twice</button> <button id="context">Context</button>
  <span class="menu">Products<div><button id="chairs">Chairs</button></div></span>
</div>
<form class="row" action="/found">
  <label>Search <input name="q" id="q"></label>
  <label>Secret <input type="password" id="secret"></label>
  <label>Day <input type="date" id="day"></label>
  <label><input type="checkbox" id="news"> Newsletter</label> <button>Find</button>
</form>
<div class="row">
  <label>Tags <input id="tags"></label> <span id="chips"></span>
  <label>Note <textarea id="note"></textarea></label>
  <select id="size" aria-label="Size"><option value="s">Small</option><option value="l">Large</option></select>
  <select id="colors" aria-label="Colors" multiple size="2"><option>Red</option><option>Blue</option></select>
  <label id="attach">Attach <input type="file" id="file" hidden></label>
  <button id="picture">Choose picture</button>
  <button id="notes">Open notes</button>
</div>
<div id="editor" contenteditable="true" role="textbox" aria-label="Story"><p><br></p></div>
<ul id="list">
  <li draggable="true" id="one">First task</li><li draggable="true" id="two">Second task</li>
  <li draggable="true" id="three">Third task</li>
</ul>
<div id="terms" style="width: 200px; height: 100px; overflow: auto">${'<p>We send it back.'.repeat(9)}</div>
<shop-card></shop-card>
<button id="tip" style="position: fixed; right: 0; bottom: 0" onmousedown="this.hidden = true">Got it</button>
<script>
  tags.onkeydown = event => {
    if (event.key !== ',') return;
    event.preventDefault();
    chips.append(tags.value + ' ');
    tags.value = '';
  };
  notes.onclick = async () => {
    const [handle] = await showOpenFilePicker();
    notes.title = await (await handle.getFile()).text();
  };
  picture.onclick = () => Object.assign(document.createElement('input'), { type: 'file' }).click();
  let dragged;
  for (const item of document.querySelectorAll('li')) {
    item.ondragstart = event => { dragged = item; event.dataTransfer.setData('text/plain', item.id); };
    item.ondragover = event => event.preventDefault();
    item.ondrop = event => { event.preventDefault(); item.after(dragged); };
  }
  customElements.define('shop-price', class extends HTMLElement {
    constructor() {
      super();
      this.attachShadow({ mode: 'open' }).innerHTML = '<button id="buy">Buy now</button>';
    }
  });
  customElements.define('shop-card', class extends HTMLElement {
    constructor() {
      super();
      this.attachShadow({ mode: 'open' }).innerHTML = '<section><shop-price></shop-price></section>';
    }
  });
</script>`;

/** A server that does not answer at first. */
export const late = { isThere: false };

/** A small site with what people meet in web applications; it answers under every name of this machine. */
export const workshop: Record<string, Page> = {
  '/': html('Workshop', controls),
  '/found': html('Found', '<h1>Nothing found</h1><a href="/">Back to the workshop</a>'),
  '/frames': html(
    'Frames',
    '<h1>Frames</h1><iframe id="near" src="/near" width="700" height="400"></iframe>',
  ),
  '/near': html(
    'Near',
    `<button id="here">Near button</button>
     <iframe id="far" src="http://localhost/far" width="600" height="250"></iframe>
     <script>
       const frame = Object.assign(document.createElement('iframe'), { id: 'words', width: 300, height: 60 });
       frame.onload = () => {
         frame.onload = null;
         const words = frame.contentDocument;
         words.open(); words.write('<body><p>&nbsp;</p>'); words.close(); words.designMode = 'on';
       };
       document.body.append(frame);
     </script>`,
  ),
  '/far': html(
    'Far',
    '<label>City <input id="city"></label><button id="there">Far button</button> <button id="done" onclick="window.close()">Done</button>',
  ),
  '/late': (request, response) => {
    if (late.isThere) response.end('<button id="there">Here at last</button>');
    else request.socket.destroy();
  },
  '/tabs': html(
    'Tabs',
    `<h1>Tabs</h1><a id="link" href="/found" target="_blank">Open in a tab</a>
     <button id="popup" onclick="open('http://localhost/far', '', 'width=500,height=300')">Open a window</button>`,
  ),
  '/login': html(
    'Log in',
    `<form method="post" action="/session"><label>User <input name="user" id="user"></label>
     <label>Password <input type="password" name="password" id="password"></label><button>Log in</button></form>`,
    { 'content-security-policy': strict },
  ),
  '/session': redirect('/welcome'),
  '/welcome': redirect('/home'),
  '/home': html('Home', '<h1>Welcome</h1><button id="out">Log out</button>', {
    'content-security-policy': strict,
  }),
};
