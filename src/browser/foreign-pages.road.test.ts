import { expect } from 'vitest';
import type { Visitor } from './testing/visitor.ts';
import { playVisits, type Visit } from './testing/visits.ts';

let page: Visitor['page'];
let point: Visitor['point'];
let click: Visitor['click'];

async function drag(from: string, to: string, down: number, heldMs = 400): Promise<void> {
  const end = await point(to, 0.3, down);
  await page.mouse.move(...(await point(from)));
  await page.mouse.down();
  await page.mouse.move(...end, { steps: 12 });
  await new Promise(resolve => setTimeout(resolve, heldMs));
  await page.mouse.up();
}

async function shortcut(letter: 'b' | 's'): Promise<void> {
  await page.keyboard.down('Control');
  await page.keyboard.press(letter);
  await page.keyboard.up('Control');
}

const entries = ['Alpha', 'Beta', 'Gamma', 'Delta'];
const list = `<style>li { width: 200px; padding: 8px; background: #cde; margin: 4px; list-style: none }</style>
  <ul id="list">${entries.map(name => `<li><i>=</i> ${name}</li>`).join('')}</ul>`;
const order = `[...document.querySelectorAll('#list li')].map(entry => entry.innerText).join()`;

const visits: Visit[] = [
  {
    deed: 'a word in the middle of a formatted text, and a shortcut',
    files: ['quill/dist/quill.snow.css', 'quill/dist/quill.js'],
    page: `<div id="text"><h2>Minutes</h2><p>Dear <strong>all</strong>, we met <a href="https://example.test">today</a>.</p></div>
      <script>new Quill('#text', { theme: 'snow' })</script>`,
    act: async () => {
      await click('.ql-editor p', { across: 0.012 });
      await page.keyboard.press('ArrowRight');
      await page.keyboard.type('r');
      await page.keyboard.press('End');
      await shortcut('b');
      await page.keyboard.type(' Soon');
    },
    steps: [
      'Click on the <p> element with text "Dear all, we met today."',
      'Press [ARROWRIGHT]r[END] in a text field',
      'Press Ctrl+b in a text field',
      'Press  Soon in a text field',
    ],
    holds: `document.querySelector('.ql-editor').innerHTML`,
  },
  {
    deed: 'a drag by a handle, to below the middle of another entry',
    files: ['dragula/dist/dragula.css', 'dragula/dist/dragula.js'],
    page: `${list}<script>dragula([list], { moves: (entry, place, hit) => hit.localName === 'i' })</script>`,
    act: () => drag('li:nth-child(1) i', 'li:nth-child(3)', 0.8),
    steps: [
      'Click and hold on the <i> element with text "=" in the row "Alpha"',
      'Release on the <li> element with text "= Gamma"',
    ],
    holds: order,
  },
  {
    deed: 'a quick drag while text is selected',
    files: ['sortablejs/Sortable.js'],
    page: `<p id="above">Above</p>${list}<p id="below">Below</p>
      <script>new Sortable(list, { forceFallback: true, animation: 0 })</script>`,
    act: async () => {
      await page.evaluate(`getSelection().setBaseAndExtent(above.firstChild, 1, below.firstChild, 1)`);
      await drag('li:nth-child(4)', 'li:nth-child(2)', 0.3, 0);
    },
    steps: [
      'Click and hold on the <li> element with text "= Delta"',
      'Release on the <li> element with text "= Beta"',
    ],
    holds: order,
  },
  {
    deed: 'drags that count by the way they set out, and by the last move',
    page: `<style>div { position: relative; height: 50px; width: 400px; background: #eee; margin: 4px }
        b { display: block; width: 60px } u { position: absolute; left: 100px; width: 12px; height: 30px; background: #8cf }</style>
      <div><b id="plan">Plan</b></div><div id="kay"></div><div><u id="edge"></u></div><p id="card" hidden>Details</p>
      <script>
        let from, isSideways, isOnEdge;
        const begin = event => { event.preventDefault(); from = event; isSideways = undefined; isOnEdge = false };
        plan.onpointerdown = edge.onpointerdown = begin;
        onpointermove = ({ clientX, clientY, target }) => {
          if (!from) return;
          const [across, down] = [clientX - from.clientX, clientY - from.clientY];
          if (Math.hypot(across, down) > 5) isSideways ??= Math.abs(across) >= Math.abs(down);
          if (from.target === plan && isSideways && clientY > kay.offsetTop) kay.append(plan);
          if (from.target !== edge) return;
          isOnEdge = target === edge && across > 10;
          edge.style.left = 100 + Math.floor((across + 1) / 100) * 100 + 'px';
        };
        onpointerup = () => { if (from?.target === edge) card.hidden = isOnEdge; from = undefined };
      </script>`,
    act: async () => {
      const [x, y] = await point('#plan');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 9, y + 3);
      await page.mouse.move(x, y + 54, { steps: 8 });
      await page.mouse.up();
      const [left, top] = await point('#edge');
      await page.mouse.move(left, top);
      await page.mouse.down();
      await page.mouse.move(left + 100, top, { steps: 5 });
      await page.mouse.up();
    },
    steps: [
      'Click and hold on the <b> element with text "Plan"',
      'Release on the <div> element with id "kay"',
      'Click and hold on the <u> element with id "edge"',
      'Release on the <u> element with id "edge"',
    ],
    holds: `kay.innerText + edge.style.left + card.hidden`,
  },
  {
    deed: 'a date that is dragged to an empty day, while a likeness of it shows where it would go',
    page: `<style>section { display: flex; width: 700px; height: 200px } div { position: relative; flex: 1; outline: 1px solid }
        b { position: absolute; top: 90px; width: 100%; background: #cde } .way { opacity: 0.5 }</style>
      <section><div></div><div><b id="plan">9:00 Dentist</b></div><div></div><div></div><div></div></section><script>
        const week = document.querySelector('section'), days = [...week.children];
        let copy;
        const place = (element, { clientX, clientY }) => {
          days.find(day => day.getBoundingClientRect().right > clientX).append(element);
          element.style.top = Math.round((clientY - week.offsetTop) / 20) * 20 + 'px';
          element.innerText = parseInt(element.style.top) / 10 + ':00 Dentist';
        };
        plan.onpointerdown = event => { event.preventDefault(); copy = plan.cloneNode(true); copy.className = 'way' };
        onpointermove = event => {
          if (copy) place(copy, event);
          if (copy && !week.querySelector('.frame')) week.insertAdjacentHTML('afterbegin', '<div class="frame" style="position: absolute">Moving</div>');
        };
        onpointerup = event => {
          copy?.remove();
          week.querySelector('.frame')?.remove();
          if (copy) place(plan, event);
          copy = undefined;
        };
      </script>`,
    act: () => drag('#plan', 'div:nth-child(4)', 0.7),
    steps: [
      'Click and hold on the <b> element with text "9:00 Dentist"',
      expect.stringMatching(/^Release on .* <div> element/) as never,
    ],
    holds: `plan.innerText + days.indexOf(plan.parentElement)`,
  },
  {
    deed: 'drags to the lower edge of a list, which scrolls as long as something is held there',
    page: `<style>#list { position: absolute; left: 200px; top: 0; width: 300px; height: 300px; overflow: auto }
        p { height: 40px; margin: 0; background: #eef }</style>
      <b id="tool">New</b><div id="list">${Array.from({ length: 20 }, (_, at) => `<p>Field ${at + 1}</p>`).join('')}</div><script>
        let at;
        tool.onpointerdown = event => { event.preventDefault(); at = event };
        onpointermove = event => { at &&= event };
        setInterval(() => { if (at?.clientX > 200 && at.clientY > 260) list.scrollTop += 12 }, 20);
        onpointerup = ({ clientX, clientY }) => {
          if (at) document.elementFromPoint(clientX, clientY).closest('p')?.append(' new');
          at = undefined;
        };
      </script>`,
    act: async () => {
      await drag('#tool', '#list', 0.95, 0);
      await drag('#tool', '#list', 0.95, 300);
    },
    steps: [1, 2].flatMap(() => [
      'Click and hold on the <b> element with text "New"',
      expect.stringMatching(/^Release on the <p> element with text "Field \d+"$/) as never,
    ]),
    holds: `list.innerText`,
  },
  {
    deed: 'a carousel that goes on from a flick, and a knob that is turned around',
    page: `<style>div { width: 300px; height: 60px; background: #eee } b { position: relative; display: block; width: 200px; height: 60px; background: #cde }
        i { display: block; width: 80px; height: 80px; margin: 8px 60px; border-radius: 50%; background: #8cf }</style>
      <div><b id="slide">Slide</b></div><i id="knob"></i><script>
        let shown = 0, turned = 0, from, angle;
        const angleOf = ({ clientX, clientY }) => {
          return Math.atan2(clientY - knob.offsetTop - 40, clientX - knob.offsetLeft - 40);
        };
        onpointerdown = event => { event.preventDefault(); from = event; angle = angleOf(event) };
        onpointermove = event => {
          if (from?.target === slide) slide.style.left = event.clientX - from.clientX + 'px';
          if (from?.target !== knob) return;
          const by = angleOf(event) - angle;
          turned += Math.atan2(Math.sin(by), Math.cos(by));
          angle = angleOf(event);
          knob.style.transform = 'rotate(' + turned + 'rad)';
        };
        onpointerup = event => {
          if (from.target === slide) shown = shown * 10 + (event.timeStamp - from.timeStamp < 300 ? 2 : 1);
          slide.style.left = 0;
          from = undefined;
        };
      </script>`,
    act: async () => {
      for (const restMs of [0, 400]) {
        const [x, y] = await point('#slide');
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 60, y, { steps: 3 });
        await new Promise(resolve => setTimeout(resolve, restMs));
        await page.mouse.up();
      }
      const [x, y] = await point('#knob');
      await page.mouse.move(x + 30, y);
      await page.mouse.down();
      for (let turn = 0; turn <= 5; turn += 0.25)
        await page.mouse.move(x + (30 + turn * 5) * Math.cos(turn), y + (30 + turn * 5) * Math.sin(turn));
      await page.mouse.up();
    },
    steps: [
      'Click and hold on the <b> element with text "Slide"',
      'Release on the <b> element with text "Slide"',
      'Click and hold on the <b> element with text "Slide"',
      'Release on the <b> element with text "Slide"',
      'Click and hold on the <i> element with id "knob"',
      'Release on the <b> element with text "Slide"',
    ],
    holds: `shown + ' ' + Math.round(turned * 2)`,
  },
  {
    deed: 'a press, a drag and a drawing that take their time',
    page: `<style>b, i { position: relative; display: inline-block; width: 90px; margin-right: 60px; background: #cde }</style>
      <button>Hold or press</button> <b>Late</b> <i>Soon</i><br><canvas width="300" height="150"></canvas><script>
        const said = [], [hold, late, soon, paper] = ['button', 'b', 'i', 'canvas'].map(each => document.querySelector(each));
        let from, isFree, timer;
        // Decided at the end, of which the page shows nothing before.
        hold.onpointerdown = event => { from = event.timeStamp; };
        hold.onpointerup = ({ timeStamp }) => said.push(timeStamp - from > 600 ? 'held' : 'pressed');
        const take = event => { event.preventDefault(); from = event.clientX; isFree = undefined; timer = setTimeout(() => { isFree = true; }, 300); };
        late.onmousedown = soon.onmousedown = take;
        onmousemove = ({ buttons, clientX, target }) => {
          if (!buttons || clientX === from) return;
          clearTimeout(timer);
          isFree ??= false;
          if ([late, soon].includes(target) && isFree === (target === late)) target.style.left = clientX - from + 'px';
        };
        const way = [];
        paper.onpointermove = ({ buttons, offsetX, offsetY }) => {
          if (buttons) way.push(Math.round(offsetY / 20));
          if (buttons) paper.getContext('2d').fillRect(offsetX, offsetY, 2, 2);
        };
      </script>`,
    act: async () => {
      await click('button', { heldMs: 900 });
      const pull = async (selector: string, heldMs: number) => {
        const [x, y] = await point(selector, 0.2);
        await page.mouse.move(x, y);
        await page.mouse.down();
        await new Promise(resolve => setTimeout(resolve, heldMs));
        await page.mouse.move(x + 40, y, { steps: 20 });
        await page.mouse.up();
      };
      await pull('b', 400);
      await pull('i', 0);
      const corners = await Promise.all(
        [0.1, 0.5, 0.9].map((across, at) => point('canvas', across, at % 2 ? 0.9 : 0.1)),
      );
      await page.mouse.move(...corners[0]!);
      await page.mouse.down();
      for (const corner of corners.slice(1)) await page.mouse.move(...corner, { steps: 12 });
      await page.mouse.up();
    },
    steps: [
      expect.stringMatching(/^Click on the "Hold or press" button for (0\.9|1|1\.\d) seconds$/) as never,
      'Click and hold on the <b> element with text "Late"',
      'Release on the <b> element with text "Late"',
      'Click and hold on the <i> element with text "Soon"',
      'Release on the <i> element with text "Soon"',
      expect.stringMatching(/^Click and hold on .+ <canvas> element/) as never,
      expect.stringMatching(/^Release on .+ <canvas> element/) as never,
    ],
    holds: `said + late.style.left + soon.style.left + Math.max(...way) + way.at(-1)`,
  },
  {
    deed: 'a drag of a node by a field in it',
    files: ['drawflow/dist/drawflow.min.css', 'drawflow/dist/drawflow.min.js'],
    page: `<div id="flow" style="position: relative; height: 500px"></div><script>
      const editor = new Drawflow(flow);
      editor.start();
      editor.addNode('mail', 1, 1, 100, 60, '', {}, '<input aria-label="To" value="ann@example.test">');
    </script>`,
    act: async () => {
      const [x, y] = await point('input');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 160, y + 90, { steps: 12 });
      await new Promise(resolve => setTimeout(resolve, 500));
      await page.mouse.up();
    },
    steps: ['Click and hold on the "To" text field', 'Release on the "To" text field'],
    holds: `[flow.querySelector('.drawflow-node')].map(({ offsetLeft, offsetTop }) => [offsetLeft, offsetTop]).join()`,
  },
  {
    deed: 'a slow press on a cell that turns into a field',
    page: `<input id="filter"><table><tr><td id="cell">Lamp</td></tr></table>
      <script>
        cell.onmousedown = event => {
          if (event.target !== cell) return;
          event.preventDefault();
          cell.innerHTML = '<input value="Lamp">';
          cell.firstChild.focus();
        };
      </script>`,
    act: async () => {
      await click('#cell', { heldMs: 600 });
      await page.keyboard.type('s');
    },
    steps: [
      expect.stringMatching(/"Lamp" for 0\.\d seconds$/) as never,
      expect.stringMatching(/^Enter "\w+" in /) as never,
    ],
    holds: `filter.value + '|' + cell.firstChild.value`,
  },
  {
    deed: 'a code whose last digit leads on, and a button that does so as soon as it is pressed',
    page: `<input aria-label="Code" oninput="if (value.length === 3) location.search = value">
      <button onmousedown="location.search = 'next'">Next</button>`,
    act: async () => {
      await click('input');
      await Promise.all([page.waitForNavigation(), page.keyboard.type('123')]);
      await Promise.all([page.waitForNavigation(), click('button')]);
    },
    steps: [
      'Click on the "Code" text field',
      'Enter "123" in the "Code" text field',
      'Click on the "Next" button',
    ],
    holds: 'location.search',
  },
  {
    deed: 'a menu that opens under the pointer, and lies elsewhere in the page, and one in its entry',
    page: `<h1>Shop</h1><button>Products</button><script>
      const open = (place, names) => setTimeout(() => {
        const entries = names.map(name => '<li onclick="choose(this), event.stopPropagation()">' + name);
        const menu = Object.assign(document.createElement('ul'), { innerHTML: entries.join('') });
        menu.onmouseenter = () => setTimeout(() => { menu.title = ' stays' }, 100);
        place.append(menu);
      }, 100);
      const choose = entry => { document.title = entry.innerText + entry.parentNode.title };
      document.querySelector('button').onmouseenter = () => {
        open(document.body, ['New', 'All']);
        setTimeout(() => {
          const entry = document.querySelector('li');
          entry.onmouseenter = () => open(entry, ['Chairs', 'Desks']);
        }, 120);
      };
    </script>`,
    act: async () => {
      await page.mouse.move(...(await point('button')), { steps: 3 });
      await page.waitForFunction(`document.querySelector('li')?.onmouseenter`);
      await page.mouse.move(...(await point('li')), { steps: 3 });
      await page.mouse.move(...(await point('li li + li')), { steps: 3 });
      await page.waitForFunction(`document.querySelector('li ul').title`);
      await click('li li + li');
    },
    steps: ['Click on the <li> element with text "Desks"'],
    holds: 'document.title',
  },
  {
    deed: 'a list that takes no choice until it has faded in, and hands it on once it has faded out, and a menu in a menu of components',
    page: `<style>
        @keyframes fade { from { opacity: 0; } }
        #list { position: absolute; left: 300px; animation: fade 400ms; transition: opacity 200ms; }
        my-entry { display: block; width: 120px; }
      </style>
      <button id="colour">Colour</button><div id="list" role="listbox" hidden><div role="option">Red</div></div>
      <button id="save">Save</button>
      <my-entry>Rename</my-entry><my-entry>Move to<div slot="more"><my-entry>Archive</my-entry></div></my-entry>
      <output id="said"></output><script>
        colour.onclick = () => { list.hidden = false; };
        list.onclick = () => { if (!list.getAnimations().length) list.style.opacity = 0; };
        list.ontransitionend = () => { colour.value = 'Red'; };
        save.onclick = () => { said.value += colour.value; };
        customElements.define('my-entry', class extends HTMLElement {
          connectedCallback() {
            const root = this.attachShadow({ mode: 'open' });
            root.innerHTML = '<slot></slot><p hidden style="position: absolute; left: 120px; margin: -20px 0"><slot name="more"></slot></p>';
            const more = root.querySelector('p');
            this.onmouseenter = () => { more.hidden = false; };
            this.onmouseleave = () => { more.hidden = true; };
            this.onclick = ({ target }) => { if (target === this) said.value += this.innerText; };
          }
        });
      </script>`,
    act: async () => {
      await click('#colour');
      await page.waitForFunction('!list.getAnimations().length');
      await click('[role=option]');
      await page.waitForFunction('colour.value');
      await click('#save');
      await page.mouse.move(...(await point('my-entry + my-entry', 0.2)), { steps: 4 });
      await click('div > my-entry');
    },
    steps: [
      'Click on the "Colour" button',
      'Click on the <div> element with text "Red"',
      'Click on the "Save" button',
      'Click on the <my-entry> element with text "Archive"',
    ],
    holds: 'said.value',
  },
  {
    deed: 'a handle that comes to the line under the pointer, and lies elsewhere in the page',
    page: `<style>p { margin: 4px 80px; padding: 8px } #handle { position: absolute }</style>
      <section>${entries.map(name => `<p>${name} <b>today</b></p>`).join('')}</section>
      <nav id="handle" hidden><button>Delete</button></nav><script>
        let line, timer;
        const lay = height => {
          line = [...document.querySelectorAll('p')].findLast(each => each.offsetTop <= height);
          handle.hidden = !line;
          handle.style.top = line?.offsetTop + 'px';
        };
        onmousemove = ({ clientY }) => {
          clearTimeout(timer);
          timer = setTimeout(lay, 100, clientY);
        };
        handle.onclick = () => line.remove();
      </script>`,
    act: async () => {
      for (const [passed, wanted] of [
        [1, 3],
        [3, 1],
      ]) {
        await page.mouse.move(...(await point(`p:nth-child(${passed})`)), { steps: 3 });
        const [x, y] = await point(`p:nth-child(${wanted}) b`);
        await page.mouse.move(x, y, { steps: 3 });
        await page.waitForFunction(`Math.abs(handle.offsetTop - ${y}) < 20`);
        await click('#handle button');
      }
    },
    steps: [
      'Hover over the <p> element with text "Gamma today"',
      'Click on the "Delete" button',
      'Hover over the <p> element with text "Alpha today"',
      'Click on the "Delete" button',
    ],
    holds: `document.querySelector('section').innerText`,
  },
  {
    deed: 'a sign between two columns, for the half that the pointer was on, and one that a class lays beside a row',
    page: `<style>
        td { width: 120px; height: 40px; }
        table, u { position: absolute; left: 40px; top: 40px; }
        u { top: 20px; } i { position: absolute; left: 10px; display: none; }
        .at0, .at1 { display: block; top: 50px; } .at1 { top: 90px; }
      </style>
      <table><tr><td>Rome<td>Bern<tr><td>Oslo<td>Cork</table><u hidden>+</u><i>x</i><output id="said"></output><script>
        const [table, add, remove] = document.querySelectorAll('table, u, i');
        let [column, row] = [0, 0];
        table.onmousemove = ({ clientX, target }) => {
          [column, row] = [Math.round((clientX - 40) / 120), target.closest('tr').rowIndex];
          add.hidden = false;
          add.style.left = 40 + column * 120 + 'px';
          remove.className = 'at' + row;
        };
        add.onclick = () => { said.value += '+' + column; };
        remove.onclick = () => { said.value += '-' + row; };
      </script>`,
    act: async () => {
      for (const [across, sign] of [
        [0.8, 'u'],
        [0.2, 'u'],
        [0.5, 'i'],
      ] as const) {
        await page.mouse.move(...(await point('tr + tr td', across)));
        await page.mouse.move(...(await point(sign)));
        await click(sign);
      }
    },
    steps: [
      'Hover over the <td> element with text "Oslo"',
      'Click on the <u> element with text "+"',
      'Hover over the <td> element with text "Oslo"',
      'Click on the <u> element with text "+"',
      'Hover over the <td> element with text "Oslo"',
      'Click on the <i> element with text "x"',
    ],
    holds: 'said.value',
  },
  {
    deed: 'a handle beside the line of a frame that the pointer was on',
    page: `<style>iframe { position: absolute; left: 60px; top: 0; border: 0; } i { position: absolute; left: 20px; }</style>
      <iframe id="sheet" srcdoc="<body style='margin: 0'>${entries.map(name => `<p style='margin: 0; height: 30px'>${name}</p>`).join('')}"></iframe>
      <i hidden>=</i><output id="said"></output><script>
        const handle = document.querySelector('i');
        let line;
        sheet.onload = () => {
          sheet.contentDocument.onmouseover = ({ target }) => {
            if (target.localName !== 'p') return;
            line = target;
            handle.hidden = false;
            handle.style.top = target.offsetTop + 5 + 'px';
          };
        };
        handle.onclick = () => { said.value += line.innerText; };
      </script>`,
    act: async () => {
      for (const down of [0.5, 0.1]) {
        await page.mouse.move(...(await point('iframe', 0.5, down)), { steps: 4 });
        await click('i');
      }
    },
    steps: [1, 2].flatMap(() => [
      'Hover over the <iframe> element with id "sheet"',
      'Click on the <i> element with text "="',
    ]),
    holds: 'said.value',
  },
  {
    deed: 'a card of buttons in a component, that moves from entry to entry',
    page: `<my-people></my-people><output id="said"></output><script>
      const root = document.querySelector('my-people').attachShadow({ mode: 'open' });
      root.innerHTML = \`<style>li { width: 200px; padding: 8px } div { position: absolute; left: 260px } button { display: block }</style>
        <ul>${entries.map(name => `<li>${name}</li>`).join('')}</ul><div hidden><button>Call</button><button>Write</button></div>\`;
      const [list, card] = root.querySelectorAll('ul, div');
      let person;
      list.onmouseover = ({ target }) => {
        if (target === list) return;
        person = target.innerText;
        card.hidden = false;
        card.style.top = target.offsetTop + 'px';
      };
      card.onclick = ({ target }) => { said.value += target.innerText + person; };
    </script>`,
    act: async () => {
      for (const [at, button] of [
        [3, 1],
        [1, 2],
      ]) {
        await page.mouse.move(...(await point(`my-people >>> li:nth-child(${at})`)), { steps: 4 });
        await click(`my-people >>> button:nth-child(${button})`);
      }
    },
    steps: [
      'Hover over the <li> element with text "Gamma"',
      'Click on the "Call" button',
      'Hover over the <li> element with text "Alpha"',
      'Click on the "Write" button',
    ],
    holds: 'said.value',
  },
  {
    deed: 'a menu of a component that opens another one, and is closed beside it',
    page: `<my-menu></my-menu><output id="said"></output><script>
      const root = document.querySelector('my-menu').attachShadow({ mode: 'open' });
      root.innerHTML = \`<style>ul { position: absolute; top: 30px; width: 90px; margin: 0 } ul ul { left: 80px }</style>
        <button>Menu</button><ul hidden><li>Sort</li><li>Move<p></p></li></ul>\`;
      const [button, menu, place] = root.querySelectorAll('button, ul, p');
      button.onclick = () => { menu.hidden = false; };
      place.parentElement.onmouseenter = () => { place.innerHTML = '<ul><li>Up</li><li>Down</li></ul>'; };
      place.parentElement.onmouseleave = () => place.replaceChildren();
      menu.onclick = ({ target }) => { said.value += target.innerText; };
      addEventListener('click', event => { menu.hidden = event.composedPath()[0] !== button; });
    </script>`,
    act: async () => {
      await click('my-menu >>> button');
      await page.mouse.move(...(await point('my-menu >>> ul > li + li')), { steps: 4 });
      await click('my-menu >>> ul ul li + li');
      await click('my-menu >>> button');
      await page.mouse.click(500, 400);
      await new Promise(resolve => setTimeout(resolve, 500));
    },
    steps: [
      'Click on the "Menu" button',
      'Click on the <li> element with text "Down"',
      'Click on the "Menu" button',
      'Click on the page',
    ],
    holds: 'said.value + menu.hidden',
  },
  {
    deed: 'a frame in a component',
    page: `<iframe hidden></iframe><my-payment></my-payment> <button>Pay</button><script>
      const root = document.querySelector('my-payment').attachShadow({ mode: 'open' });
      root.innerHTML = '<p><iframe srcdoc="<input aria-label=Card>"></iframe></p>';
    </script>`,
    act: async () => {
      await page.mouse.click(...(await point('my-payment >>> iframe', 0.2, 0.1)));
      await page.keyboard.type('4111');
      await click('button');
    },
    steps: [
      'Switch context to a <iframe> element',
      'Click on the "Card" text field',
      'Enter "4111" in the "Card" text field',
      'Switch context to the root frame',
      'Click on the "Pay" button',
    ],
    holds: 'root.querySelector("iframe").contentDocument.querySelector("input").value',
  },
  {
    deed: 'fields of a component in a closed one',
    page: `<my-form></my-form><script>
      const form = document.querySelector('my-form').attachShadow({ mode: 'closed' });
      form.innerHTML = '<p><my-fields></my-fields></p>';
      const fields = form.querySelector('my-fields').attachShadow({ mode: 'open' });
      fields.innerHTML = \`<label>File <input type="file"></label><label>Day <input type="date"></label>
        <label>Size <select><option>S<option>M</select></label>\`;
      const [file, day, size] = fields.querySelectorAll('input, select');
    </script>`,
    act: async () => {
      const [chooser] = await Promise.all([page.waitForFileChooser(), click('my-form >>> [type=file]')]);
      await chooser.accept(['package.json']);
      await click('my-form >>> [type=date]', { across: 0.2 });
      await page.keyboard.type('02032027');
      await page.keyboard.press('Tab');
      await page.keyboard.press('Tab');
      await page.keyboard.press('m');
    },
    steps: [
      'Set file input to "package.json"',
      'Enter "2027-02-03" in the "Day" text field',
      'Press [TAB][TAB] in the "Day" text field',
      'Select "M" from the "Size" list',
    ],
    holds:
      '[file.files[0]?.name, day.value, size.value, document.querySelector("my-form").shadowRoot].join()',
  },
  {
    deed: 'fields that do more than hold a text',
    page: `<div><i>one</i> <i>two</i> <input id="tags" aria-label="Tags"></div>
      <input id="phone" aria-label="Phone"> <textarea aria-label="Search"></textarea>
      <textarea id="comment" aria-label="Comment"></textarea> <i id="person">Ann</i>
      <p><input id="colour" aria-label="Search" role="combobox"> <b id="found">Red Green Blue</b></p><output id="chosen"></output>
      <script>
        tags.onkeydown = ({ key }) => key === 'Backspace' && !tags.value && tags.parentElement.querySelector('i:last-of-type').remove();
        phone.oninput = () => {
          const own = phone.value.startsWith('+1 ') ? phone.value.slice(3) : phone.value;
          phone.value = '+1 ' + own.replace(/\\D/g, '').slice(0, 3);
        };
        comment.onkeydown = event => {
          if (event.key === 'F2') person.innerText += '!';
          if (event.key !== 'ArrowDown') return;
          event.preventDefault();
          person.innerText = 'Bob';
        };
        let timer;
        colour.oninput = () => {
          clearTimeout(timer);
          timer = setTimeout(() => { found.innerText = ['Red', 'Green', 'Blue'].filter(each => each.includes(colour.value)); }, 200);
        };
        colour.onkeydown = ({ key }) => { if (key === 'Enter') chosen.value = found.innerText; };
      </script>`,
    act: async () => {
      await click('#tags');
      await page.keyboard.press('Backspace');
      await click('#phone');
      await page.keyboard.type('202');
      await click('#comment');
      await page.keyboard.type('@');
      await page.keyboard.press('ArrowDown');
      await page.keyboard.press('F2');
      await click('#colour');
      await page.keyboard.type('Gr');
      await page.waitForFunction('found.innerText === "Green"');
      await page.keyboard.press('Enter');
    },
    steps: [
      'Click on the "Tags" text field',
      'Press [BACKSPACE] in the "Tags" text field',
      'Click on the "Phone" text field',
      'Enter "+1 202" in the "Phone" text field',
      'Click on the "Comment" text field',
      'Enter "@" in the "Comment" text field',
      'Press [ARROWDOWN]F2 in the "Comment" text field',
      'Click on the "Search" text field',
      'Enter "Gr" in the "Search" text field',
      'Press [ENTER] in the "Search" text field',
    ],
    holds: `document.querySelectorAll('i').length + phone.value + person.innerText + chosen.value`,
  },
  {
    deed: 'what comes up with a press, and takes its time',
    page: `<style>
        @keyframes up { 50%, 90% { transform: scale(0.9); } }
        dialog { animation: up 400ms; }
        #strip { width: 200px; overflow: hidden; white-space: nowrap; }
        #strip div { transition: transform 200ms; }
        #strip button { width: 200px; }
      </style>
      <button class="drawn"></button><button class="drawn" onclick="said.push('second')"></button>
      <div id="note" contenteditable>Words</div>
      <button id="ask">Ask</button><dialog id="box"><button id="yes">Yes</button></dialog>
      <input id="time" aria-label="Time"> <p id="hours" hidden><input id="hour" type="range" aria-label="Hour" max="23" value="5"></p>
      <button id="next">Next</button><div id="strip"><div><button>First</button><button id="second">Second</button></div></div>
      <script>
        const said = [];
        ask.onclick = () => box.showModal();
        yes.onclick = () => box.getAnimations().length || box.close('yes');
        box.oncancel = event => box.getAnimations().length && event.preventDefault();
        for (const button of document.querySelectorAll('.drawn'))
          button.id = 'part-' + (Math.random().toString(36) + 'a1b2c3d4e').slice(2, 9) + 'x7';
        let isSettled = false;
        note.onfocus = () => setTimeout(() => {
          getSelection().collapse(note.firstChild, 5);
          isSettled = true;
        }, 100);
        let isInside = false;
        time.onfocus = () => { hours.hidden = false; };
        time.onblur = () => { hours.hidden = !isInside; };
        hours.onpointerdown = () => { isInside = true; };
        next.onclick = () => setTimeout(() => { strip.firstChild.style.transform = 'translateX(-200px)'; }, 50);
        second.onclick = () => said.push(strip.scrollLeft);
      </script>`,
    act: async () => {
      await click('#ask');
      await page.waitForFunction('!box.getAnimations().length');
      await click('#yes');
      await click('#ask');
      await page.waitForFunction('!box.getAnimations().length');
      await page.keyboard.press('Escape');
      await click('.drawn + .drawn');
      await click('#note');
      await page.waitForFunction('isSettled');
      await page.keyboard.press('Home');
      await page.keyboard.type('S');
      await click('#time');
      await click('#hour', { across: 0.8 });
      await click('#next');
      await page.waitForFunction('second.getBoundingClientRect().x < 20');
      await click('#second');
    },
    steps: [
      'Click on the "Ask" button',
      'Click on the "Yes" button',
      'Click on the "Ask" button',
      'Press [ESCAPE] in the "Yes" button',
      'Click on the button beside "Words Ask Yes Next First Second"',
      'Click on a text field',
      'Press [HOME]S in a text field',
      'Click on the "Time" text field',
      expect.stringMatching(/^Enter "\d+" in the "Hour" text field$/) as never,
      'Click on the "Next" button',
      'Click on the "Second" button',
    ],
    holds: `box.returnValue + box.open + note.innerText + hours.hidden + hour.value + said`,
  },
  {
    deed: 'several entries of a list, what closes with a press beside it, and the way back, while a clock goes on',
    page: `<style>.on { background: #cde; }</style>
      <ul><li>One</li><li>Two</li><li>Three</li></ul> <a href="#four">Four</a>
      <button popovertarget="menu">Menu</button><div id="menu" popover>Entries</div>
      <h1>First</h1><output></output><script>
        setInterval(() => { document.querySelector('output').value = Date.now(); }, 100);
        for (const entry of document.querySelectorAll('li, a')) entry.onclick = event => {
          event.preventDefault();
          if (!event.ctrlKey) for (const other of document.querySelectorAll('.on')) other.classList.remove('on');
          entry.classList.add('on');
        };
        onpopstate = () => { document.querySelector('h1').innerText = 'First'; };
        document.querySelector('h1').onclick = ({ target }) => {
          history.pushState({}, '', '?second');
          target.innerText = 'Second';
        };
      </script>`,
    act: async () => {
      // Whatever goes on by itself has shown it by then.
      await new Promise(resolve => setTimeout(resolve, 500));
      await click('li');
      await page.keyboard.down('Control');
      await click('li:nth-child(3)');
      await click('a');
      await page.keyboard.up('Control');
      // Nothing changes with it.
      await page.mouse.click(500, 500);
      await click('button');
      await page.mouse.click(500, 500);
      await click('h1');
      await page.goBack();
    },
    steps: [
      'Click on the <li> element with text "One"',
      'Ctrl+click on the <li> element with text "Three"',
      expect.stringMatching(/^Ctrl\+click on the link "Four"/) as never,
      'Click on the "Menu" button',
      'Click on the page',
      'Click on the <h1> element with text "First"',
      'Go back to the page before',
    ],
    holds: `[...document.querySelectorAll('.on')].map(entry => entry.innerText) + menu.matches(':popover-open') +
      document.querySelector('h1').innerText + location.search`,
  },
  {
    deed: 'a menu that closes and a field that is left with a press on a text, texts that react, and a button that is held',
    page: `<h1></h1><button>Menu</button><div id="menu" hidden>Entries</div>
      <p><label>Name <input></label></p><output></output><div id="card"><p>Card</p></div><p id="order">Order 12</p>
      <button id="hold">Hold to send</button>
      <script>
        const [greeting, field, said] = ['h1', 'input', 'output'].map(each => document.querySelector(each));
        greeting.innerText = 'Hello, it is ' + performance.timeOrigin;
        document.querySelector('button').onclick = event => { menu.hidden = !menu.hidden; event.stopPropagation(); };
        onclick = () => { menu.hidden = true; };
        field.onblur = () => { said.value = 'Saved ' + field.value; };
        card.onclick = () => card.append('opened');
        order.onclick = () => order.classList.add('chosen');
        let timer;
        hold.onpointerdown = () => { timer = setTimeout(() => { hold.innerText = 'Sent'; }, 700); };
        hold.onpointerup = () => clearTimeout(timer);
      </script>`,
    act: async () => {
      await click('button');
      await click('h1');
      await page.waitForFunction('menu.hidden');
      await new Promise(resolve => setTimeout(resolve, 500));
      await click('input');
      await page.keyboard.type('Ann');
      await click('h1');
      await new Promise(resolve => setTimeout(resolve, 500));
      await click('button');
      await click('#card p');
      await click('input');
      await click('#order');
      await click('#hold', { heldMs: 1_000 });
    },
    steps: [
      'Click on the "Menu" button',
      'Click on the page',
      'Click on the "Name" text field',
      'Enter "Ann" in the "Name" text field',
      'Click on the page',
      'Click on the "Menu" button',
      'Click on the <p> element with text "Card"',
      'Click on the "Name" text field',
      'Click on the <p> element with text "Order 12"',
      expect.stringMatching(/^Click on the "Hold to send" button for 1(\.\d)? seconds$/) as never,
    ],
    holds: `[menu.hidden, said.value, card.innerText, order.className, hold.innerText].join()`,
  },
  {
    deed: 'a word and some words of a text, and a frame that is drawn around entries',
    page: `<style>p { width: 400px; } li { width: 200px; } ul { width: 250px; } .on { background: #cde; }</style>
      <p>The quick brown fox jumps over the lazy dog.</p><button hidden>Comment</button>
      <ul><li>One</li><li>Two</li><li>Three</li></ul>
      <script>
        const said = [], ask = document.querySelector('button');
        let from;
        onmousedown = ({ clientY }) => { from = clientY; };
        onmouseup = ({ target, clientY }) => {
          ask.hidden = getSelection().isCollapsed && target !== ask;
          if (target.localName !== 'p') for (const entry of document.querySelectorAll('li'))
            entry.classList.toggle('on', entry.getBoundingClientRect().top > Math.min(from, clientY));
        };
        ask.onclick = () => said.push(String(getSelection()).trim());
      </script>`,
    act: async () => {
      const [x, y] = await point('p', 0.3);
      await page.mouse.click(x, y, { count: 2 });
      await click('button');
      await page.mouse.move(x + 60, y);
      await page.mouse.down();
      await page.mouse.move(x + 140, y, { steps: 5 });
      await page.mouse.up();
      await click('button');
      const [, second] = await point('li + li', 0.5, 0);
      await page.mouse.move(600, second - 5);
      await page.mouse.down();
      await page.mouse.move(500, 500, { steps: 5 });
      await page.mouse.up();
    },
    steps: [
      'Double-click on the <p> element with text "The quick brown fox jumps over the lazy dog."',
      'Click on the "Comment" button',
      'Click and hold on the <p> element with text "The quick brown fox jumps over the lazy dog."',
      'Release on the <p> element with text "The quick brown fox jumps over the lazy dog."',
      'Click on the "Comment" button',
      'Click and hold on the page',
      'Release on the page',
    ],
    holds: `said + [...document.querySelectorAll('.on')].map(entry => entry.innerText)`,
  },
  {
    deed: 'a place of a map, the edge of a box, a word under a caret that the page draws, and a key without a field',
    page: `<style>
        #map, #box { width: 300px; height: 160px; background: #cde; }
        #text { position: relative; width: 200px; }
        #caret { position: absolute; top: 0; width: 2px; height: 18px; background: red; }
        u { display: inline-block; width: 40px; height: 20px; background: #edc; }
      </style>
      <button><svg width="9" height="9"></svg></button> <button><svg width="9" height="9"></svg></button>
      <div id="map"><div style="height: 0">Zoom</div></div><div id="box">Box</div>
      <div id="text"><span id="word">Words</span></div>
      <u></u> <u onmousedown="this.ariaLabel = 'Chosen'" ondblclick="said.push('cell')"></u>
      <script>
        const said = [];
        map.onclick = ({ offsetX }) => said.push(Math.round(offsetX / 10));
        box.onpointerdown = () => { onpointermove = ({ clientX }) => { box.style.width = clientX + 'px'; }; };
        onpointerup = () => { onpointermove = null; };
        text.onmousedown = ({ clientX }) => {
          if (!window.caret) text.append(Object.assign(document.createElement('i'), { id: 'caret' }));
          caret.style.left = clientX - 9 + 'px';
        };
        text.ondblclick = () => said.push('word');
        onkeydown = ({ key }) => said.push(key);
      </script>`,
    act: async () => {
      await click('#map', { across: 0.8 });
      const [x, y] = await point('#box', 0.98);
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 90, y, { steps: 5 });
      await page.mouse.up();
      await page.mouse.click(...(await point('#word')), { count: 2, delay: 30 });
      await page.mouse.click(...(await point('u + u')), { count: 2, delay: 30 });
      await page.keyboard.press('x');
    },
    steps: [
      'Click on the <div> element with text "Zoom"',
      'Click and hold on the <div> element with text "Box"',
      'Release on the <div> element with text "Box"',
      'Double-click on the <span> element with text "Words"',
      expect.stringMatching(/^Double-click on the <u> element/) as never,
      'Press x',
    ],
    holds: `said + '|' + Math.round(box.offsetWidth / 10)`,
  },
  {
    deed: 'a menu that lets the pointer through while it comes in, and one in it',
    page: `<style>
        @keyframes come { from, to { pointer-events: none } }
        menu { position: absolute; top: 40px; margin: 0; padding: 0; background: #cde; animation: come 300ms }
        #below { height: 200px }
      </style>
      <button>More</button><div id="below"></div>
      <script>
        const said = [];
        const close = () => document.querySelector('menu')?.remove();
        below.onmouseenter = close;
        document.querySelector('button').onmouseenter = () => {
          close();
          document.body.insertAdjacentHTML('beforeend', '<menu><p>Send</p></menu>');
          const entry = document.querySelector('menu p');
          const open = () => entry.insertAdjacentHTML('afterend', '<b onclick="said.push(1)">Here</b>');
          entry.addEventListener('mouseenter', open, { once: true });
        };
      </script>`,
    act: async () => {
      for (const each of ['button', 'menu p', 'menu b']) {
        await page.mouse.move(...(await point(each)));
        await new Promise(resolve => setTimeout(resolve, 400));
      }
      await click('menu b');
    },
    steps: ['Click on the <b> element with text "Here"'],
    holds: 'said.join()',
  },
  {
    deed: 'a cell that becomes its editor before the second click is over',
    page: `<p id="cell"><b>Rome</b></p><script>
      cell.onmouseup = ({ detail }) => { if (detail === 2) cell.innerHTML = '<input aria-label="Town">'; };
    </script>`,
    act: async () => {
      await page.mouse.click(...(await point('b')), { count: 2, delay: 30 });
      await click('input');
    },
    steps: ['Double-click on the <b> element with text "Rome"', 'Click on the "Town" text field'],
    holds: 'cell.innerHTML',
  },
  {
    deed: 'a word that a slow double click chooses, and a shortcut at once',
    page: '<div id="text" contenteditable><p>Dear all</p></div>',
    act: async () => {
      await page.mouse.click(...(await point('p', 0.02)));
      await new Promise(resolve => setTimeout(resolve, 600));
      // Systems let people take longer than that.
      const second: object = { clickCount: 2 };
      await page.mouse.down(second);
      await page.mouse.up(second);
      await shortcut('b');
    },
    steps: ['Double-click on the <p> element with text "Dear all"', 'Press Ctrl+b in a text field'],
    holds: 'text.innerHTML',
  },
  {
    deed: 'a map whose crosshair goes along with the pointer, half a star, and keys for a field beside the page',
    page: `<style>
        #map { position: relative; width: 400px; height: 200px; background: #cde; }
        #cross { position: absolute; width: 40px; height: 40px; }
        [role=radio] { display: inline-flex; width: 30px; height: 30px; background: #edc; } i { flex: 1; }
        #keys { position: fixed; left: -999px; width: 99px; height: 99px; }
      </style>
      <div id="map"><div id="cross"></div></div>
      <div role="radiogroup" aria-label="Rating">${'<div role="radio"><i></i><i></i></div> '.repeat(4)}</div>
      <u>Cell</u><div id="keys" contenteditable></div>
      <p><input aria-label="Town" value="Rome"><b title="Clear"><svg width="20" height="20"><path d="M0 0h9"/></svg></b></p><script>
        // Under the pointer a cross takes the place of an arrow.
        const place = document.querySelector('b'), arrow = place.innerHTML;
        const draw = drawing => { place.innerHTML = drawing; };
        place.parentElement.onmouseenter = () => {
          draw('<svg width="20" height="20"><path d="M0 0h20v20"/></svg>');
          place.firstChild.onclick = () => said.push('cleared');
        };
        place.parentElement.onmouseleave = () => draw(arrow);
        const said = [], stars = [...document.querySelectorAll('i')];
        map.onpointermove = ({ clientX, clientY }) => {
          const { left, top } = map.getBoundingClientRect();
          Object.assign(cross.style, { left: clientX - left - 20 + 'px', top: clientY - top - 20 + 'px' });
        };
        map.onclick = ({ clientX }) => said.push(Math.round(clientX / 10));
        onclick = ({ target }) => stars.includes(target) && said.push(stars.indexOf(target) / 2);
        document.querySelector('u').onclick = () => keys.focus();
        keys.onkeydown = ({ key }) => said.push(key);
      </script>`,
    act: async () => {
      for (const across of [0.2, 0.7]) {
        const [x, y] = await point('#map', across);
        for (let left = 90; left >= 0; left -= 15) {
          await page.mouse.move(x - left, y);
          await page.evaluate('new Promise(requestAnimationFrame)');
        }
        await page.mouse.click(x, y);
      }
      await click('[role=radio]:nth-child(3)', { across: 0.2 });
      await click('u');
      await page.keyboard.type('ab');
      await click('input');
      await click('b');
      await click('u');
    },
    steps: [
      'Click on the <div> element with id "map"',
      'Click on the <div> element with id "map"',
      'Click on the third of "Rating"',
      'Click on the <u> element with text "Cell"',
      'Press ab in a text field',
      'Click on the "Town" text field',
      'Click on "Clear" of "Town"',
      'Click on the <u> element with text "Cell"',
    ],
    holds: 'said.join()',
  },
  {
    deed: 'a box that hangs at the pointer until it is put down, and a line that ends where it began',
    page: `<svg id="board" width="600" height="300" style="display: block">
        <rect id="ground" width="600" height="300" fill="#eef"/><circle id="first" cx="400" cy="60" r="4"/>
        <path id="line" stroke="red" stroke-width="3"/></svg>
      <script>
        const said = [];
        let held, from, at;
        const toGrid = pixels => Math.round(pixels / 20) * 20;
        const hang = () => held?.setAttribute('transform', 'translate(' + at.map(pixels => toGrid(pixels) - 15).join() + ')');
        onkeydown = () => {
          board.insertAdjacentHTML('beforeend', '<g><rect width="80" height="30" fill="#8cf"/><rect width="30" height="30"/></g>');
          held = board.lastChild;
          hang();
        };
        board.onpointermove = ({ offsetX, offsetY }) => {
          at = [offsetX, offsetY];
          hang();
          if (from) line.setAttribute('d', 'M' + from + 'L' + at);
        };
        board.onpointerup = () => {
          if (held) said.push(at.map(pixels => Math.round(pixels / 10)));
          else said.push(Math.hypot(at[0] - 400, at[1] - 60) < 4 ? 'closed' : 'open');
          held = undefined;
          from = at;
        };
      </script>`,
    act: async () => {
      await page.mouse.move(...(await point('#ground', 0.2, 0.2)));
      await page.keyboard.press('v');
      await page.mouse.move(...(await point('#ground', 0.4, 0.8)), { steps: 4 });
      await page.mouse.click(...(await point('#ground', 0.4, 0.8)));
      await page.mouse.move(...(await point('#first')), { steps: 9 });
      await click('#first');
    },
    steps: [
      'Press v',
      'Click on the <rect> element with id "ground"',
      'Click on the <circle> element with id "first"',
    ],
    holds: 'said.join()',
  },
  {
    deed: 'words below the last line of an editor that is a page of its own, and a table in place of them all',
    page: `<iframe id="sheet" srcdoc="<body contenteditable><p>Dear all"></iframe>
      <button onmousedown="event.preventDefault()" onclick="
        const sheetPage = sheet.contentDocument;
        sheetPage.execCommand('selectAll');
        sheetPage.execCommand('delete');
        sheetPage.execCommand('insertHTML', false, '<table><tr><td><br></td></tr></table>')">Table</button>`,
    act: async () => {
      await page.mouse.click(...(await point('iframe', 0.5, 0.9)));
      await page.keyboard.type(', now');
      await click('button');
      await new Promise(resolve => setTimeout(resolve, 700));
    },
    steps: [
      'Switch context to the <iframe> element with id "sheet"',
      'Click on the page',
      'Press , now',
      'Switch context to the root frame',
      'Click on the "Table" button',
    ],
    holds: 'sheet.contentDocument.body.innerHTML',
  },
  {
    deed: 'a drag that the page allows by a style alone, for moving, and to no screen reader',
    page: `<div style="-webkit-user-drag: element; user-select: none"><b>Box</b></div><p>Shelf</p><script>
        const [box, shelf] = document.querySelectorAll('div, p');
        let isByHand;
        box.onpointerdown = ({ width, clientX }) => {
          const { left, right } = box.getBoundingClientRect();
          isByHand = width > 0 && Math.abs(clientX - (left + right) / 2) > 0.5;
        };
        box.ondragstart = event => {
          if (!isByHand) event.preventDefault();
          event.dataTransfer.effectAllowed = 'move';
          event.dataTransfer.setData('text/plain', box.innerText);
        };
        shelf.ondragover = event => {
          if (event.dataTransfer.effectAllowed === 'move') event.preventDefault();
        };
        shelf.ondrop = event => {
          event.preventDefault();
          shelf.append(event.dataTransfer.getData('text/plain'));
        };
      </script>`,
    act: () => drag('b', 'p', 0.6),
    steps: [
      'Simulate click and hold on the <div> element with text "Box"',
      'Simulate release on the <p> element with text "Shelf"',
    ],
    holds: 'shelf.innerText',
  },
  {
    deed: 'a drag to a place that the page covers with a mark',
    page: `<b draggable="true">Box</b><p style="position: relative">Shelf</p><script>
        const shelf = document.querySelector('p');
        const mark = document.createElement('i');
        mark.style = 'position: absolute; inset: 0';
        shelf.ondragenter = () => shelf.append(mark);
        shelf.ondragover = event => event.preventDefault();
        shelf.ondrop = () => { mark.remove(); shelf.append(document.querySelector('b')) };
      </script>`,
    act: () => drag('b', 'p', 0.6),
    steps: [
      'Simulate click and hold on the <b> element with text "Box"',
      'Simulate release on the <p> element with text "Shelf"',
    ],
    holds: 'shelf.innerText',
  },
  {
    deed: 'a drag into a frame',
    page: `<b draggable="true" ondragstart="event.dataTransfer.setData('text/plain', 'Box')">Box</b>
      <iframe id="sheet" srcdoc="<p style='height: 99px'>Sheet</p>"></iframe><script>
        sheet.onload = () => {
          const { body } = sheet.contentDocument;
          body.ondragover = event => event.preventDefault();
          body.ondrop = event => {
            event.preventDefault();
            event.target.append(event.dataTransfer.getData('text/plain'));
          };
        };
      </script>`,
    act: () => drag('b', 'iframe', 0.6),
    steps: [
      'Simulate click and hold on the <b> element with text "Box"',
      'Switch context to the <iframe> element with id "sheet"',
      'Simulate release on the <p> element with text "Sheet"',
    ],
    holds: 'sheet.contentDocument.body.innerText',
  },
];

playVisits(visits, visitor => {
  ({ page, point, click } = visitor);
});
