import { expect } from 'vitest';
import type { Visitor } from './testing/visitor.ts';
import { playVisits, type Visit } from './testing/visits.ts';

let page: Visitor['page'];
let point: Visitor['point'];
let click: Visitor['click'];

const visits: Visit[] = [
  {
    deed: 'a column of hours that takes what has come to its middle',
    page: `<style>ul { width: 60px; height: 90px; overflow: auto; margin: 0; padding: 30px 0; list-style: none } li { height: 30px }</style>
      <ul>${Array.from({ length: 24 }, (_, at) => `<li>${at} h</li>`).join('')}</ul>
      <output id="hour">9 h</output> <button onclick="saved.value = hour.value">Take over</button> <output id="saved"></output><script>
        const column = document.querySelector('ul');
        let timer;
        column.onclick = ({ target }) => {
          column.scrollTo({ top: [...column.children].indexOf(target) * 30, behavior: 'smooth' });
        };
        column.onscroll = () => {
          clearTimeout(timer);
          timer = setTimeout(() => { hour.value = column.children[Math.round(column.scrollTop / 30)].textContent }, 60);
        };
      </script>`,
    act: async () => {
      await click('li:nth-child(4)');
      await page.waitForFunction('hour.value === "3 h"');
      await click('button');
    },
    steps: [expect.stringMatching(/"3 h"/) as never, 'Click on the "Take over" button'],
    holds: 'saved.value',
  },
  {
    deed: 'an empty cell and one of many "Delete", both far down in a table that holds only the rows that are shown',
    page: `<style>main { display: flex } section { height: 160px; width: 80px; overflow: auto } section + section { width: 400px }
        .all { height: 2000px; position: relative } .row { position: absolute; display: flex } .cell { width: 120px; height: 20px }</style>
      <main><section id="codes"><div class="all"></div></section><section id="towns"><div class="all"></div></section></main>
      <p id="said"></p><script>
        const [begin, end] = ['Al Bre Cas Dor El Fal Gro Hal Is Kal'.split(' '), 'berg dorf feld furt hain heim hof stadt tal wald'.split(' ')];
        const draw = () => {
          codes.scrollTop = towns.scrollTop;
          const first = Math.floor(towns.scrollTop / 20);
          const fill = (pane, cells) => {
            pane.firstChild.innerHTML = Array.from({ length: 9 }, (_, at) => first + at).filter(at => at < 100).map(at =>
              '<div class="row" role="row" style="top: ' + at * 20 + 'px">' +
              cells(at).map(text => '<div class="cell" role="gridcell">' + text + '</div>').join('') + '</div>').join('');
          };
          fill(codes, at => [4000 + at]);
          fill(towns, at => [begin[at % 10] + end[Math.floor(at / 10)], '', '<button>Delete</button>']);
        };
        const tell = ({ type, target }) => { said.append(type + ' ' + target.closest('.row').innerText + '; ') };
        towns.onscroll = draw;
        towns.ondblclick = event => event.target.matches('.cell') && tell(event);
        towns.onclick = event => event.target.matches('button') && tell(event);
        draw();
      </script>`,
    act: async () => {
      const [x, y] = await point('#towns');
      await page.mouse.move(x, y);
      await page.mouse.wheel({ deltaY: 1200 });
      await page.waitForFunction('towns.scrollTop === 1200 && towns.innerText.includes("Brehof")');
      const [across, down] = await point('#towns .row:nth-child(3) .cell:nth-child(2)');
      await page.mouse.click(across, down, { count: 2 });
      await page.mouse.move(x, y);
      await page.mouse.wheel({ deltaY: -600 });
      await page.waitForFunction('towns.scrollTop === 600 && towns.innerText.includes("Brefurt")');
      await click('#towns .row:nth-child(5) button');
    },
    steps: ['Double-click on "Cashof"', 'Click on the "Delete" button in the row "Elfurt"'],
    holds: 'said.innerText',
  },
  {
    deed: 'a button of an application that still brings its parts once the page is loaded',
    page: `<button>Zoom in</button> <output>100</output><ul></ul><script>
        const button = document.querySelector('button'), parts = document.querySelector('ul');
        const bring = () => {
          parts.append('Part');
          if (parts.childNodes.length < 6) return setTimeout(bring, 50);
          button.onclick = () => { button.nextElementSibling.value = 200 };
        };
        onload = () => setTimeout(bring, 20);
      </script>`,
    act: async () => {
      await page.waitForFunction('button.onclick');
      await click('button');
    },
    steps: ['Click on the "Zoom in" button'],
    holds: 'document.querySelector("output").value',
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
      expect.stringMatching(/"Lamp" cell for 0\.\d seconds$/) as never,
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
    deed: 'an entry of a list that fetches more at its end',
    page: `<div id="list" style="height: 90px; overflow: auto"></div><output id="chosen"></output><script>
        const fetchMore = () => {
          for (let count = 0; count < 9; count++) {
            const entry = list.appendChild(document.createElement('p'));
            entry.innerText = 'Order ' + list.children.length;
            entry.onclick = () => { chosen.value = entry.innerText };
          }
        };
        fetchMore();
        list.onscroll = () => {
          if (list.scrollTop + 95 > list.scrollHeight && list.children.length < 30) setTimeout(fetchMore, 150);
        };
      </script>`,
    act: async () => {
      await page.waitForFunction('list.scrollTo(0, 9999), list.children.length > 20');
      await page.evaluate('list.children[20].scrollIntoView()');
      await click('p:nth-child(21)');
    },
    steps: ['Click on "Order 21"'],
    holds: 'chosen.value',
  },
  {
    deed: 'an entry that goes by and by, and Save as soon as it has gone',
    page: `<button id="save" onclick="saved.value = list.innerText">Save</button> <output id="saved"></output>
      <ul id="list"><li>Ann <button>Remove</button><li>Bob <button>Remove</button></ul><script>
        list.onclick = ({ target }) => {
          const entry = target.closest('li'), begunAt = performance.now(), height = entry.offsetHeight;
          entry.style.overflow = 'hidden';
          const shrink = () => {
            const left = 1 - (performance.now() - begunAt) / 300;
            if (left <= 0) return entry.remove();
            entry.style.height = height * left + 'px';
            requestAnimationFrame(shrink);
          };
          shrink();
        };
      </script>`,
    act: async () => {
      await click('li:nth-child(2) button');
      await page.waitForFunction('list.children.length === 1');
      await click('#save');
    },
    steps: ['Click on the "Remove" button in the row "Bob"', 'Click on the "Save" button'],
    holds: 'saved.value',
  },
  {
    deed: 'a frame in a part of the page that is shown later',
    page: `<button onclick="mail.hidden = false">Mail</button><section id="mail" hidden>
      <iframe title="Mail" srcdoc="<label><input type=checkbox> Copy</label>"></iframe></section>`,
    act: async () => {
      await click('button');
      await page.mouse.click(...(await point('iframe', 0.1, 0.1)));
      await click('button');
    },
    steps: [
      'Click on the "Mail" button',
      'Switch context to the "Mail" frame',
      'Click on the "Copy" checkbox',
      'Switch context to the root frame',
      'Click on the "Mail" button',
    ],
    holds: 'document.querySelector("iframe").contentDocument.querySelector("input").checked',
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
      'Switch context to a frame',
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
    deed: 'files for a page that listens only once somebody presses the label, or the field itself',
    page: `<label id="photo" for="hidden">Photo</label><input type="file" id="hidden" hidden>
      <input type="file" id="own" aria-label="Letter"><script>
        const given = [];
        const listen = ({ target }) => target.addEventListener('change', () => given.push(target.files[0].name));
        photo.onclick = () => listen({ target: hidden });
        own.onclick = listen;
      </script>`,
    act: async () => {
      for (const [pressed, file] of [
        ['#photo', 'package.json'],
        ['#own', 'README.md'],
      ] as const) {
        const [chooser] = await Promise.all([page.waitForFileChooser(), click(pressed)]);
        await chooser.accept([file]);
        await page.waitForFunction(`given.includes('${file}')`);
      }
    },
    steps: ['Set file input to "package.json"', 'Set file input to "README.md"'],
    holds: 'given.join()',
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
      'Press [ESCAPE]',
      'Click on the button beside "Words Ask Yes Next First Second"',
      'Click on a text field',
      'Press [HOME]S in a text field',
      'Click on the "Time" text field',
      expect.stringMatching(/^Enter "\d+" in the "Hour" slider$/) as never,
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
      'Click on "One"',
      'Ctrl+click on "Three"',
      expect.stringMatching(/^Ctrl\+click on the link "Four"/) as never,
      'Click on the "Menu" button',
      'Click on the page',
      'Click on the "First" heading',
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
      'Click on "Card"',
      'Click on the "Name" text field',
      'Click on "Order 12"',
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
      'Double-click on "The quick brown fox jumps over the lazy…"',
      'Click on the "Comment" button',
      'Click and hold on "The quick brown fox jumps over the lazy…"',
      'Release on "The quick brown fox jumps over the lazy…"',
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
      'Click on "Zoom"',
      'Click and hold on "Box"',
      'Release on "Box"',
      'Double-click on "Words"',
      expect.stringMatching(/^Double-click on the icon/) as never,
      'Press x',
    ],
    holds: `said + '|' + Math.round(box.offsetWidth / 10)`,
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
    steps: ['Double-click on "Rome"', 'Click on the "Town" text field'],
    holds: 'cell.innerHTML',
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
      'Click on "map"',
      'Click on "map"',
      'Click on the third of "Rating"',
      'Click on "Cell"',
      'Press "ab" in a text field',
      'Click on the "Town" text field',
      'Click on "Clear" of "Town"',
      'Click on "Cell"',
    ],
    holds: 'said.join()',
  },
  {
    deed: 'a circle around a thing on a map, which is drawn to a mark under the pointer',
    page: `<style>
        #map, svg { position: relative; width: 400px; height: 300px; background: #cde; } #map * { position: absolute; }
        #pin { left: 180px; top: 130px; width: 40px; height: 40px; background: #4a4; } #mark { width: 16px; height: 16px; }
        svg { pointer-events: none; } circle { pointer-events: auto; }
      </style>
      <div id="map"><svg><circle cx="-9" cy="-9"/></svg><div id="pin" title="Willow"></div><div id="mark"></div></div><output id="said"></output><script>
        const circle = document.querySelector('circle'), at = name => Number(circle.getAttribute(name));
        const placeOf = ({ clientX, clientY }) => [clientX - map.offsetLeft, clientY - map.offsetTop];
        map.onpointermove = event => {
          const [x, y] = placeOf(event);
          Object.assign(mark.style, { left: x - 8 + 'px', top: y - 8 + 'px' });
          if (at('cx') > 0) circle.setAttribute('r', Math.hypot(x - at('cx'), y - at('cy')));
        };
        map.onclick = event => {
          const [x, y] = placeOf(event);
          if (at('cx') > 0) said.value = [at('cx'), at('cy'), at('r')].map(Math.round);
          else for (const [name, value] of [['cx', x], ['cy', y]]) circle.setAttribute(name, value);
        };
      </script>`,
    act: async () => {
      const [x, y] = await point('#pin', 0.3);
      await page.mouse.click(x, y);
      for (let right = 10; right <= 80; right += 10) {
        await page.mouse.move(x + right, y);
        await page.evaluate('new Promise(requestAnimationFrame)');
      }
      await page.mouse.click(x + 80, y);
    },
    steps: ['Click on "Willow"', 'Click on "map"'],
    holds: 'said.value',
  },
  {
    deed: 'lists in rows that answer the press, one of them changed by a key',
    page: `<table>${['Ann', 'Bert', 'Carl'].map(name => `<tr><td>${name}<td><select aria-label="Ward"><option>A<option>B</select>`).join('')}</table>
      <script>
        for (const row of document.querySelectorAll('tr')) row.onclick = () => row.cells[0].append('!');
      </script>`,
    act: async () => {
      await click('tr:nth-child(2) select');
      await page.keyboard.press('ArrowDown');
      await page.keyboard.press('Enter');
      await page.waitForFunction(`document.querySelectorAll('select')[1].value === 'B'`);
      await page.focus('tr:nth-child(3) select');
      await page.keyboard.press('b');
    },
    steps: [
      'Select "B" from the "Ward" list in the row "Bert"',
      'Select "B" from the "Ward" list in the row "Carl"',
    ],
    holds: `[...document.querySelectorAll('tr')].map(row => row.innerText + row.querySelector('select').value).join()`,
  },
  {
    deed: 'the menu of an entry, which a key opens',
    page: `<a href="#plan">Plan</a> <menu hidden><button>Delete</button></menu><script>
        const [entry, menu] = document.querySelectorAll('a, menu');
        entry.oncontextmenu = event => {
          event.preventDefault();
          menu.hidden = false;
        };
        menu.onclick = () => entry.remove();
      </script>`,
    act: async () => {
      await click('a');
      await page.keyboard.down('Shift');
      await page.keyboard.press('F10');
      await page.keyboard.up('Shift');
      await click('menu button');
    },
    steps: ['Click on the link "Plan"', 'Press Shift+F10 in the link "Plan"', 'Click on the "Delete" button'],
    holds: 'document.body.innerText',
  },
];

playVisits(visits, visitor => {
  ({ page, point, click } = visitor);
});
