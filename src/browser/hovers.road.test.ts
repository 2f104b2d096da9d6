import { expect } from 'vitest';
import type { Visitor } from './testing/visitor.ts';
import { playVisits, type Visit } from './testing/visits.ts';

let page: Visitor['page'];
let point: Visitor['point'];
let click: Visitor['click'];

const entries = ['Alpha', 'Beta', 'Gamma', 'Delta'];

const visits: Visit[] = [
  {
    deed: 'a menu of a page that takes a while until it listens to the pointer',
    page: `<button onclick="location.search = 'next'">Next</button> <b id="club">Club</b><div id="menu" style="display: none"><a href="#news">News</a></div><script>
      setTimeout(() => {
        club.onmouseenter = () => { menu.style.display = 'block' };
        document.body.title = 'ready';
      }, 1100);
    </script>`,
    act: async () => {
      await page.waitForFunction(`document.body.title`);
      await Promise.all([page.waitForNavigation(), click('button')]);
      await page.waitForFunction(`document.body.title`);
      await page.mouse.move(...(await point('#club')), { steps: 3 });
      await click('a');
    },
    steps: ['Click on the "Next" button', expect.stringMatching(/^Click on the link "News"/) as never],
    holds: 'location.hash',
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
    steps: ['Click on "Desks"'],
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
      'Click on "Red"',
      'Click on the "Save" button',
      'Click on "Archive"',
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
      'Hover over "Gamma today"',
      'Click on the "Delete" button',
      'Hover over "Alpha today"',
      'Click on the "Delete" button',
    ],
    holds: `document.querySelector('section').innerText`,
  },
  {
    deed: 'a menu that opens under the pointer, from an entry in the menu of such a handle',
    page: `<style>p { margin: 4px 80px } #handle { position: absolute } menu { margin: 0 } menu menu { position: absolute; left: 90px; top: 20px }</style>
      ${entries.map(name => `<p>${name}</p>`).join('')}
      <nav id="handle" hidden><button>+</button><menu hidden>Turn into</menu></nav><output id="said"></output><script>
        const menu = document.querySelector('menu');
        let line;
        for (const each of document.querySelectorAll('p')) each.onmouseenter = () => {
          if (!menu.hidden) return;
          line = each;
          handle.hidden = false;
          handle.style.top = each.offsetTop + 'px';
        };
        document.querySelector('button').onclick = () => { menu.hidden = false; };
        menu.onmouseenter = () => { menu.innerHTML = 'Turn into<menu>Heading</menu>'; };
        menu.onclick = ({ target }) => { if (target !== menu) said.value = target.innerText + line.innerText; };
      </script>`,
    act: async () => {
      await page.mouse.move(...(await point('p + p')), { steps: 3 });
      await click('button');
      await page.mouse.move(...(await point('p:nth-child(4)')), { steps: 3 });
      await page.mouse.move(...(await point('menu', 0.1)), { steps: 3 });
      await click('menu menu');
    },
    steps: ['Hover over "Beta"', 'Click on the "+" button', 'Click on "Heading"'],
    holds: 'said.value',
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
      'Hover over the "Oslo" cell',
      'Click on "+"',
      'Hover over the "Oslo" cell',
      'Click on "+"',
      'Hover over the "Oslo" cell',
      'Click on "x"',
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
    steps: [1, 2].flatMap(() => ['Hover over the "sheet" frame', 'Click on "="']),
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
      'Hover over "Gamma"',
      'Click on the "Call" button',
      'Hover over "Alpha"',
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
      'Click on "Down"',
      'Click on the "Menu" button',
      'Click on the page',
    ],
    holds: 'said.value + menu.hidden',
  },
  {
    deed: 'a menu that lets the pointer through while it comes in, and one in it',
    page: `<style>
        @keyframes come { from, to { pointer-events: none } }
        menu { position: absolute; top: 40px; margin: 0; padding: 0; background: #cde; animation: come 300ms }
        #below { height: 200px }
      </style>
      <table><tr><td>Ann<td><button>More</button></tr><tr><td>Bob<td><button>More</button></tr></table><div id="below"></div>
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
    steps: ['Click on "Here" in the row "Ann"'],
    holds: 'said.join()',
  },
  {
    deed: 'the cross of a bent line in a drawing, which comes with the pointer',
    page: `<svg width="400" height="240" fill="none" stroke="#48c" stroke-width="8">
        <path d="M20 20H180V200"/><path d="M200 20H380V200"/><path d="M210 60H350V200"/><g fill="#f60"></g></svg>
      <output id="said"></output><script>
        const lines = [...document.querySelectorAll('path')], tools = document.querySelector('g');
        for (const line of lines) line.onmouseenter = () => {
          const { x, y } = line.getPointAtLength(60);
          tools.innerHTML = '<path d="M0 0"/><circle cx="' + x + '" cy="' + y + '" r="6"/>';
          tools.lastChild.onclick = () => { said.value += lines.indexOf(line); line.remove(); tools.replaceChildren(); };
          line.onmouseleave = ({ relatedTarget }) => { if (!tools.contains(relatedTarget)) tools.replaceChildren(); };
        };
      </script>`,
    act: async () => {
      const [x, y] = await point('svg', 0, 0);
      await page.mouse.move(x + 300, y + 20);
      await new Promise(resolve => setTimeout(resolve, 100));
      await click('circle');
    },
    steps: ['Click on an icon'],
    holds: 'said.value',
  },
];

playVisits(visits, visitor => {
  ({ page, point, click } = visitor);
});
