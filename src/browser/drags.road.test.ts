/*
 * Plays drags in a real page and holds, for each, the steps that should come of it and an
 * expression that reads what the drag left behind. A table of visits carries small pages, some
 * with a drag library loaded and the rest with handlers of their own, and an act that moves the
 * mouse over them. The acts work through a page, a point finder and a click that are filled in by
 * the callback at the very end, so none of them can run before a visitor has been handed over. A
 * shared helper does the plain press, move, rest and release; acts that need other timing, detours
 * or several drags drive the mouse themselves. Positions are mostly measured before the press,
 * because many of these pages rearrange themselves while something is held.
 */
import { expect } from 'vitest';
import type { Visitor } from './testing/visitor.ts';
import { playVisits, type Visit } from './testing/visits.ts';

/**
 * These three stay undefined while the table below is built. The acts are closures that read them
 * only when they run, so a visit must not use them outside its act, for instance while its page
 * text is put together.
 */
let page: Visitor['page'];
let point: Visitor['point'];
let click: Visitor['click'];

/**
 * One drag from the point of an element to a point 0.3 across and the given share down another.
 * The time held is the rest between the last move and the release: the default of 400 ms lets
 * animations and timers of the page settle, 0 makes a quick drag.
 */
async function drag(from: string, to: string, down: number, heldMs = 400): Promise<void> {
  // Measured before the press. Once something is held, lists reorder, likenesses appear and
  // selectors such as nth-child may match another element, so a later measurement could aim
  // elsewhere.
  const end = await point(to, 0.3, down);
  await page.mouse.move(...(await point(from)));
  await page.mouse.down();
  // Twelve moves on the way instead of one jump: pages that sort under the pointer or need a few
  // pixels before they begin a drag have to see the places in between.
  await page.mouse.move(...end, { steps: 12 });
  // Even with 0 this hands control back once through a timer before the release.
  await new Promise(resolve => setTimeout(resolve, heldMs));
  await page.mouse.up();
}

/**
 * Shared by several pages, as list rows, as components and, through JSON, as data of a page
 * script. The expected steps name these entries, so a change here has to be followed there.
 */
const entries = ['Alpha', 'Beta', 'Gamma', 'Delta'];
/**
 * The handle is part of each row's text, which is why the steps speak of "= Gamma" and not of
 * "Gamma". The scripts of the pages reach the list by its id as a global variable.
 */
const list = `<style>li { width: 200px; padding: 8px; background: #cde; margin: 4px; list-style: none }</style>
  <ul id="list">${entries.map(name => `<li><i>=</i> ${name}</li>`).join('')}</ul>`;
/**
 * An expression for the page, not a value: it gives the row texts in their present order, for
 * example "= Beta,= Gamma,= Alpha,= Delta" after Alpha was put below Gamma.
 */
const order = `[...document.querySelectorAll('#list li')].map(entry => entry.innerText).join()`;

/**
 * Each visit pairs a page and an act with the steps expected of it and an expression over the
 * state of the page. Where the browser's own drag and drop carries the entry, the expected steps
 * begin with "Simulate"; where the page follows the pointer itself, they do not. A matcher stands
 * where the wording depends on timing or on an element without a text, and is cast to never
 * because that type fits into any array.
 */
const visits: Visit[] = [
  {
    deed: 'a drag by a handle, to below the middle of another entry',
    files: ['dragula/dist/dragula.css', 'dragula/dist/dragula.js'],
    page: `${list}<script>dragula([list], { moves: (entry, place, hit) => hit.localName === 'i' })</script>`,
    // The page lets a drag begin on the handle only, so the press has to hit the i element and not
    // the row. At 0.8 of the height of Gamma the pointer is past its middle, which makes the
    // library put Alpha after it and not before.
    act: () => drag('li:nth-child(1) i', 'li:nth-child(3)', 0.8),
    steps: ['Click and hold on "=" in the row "Alpha"', 'Release on "= Gamma"'],
    holds: order,
  },
  {
    deed: 'a bar that is wider than its box, and Save once the drag has come to rest',
    page: `<div id="plan" style="overflow: auto; width: 300px"><div id="bar" style="width: 900px; height: 40px; background: #cde">
        <b style="display: inline-block; width: 20px; height: 40px; background: #369" id="handle"></b></div></div>
      <button onclick="saved.value = bar.title">Save</button> <output id="saved"></output><script>
        let isHeld = false;
        handle.onpointerdown = () => { isHeld = true };
        plan.onpointerup = ({ clientX }) => {
          if (!isHeld) return;
          isHeld = false;
          const width = Math.round((clientX - bar.getBoundingClientRect().x) / 10) * 10, begunAt = performance.now();
          const grow = () => {
            const done = Math.min((performance.now() - begunAt) / 250, 1);
            handle.style.width = width * done + 'px';
            if (done < 1) requestAnimationFrame(grow);
            else bar.title = width + ' wide';
          };
          grow();
        };
      </script>`,
    // The width is counted from the left edge of the bar, which scrolling has shifted 10 pixels
    // out of the box, and is rounded to tens. A press 10 pixels into the bar ends at 298 and one
    // at 15 pixels ends at 303; both come to 300, so the title becomes "300 wide".
    act: async () => {
      // Has to come before the handle is measured, since scrolling moves the handle.
      await page.evaluate('plan.scrollLeft = 10');
      const [x, y] = await point('#handle');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 288, y, { steps: 9 });
      await page.mouse.up();
      // The release only begins the growth, which runs for 250 ms and sets the title in its last
      // frame. Save copies the title, so a click before that would store an empty text.
      await page.waitForFunction('bar.title');
      await click('button');
    },
    steps: [expect.any(String) as never, expect.any(String) as never, 'Click on the "Save" button'],
    holds: 'saved.value',
  },
  {
    deed: 'a line that is pulled out of its box, and so taken out of the basket',
    page: `<div id="basket" style="margin-left: 300px; width: 200px; overflow: hidden; user-select: none">
        <p>Mint tea</p><p>Black tea</p></div><script>
        let line, from;
        basket.onpointerdown = event => { line = event.target; from = event.clientX };
        onpointermove = ({ clientX }) => { if (line) line.style.translate = clientX - from + 'px' };
        onpointerup = ({ clientX }) => {
          if (line && from - clientX > 150) line.remove();
          else if (line) line.style.translate = '';
          line = undefined;
        };
      </script>`,
    // The line follows the pointer 200 pixels to the left, beyond the 150 at which the page
    // removes it on release. The release is still expected to name "Mint tea", although that line
    // has left the document by then; only "Black tea" remains in the basket.
    act: async () => {
      const [x, y] = await point('p');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x - 200, y, { steps: 12 });
      await page.mouse.up();
    },
    steps: ['Click and hold on "Mint tea"', 'Release on "Mint tea"'],
    holds: 'basket.innerText',
  },
  {
    deed: 'a quick drag while text is selected',
    files: ['sortablejs/Sortable.js'],
    page: `<p id="above">Above</p>${list}<p id="below">Below</p>
      <script>new Sortable(list, { forceFallback: true, animation: 0 })</script>`,
    // The selection begins in the paragraph above the list and ends in the one below, so that
    // every row lies within it when the press comes. The fallback of the library is forced, which
    // means it follows the pointer instead of using the drag and drop of the browser.
    act: async () => {
      await page.evaluate(`getSelection().setBaseAndExtent(above.firstChild, 1, below.firstChild, 1)`);
      // No rest at the end: the release comes right after the last of the twelve moves.
      await drag('li:nth-child(4)', 'li:nth-child(2)', 0.3, 0);
    },
    steps: ['Click and hold on "= Delta"', 'Release on "= Beta"'],
    holds: order,
  },
  {
    deed: 'a drag in a dialog that lies over the page',
    files: ['sortablejs/Sortable.js'],
    page: `<p id="below" style="height: 200px; width: 250px">Below</p>
      <div style="position: fixed; top: 0; background: white">${list}</div>
      <script>new Sortable(list, { forceFallback: true, animation: 0 })</script>`,
    // The list is fixed over a tall paragraph, so there is always something of the page beneath
    // the pointer as well. The target point is that of the second row before anything has moved,
    // when it still is Beta; after the sort Delta itself lies there, yet the release is expected
    // on "= Beta".
    act: async () => {
      const [x, y] = await point('li:nth-child(2)');
      await page.mouse.move(...(await point('li:nth-child(4)')));
      await page.mouse.down();
      await page.mouse.move(x, y, { steps: 9 });
      // The library sorts in its own time after a move. Index 1 is the second place, and only when
      // Delta has arrived there does the act go on, so the release cannot overtake the sort.
      await page.waitForFunction(`list.children[1].innerText.includes('Delta')`);
      // One more small move within the same row, now that the list has been sorted.
      await page.mouse.move(x, y - 3);
      await page.mouse.up();
    },
    steps: ['Click and hold on "= Delta"', 'Release on "= Beta"'],
    holds: order,
  },
  {
    deed: 'an entry that its list takes two places up under the pointer, and then one back',
    page: `<style>li { height: 40px; width: 200px; background: #cde }</style><ol id="list"></ol><script>
        let order = ${JSON.stringify(entries)}, from, sorted;
        const rows = order.map(name => Object.assign(document.createElement('li'), { id: name, draggable: true }));
        const draw = names => names.forEach((name, at) => {
          const row = rows.find(({ id }) => id === name);
          row.innerText = at + 1 + ' ' + name;
          if (list.children[at] !== row) list.insertBefore(row, list.children[at]);
        });
        draw(order);
        list.ondragstart = ({ target }) => { from = target.id; sorted = order };
        list.ondragover = event => {
          event.preventDefault();
          const over = event.target.closest('li')?.id;
          if (!over || over === from) return;
          const place = sorted.indexOf(over);
          sorted = sorted.filter(name => name !== from).toSpliced(place, 0, from);
          draw(sorted);
        };
        list.ondrop = () => { order = sorted };
        list.ondragend = () => draw(order);
      </script>`,
    // Rows are 40 pixels high, so 80 is two places. Delta goes up over Gamma and Beta, which gives
    // Alpha, Delta, Beta, Gamma. Alpha then goes down to the third place and back by one, which
    // gives Delta, Alpha, Beta, Gamma. The releases are expected on "2 Beta" and "2 Delta": the
    // rows that had the number 2 before each drag, not the dragged row that lies under the pointer
    // at the end.
    act: async () => {
      for (const [query, ways] of [
        ['#Delta', [-80, -79]],
        ['#Alpha', [80, 40, 41]],
      ] as const) {
        // Measured anew in each round, because the first drag has already changed where the rows
        // are.
        const [x, y] = await point(query);
        await page.mouse.move(x, y);
        await page.mouse.down();
        // Each way is counted from the press and not from the previous move. The last one differs
        // by a single pixel, which gives the page another drag event over the list as it has just
        // been sorted.
        for (const way of ways) await page.mouse.move(x, y + way, { steps: 9 });
        await page.mouse.up();
      }
    },
    steps: [
      'Simulate click and hold on "4 Delta"',
      'Simulate release on "2 Beta"',
      'Simulate click and hold on "1 Alpha"',
      'Simulate release on "2 Delta"',
    ],
    holds: 'order.join()',
  },
  {
    deed: 'an entry of two lines in a tree that counts its entries anew under the pointer',
    page: `<style>td { height: 24px; padding: 0; width: 200px; background: #cde }</style>
      <table><tbody id="tree"><tr><td>goods</td></tr></tbody></table><script>
        let names = ['Bread', 'Milk', 'Apples'], held;
        const entries = Object.fromEntries(names.map(name => [name, ['{2}', name].map((text, line) => {
          const row = tree.insertRow();
          row.id = name + line;
          row.innerHTML = '<td>' + (line ? text : '<b></b> ' + text) + '</td>';
          return row;
        })]));
        const draw = () => names.forEach((name, at) => {
          entries[name][0].querySelector('b').innerHTML = at;
          tree.append(...entries[name]);
        });
        draw();
        onpointerdown = event => { event.preventDefault(); held = event.target.closest('tr').id.slice(0, -1) };
        onpointermove = event => {
          const over = event.target.closest?.('tr')?.id.slice(0, -1);
          if (!held || !over || over === held) return;
          names = names.filter(name => name !== held).toSpliced(names.indexOf(over), 0, held);
          draw();
        };
        onpointerup = () => { held = undefined };
      </script>`,
    // Each entry is two table rows, and the ids end in the number of the row, which the page cuts
    // off to get the entry. Over Milk the order becomes Bread, Apples, Milk, and over Bread it
    // becomes Apples, Bread, Milk. The first row shows the index of its entry, so the press is on
    // "2 {2}", a text that changes during the drag. The name in the second row does not change,
    // and the release is expected by it.
    act: () => drag('#Apples0', '#Bread0', 0.5),
    steps: ['Click and hold on "2 {2}"', 'Release on "Bread"'],
    holds: 'names.join()',
  },
  {
    deed: "an entry that goes down a list of the browser's own drags, and most of the way back",
    files: ['sortablejs/Sortable.js'],
    page: `${list}<script>new Sortable(list, { animation: 0 })</script>`,
    // Alpha goes to the fourth place and then back to the second. How many moves the browser
    // passes on to the page is not fixed, so the act asks the list where Alpha is instead of
    // trusting a number of steps.
    act: async () => {
      const [x, y] = await point('li');
      // Places count from 1 as in nth-child, whereas children counts from 0, hence the
      // subtraction.
      const isAt = (place: number) =>
        page.evaluate(`list.children[${place - 1}].innerText.includes('Alpha')`);
      // Both heights are taken while the list is still in its first order; during the drag the
      // same selectors would find other rows.
      const ways = await Promise.all(
        [4, 2].map(async place => [place, await point(`li:nth-child(${place})`)] as const),
      );
      await page.mouse.move(x, y);
      await page.mouse.down();
      for (const [place, [, end]] of ways) {
        // The browser tells the page of a drag only while it moves.
        for (let down = 0; !(await isAt(place)); down = 3 - down)
          await page.mouse.move(x, end + down, { steps: 9 });
      }
      // Index 1 is the way to the second place, and the 1 at the end its height. Five pixels below
      // it is still the row where Alpha now is, so the release leaves the order alone.
      await page.mouse.move(x, ways[1]![1][1] + 5);
      await page.mouse.up();
    },
    steps: ['Simulate click and hold on "= Alpha"', 'Simulate release on "= Beta"'],
    holds: order,
  },
  {
    deed: 'a slider that says how far it is pulled, and a divider that takes the pointer from the whole page',
    page: `<style>html { background: white } .pulled { pointer-events: none }
        section { position: relative; width: 300px; margin: 20px } .bar { height: 16px; background: #eee } section b { position: absolute; left: 60px; bottom: 0; width: 16px; height: 16px; background: #8cf }
        main { display: flex; height: 100px; width: 400px } main p { margin: 0; width: 100px; background: #cde } main i { width: 12px; background: #888 }</style>
      <section><span id="said">Loud 60</span><div class="bar" data-testid="slider-bar"></div><b id="knob"></b></section>
      <main><p id="side">Side</p><i id="edge"></i></main><script>
        let from;
        onpointerdown = event => {
          event.preventDefault();
          from = { event, left: event.target === edge ? side.offsetWidth : knob.offsetLeft };
          if (event.target === edge) document.body.className = 'pulled';
        };
        onpointermove = ({ clientX }) => {
          if (!from) return;
          const now = from.left + clientX - from.event.clientX;
          if (from.event.target === edge) side.style.width = now + 'px';
          else [knob.style.left, said.textContent] = [now + 'px', 'Loud ' + now];
        };
        onpointerup = () => { from = undefined; document.body.className = '' };
      </script>`,
    // Knob and divider both follow the pointer by 70 pixels. The knob begins at 60 and comes to
    // 130, so its label reads "Loud 130"; the side begins at 100 and comes to 170. While the
    // divider is held, the body takes no pointer events, so what lies under the pointer says
    // nothing of the divider; the page remembers the pressed element instead.
    act: async () => {
      // The order matters for the steps and because both drags share the one variable in which the
      // page keeps what is held.
      for (const query of ['#knob', '#edge']) {
        const [x, y] = await point(query);
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 70, y, { steps: 9 });
        await page.mouse.up();
      }
    },
    steps: [
      'Click and hold on the "knob" icon',
      'Release on "slider bar"',
      'Click and hold on "edge"',
      'Release on "edge"',
    ],
    holds: 'said.textContent + side.offsetWidth',
  },
  {
    deed: 'a column that is pulled wider over the next one, which shows its button under the pointer',
    page: `<style>div { position: absolute; display: flex; width: 200px; height: 40px; background: #cde }
        div span { flex: 1 } button { display: none; width: 60px } div:hover button { display: block }
        #edge { position: absolute; right: 0; width: 6px; height: 40px; background: #888 }</style>
      <div style="left: 200px"><span>Land</span><button>Sort</button></div>
      <div style="left: 0" id="town"><span>Town</span><i id="edge"></i></div><script>
        let from;
        edge.onpointerdown = event => {
          event.preventDefault();
          from = event.clientX - town.offsetWidth;
        };
        onpointermove = ({ clientX }) => { if (from !== undefined) town.style.width = clientX - from + 'px' };
        onpointerup = () => { from = undefined };
      </script>`,
    // The page keeps the distance between the pointer and the width of the column, so 60 pixels to
    // the right make the column 260 wide instead of 200. It then lies over the first 60 pixels of
    // its neighbour, and the release is expected on that neighbour, "Land".
    act: async () => {
      const [x, y] = await point('#edge');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x + 60, y, { steps: 9 });
      // Lets the page lay out the widened column, and show what it shows on hover, before the
      // release.
      await new Promise(resolve => setTimeout(resolve, 200));
      await page.mouse.up();
    },
    steps: ['Click and hold on the "edge" icon', 'Release on "Land"'],
    holds: 'town.offsetWidth',
  },
  {
    deed: 'either end of a range that has one field, and a photo below the layer that is pressed',
    page: `<style>section { position: relative; width: 300px; height: 120px; overflow: hidden } section * { position: absolute; inset: 0 }</style>
      <input type="range" aria-label="Hours" id="hours" max="24" style="width: 300px"><p id="said"></p>
      <section><img id="photo" width="500" height="300"><b id="layer"></b></section><script>
        const ends = [6, 18];
        let end, from, leaving;
        hours.onpointerdown = ({ offsetX }) => { clearTimeout(leaving); end = offsetX < 150 ? 0 : 1 };
        hours.oninput = () => { if (end !== undefined) ends[end] = Number(hours.value); said.textContent = ends };
        layer.onpointerdown = event => { from = event };
        onpointermove = ({ clientX }) => { if (from) photo.style.left = clientX - from.clientX + 'px' };
        onpointerup = () => { from = undefined; leaving = setTimeout(() => { end = undefined }) };
      </script>`,
    // The field is 300 pixels wide for 0 to 24. A press at 78 is left of 150 and takes the first
    // end, one at 222 the second. At 54 pixels the value is about 4, at 245 about 20, so the page
    // says "4,20". These two drags are expected as entered values, the third as a press and a
    // release on the layer that covers the photo.
    act: async () => {
      // With 0 across, this is the left edge of the field, to which the pixel offsets below are
      // added.
      const [left, top] = await point('#hours', 0);
      for (const [from, to] of [
        [78, 54],
        [222, 245],
      ] as const) {
        await page.mouse.move(left + from, top);
        await page.mouse.down();
        await page.mouse.move(left + to, top, { steps: 5 });
        await page.mouse.up();
      }
      const [x, y] = await point('#layer');
      await page.mouse.move(x, y);
      await page.mouse.down();
      // The photo follows the pointer sideways only: its left becomes -70px, and the 20 pixels
      // upwards leave no trace.
      await page.mouse.move(x - 70, y - 20, { steps: 9 });
      await page.mouse.up();
    },
    steps: [
      'Enter "4" in the "Hours" slider',
      'Enter "20" in the "Hours" slider',
      'Click and hold on "layer"',
      'Release on "layer"',
    ],
    holds: 'said.textContent + photo.style.left',
  },
  {
    deed: 'drags that are taken back: with Escape, and beside the window',
    page: `<style>p, div { position: relative; width: 120px; background: #cde } div { height: 60px }</style>
      <p id="own">Own</p><p id="card" draggable="true">Card</p><div id="bin">Bin</div><button>Save</button><script>
        let from;
        own.onpointerdown = event => { from = event; own.setPointerCapture(event.pointerId) };
        own.onpointermove = ({ clientY }) => { if (from) own.style.top = clientY - from.clientY + 'px' };
        own.onpointerup = () => { if (from) bin.append(own); from = undefined };
        onkeydown = ({ key }) => { if (key === 'Escape') from = own.style.top = '' };
        bin.ondragover = event => event.preventDefault();
        bin.ondrop = () => bin.append(card);
      </script>`,
    // Neither drag may leave a step; only the click on Save is expected, and the text of the bin
    // stays as it was. That last click also shows that steps are still noted after the two drags
    // that came to nothing.
    act: async () => {
      await page.mouse.move(...(await point('#own')));
      await page.mouse.down();
      await page.mouse.move(...(await point('#bin')), { steps: 9 });
      // Comes while the button is still down. The page empties its note of the press, so the
      // release that follows finds nothing held and does not put the paragraph into the bin.
      await page.keyboard.press('Escape');
      await page.mouse.up();
      await page.mouse.move(...(await point('#card')));
      await page.mouse.down();
      await page.mouse.move(...(await point('#bin')), { steps: 9 });
      // A negative x lies beyond the left edge of the window. The card was over the bin, which
      // accepts drops, but is let go where no element can receive it, so no drop reaches the bin.
      await page.mouse.move(-60, 90, { steps: 3 });
      await page.mouse.up();
      await click('button');
    },
    steps: ['Click on the "Save" button'],
    holds: 'bin.innerText',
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
    // Two drags whose result hangs on one particular move. In the first it is the earliest move of
    // more than 5 pixels, which fixes the direction for good; in the second it is the last one,
    // which decides whether the details are shown.
    act: async () => {
      const [x, y] = await point('#plan');
      await page.mouse.move(x, y);
      await page.mouse.down();
      // 9 across and 3 down is about 9.5 pixels, and more across than down, so the page takes the
      // drag as sideways and keeps to that. If the pointer went straight down from the press, the
      // drag would count as downwards and Plan would stay where it is.
      await page.mouse.move(x + 9, y + 3);
      await page.mouse.move(x, y + 54, { steps: 8 });
      await page.mouse.up();
      const [left, top] = await point('#edge');
      await page.mouse.move(left, top);
      await page.mouse.down();
      // Moves of 20 pixels each. Only at the last one, 100 across, does the edge jump from 100 to
      // 200 pixels. That event was still aimed at what lay there before the jump, so the page does
      // not count the pointer as on the edge, and the release shows the details. One more move at
      // the same place would hit the edge and hide them.
      await page.mouse.move(left + 100, top, { steps: 5 });
      await page.mouse.up();
    },
    steps: [
      'Click and hold on "Plan"',
      'Release on "kay"',
      'Click and hold on the "edge" icon',
      'Release on the "edge" icon',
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
    // The section has five days of 140 pixels each and is 200 high. At 0.7 of the height the top
    // is 140 pixels, which the page writes as "14:00 Dentist", in the day with index 3. The first
    // move puts a frame before all days, after which nth-child(4) would be the third day; the
    // helper has measured the target before that. An empty day has no text, so the release is
    // matched by its element only.
    act: () => drag('#plan', 'div:nth-child(4)', 0.7),
    steps: [
      'Click and hold on "9:00 Dentist"',
      expect.stringMatching(/^Release on .* <div> element/) as never,
    ],
    holds: `plan.innerText + days.indexOf(plan.parentElement)`,
  },
  {
    deed: 'a column that is dragged over another one and back, which is no press for its order',
    page: `<style>b { display: inline-block; width: 90px; padding: 8px; background: #cde; user-select: none }</style>
      <div id="heads"><b>Name</b><b>Town</b><b>Age</b></div><p id="sorted">by nothing</p><script>
        let held, hasMoved;
        heads.onpointerdown = ({ target }) => { held = target; hasMoved = false };
        onpointermove = event => {
          if (!held) return;
          hasMoved ||= Math.abs(event.movementX) > 0;
          const over = document.elementFromPoint(event.clientX, event.clientY).closest('b');
          if (!over || over === held) return;
          over[held.compareDocumentPosition(over) === Node.DOCUMENT_POSITION_FOLLOWING ? 'after' : 'before'](held);
        };
        onpointerup = () => {
          if (held && !hasMoved) sorted.innerText = 'by ' + held.innerText;
          held = undefined;
        };
      </script>`,
    // A header is 90 pixels and twice 8 of padding wide, so 110 to the right reaches Town and Name
    // changes places with it. Back at 3 pixels from the press the pointer is over Town again,
    // which restores the first order. The page has seen movement and does not sort on this
    // release, whereas the click on Age at the end has none and sorts by it.
    act: async () => {
      const [x, y] = await point('b');
      await page.mouse.move(x, y);
      await page.mouse.down();
      // Both ways count from the press. The second ends 3 pixels beside it and not on it, so press
      // and release differ in place although the order is the same as before.
      for (const way of [110, 3]) await page.mouse.move(x + way, y, { steps: 9 });
      await new Promise(resolve => setTimeout(resolve, 400));
      await page.mouse.up();
      await click('b:nth-child(3)');
    },
    steps: ['Click and hold on "Name"', 'Release on "Name"', 'Click on "Age"'],
    holds: `heads.innerText + sorted.innerText`,
  },
  {
    deed: 'quick drags of components that have no box of their own',
    page: `<style>my-card { display: contents }</style>
      <section id="list">${entries.map(name => `<my-card>${name}</my-card>`).join('')}</section><p id="moves"></p><script>
        customElements.define('my-card', class extends HTMLElement {
          connectedCallback() {
            if (this.shadowRoot) return;
            this.attachShadow({ mode: 'open' }).innerHTML =
              '<div style="width: 200px; padding: 9px; margin: 4px; background: #cde; user-select: none"><b>=</b> <slot></slot></div>';
          }
        });
        let held, start;
        const cardAt = ({ clientX, clientY }) => document.elementsFromPoint(clientX, clientY).find(each => each !== held && each.localName === 'my-card');
        const boxOf = card => card.shadowRoot.firstElementChild;
        list.onpointerdown = event => { held = event.target.closest('my-card'); start = event.clientY };
        onpointermove = event => {
          if (held) boxOf(held).style.translate = '0 ' + (event.clientY - start) + 'px';
        };
        onpointerup = event => {
          if (!held) return;
          boxOf(held).style.translate = '';
          const over = cardAt(event);
          if (over) over[held.compareDocumentPosition(over) === Node.DOCUMENT_POSITION_FOLLOWING ? 'after' : 'before'](held);
          moves.append(held.textContent + ' ');
          held = undefined;
        };
      </script>`,
    // Alpha dropped on Gamma goes after it, which gives Beta, Gamma, Alpha, Delta. In that order
    // the second card is Gamma again, and Delta coming from behind goes before it: Beta, Delta,
    // Gamma, Alpha. So both releases are expected on "Gamma". The page also notes each move, which
    // would show a drag that was carried out twice.
    act: async () => {
      for (const [from, to] of [
        [1, 3],
        [4, 2],
      ] as const) {
        // The cards themselves are laid out with display contents and have no box to measure. The
        // selector therefore goes on into the shadow root, to the box that is drawn there. Both
        // points are taken per round, as the first drop renumbers the cards.
        const end = await point(`my-card:nth-child(${to}) >>> div`, 0.4, 0.6);
        await page.mouse.move(...(await point(`my-card:nth-child(${from}) >>> div`, 0.3)));
        await page.mouse.down();
        // Only three moves and no rest, in contrast to the helper: the cards change places at the
        // release and not on the way.
        await page.mouse.move(...end, { steps: 3 });
        await page.mouse.up();
      }
    },
    steps: [
      'Click and hold on "Alpha"',
      'Release on "Gamma"',
      'Click and hold on "Delta"',
      'Release on "Gamma"',
    ],
    holds: `list.innerText + moves.innerText`,
  },
  {
    deed: 'a drag of the browser that is let go too soon to drop anything',
    page: `<ol id="list">${entries.map(name => `<li draggable="true">${name}</li>`).join('')}</ol><button>Next</button><script>
        let held;
        ondragstart = ({ target }) => { held = target };
        ondragover = event => {
          event.preventDefault();
          for (const until = performance.now() + 50; performance.now() < until; );
        };
        ondrop = event => event.target.after(held);
      </script>`,
    // The page blocks for 50 ms on each drag event, and the release is sent without waiting for
    // the moves to be answered. So the button is up before the browser has got as far as a drop.
    // The list keeps its order, and no step but the click on Next is expected.
    act: async () => {
      const end = await point('li:nth-child(3)');
      await page.mouse.move(...(await point('li')));
      await page.mouse.down();
      // Sent together on purpose. Waiting for the move first would give the browser time to tell
      // the page where the entry is, and the drop could succeed.
      await Promise.all([page.mouse.move(...end, { steps: 2 }), page.mouse.up()]);
      await click('button');
    },
    steps: ['Click on the "Next" button'],
    holds: 'list.innerText',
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
    // The list is 300 pixels high and scrolls by 12 every 20 ms while the pointer is held below
    // 260; 0.95 of the height is 285. The quick drag leaves hardly time for that, while a rest of
    // 300 ms allows about 15 rounds or 180 pixels, more than four fields. Which field is hit
    // depends on these timers, so the steps match any number.
    act: async () => {
      await drag('#tool', '#list', 0.95, 0);
      await drag('#tool', '#list', 0.95, 300);
    },
    steps: [1, 2].flatMap(() => [
      'Click and hold on "New"',
      expect.stringMatching(/^Release on "Field \d+"$/) as never,
    ]),
    holds: `list.innerText`,
  },
  {
    deed: 'an entry is moved far from the edges of a list that scrolls by itself near them',
    page: `<style>#list { position: absolute; left: 200px; top: 0; width: 300px; height: 400px; overflow: auto }
        p { height: 40px; margin: 0; background: #eef } #list::after { content: ''; display: block; height: 400px }</style>
      <div id="list">${Array.from({ length: 14 }, (_, at) => `<p>Task ${at + 1}</p>`).join('')}</div><script>
        let held, at;
        list.onpointerdown = event => { event.preventDefault(); held = event.target.closest('p'); at = event };
        onpointermove = event => { if (held) at = event };
        setInterval(() => { if (held && at.clientY > 320) list.scrollTop += 12 }, 16);
        onpointerup = ({ clientX, clientY }) => {
          const over = held && document.elementFromPoint(clientX, clientY).closest('p');
          if (over && over !== held) over.before(held);
          held = undefined;
        };
      </script>`,
    // At a scroll position of 300, Task 13 has its middle at 200 and Task 9 at 40 pixels. Both are
    // well above 320, where the page would begin to scroll by itself, so nothing shifts under the
    // pointer, and Task 13 is put before Task 9.
    act: async () => {
      // Without this Task 13 would begin at 480, below the visible 400 pixels, and Task 9 would
      // lie in the strip that scrolls.
      await page.evaluate('list.scrollTop = 300');
      await drag('p:nth-child(13)', 'p:nth-child(9)', 0.5, 0);
    },
    steps: ['Click and hold on "Task 13"', 'Release on "Task 9"'],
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
    // The page writes a 2 for a release within 300 ms of the press and a 1 for a later one, each
    // as a further digit. First the flick and then the slow pull therefore make 21; a change of
    // pace in either would show in its digit.
    act: async () => {
      for (const restMs of [0, 400]) {
        const [x, y] = await point('#slide');
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 60, y, { steps: 3 });
        await new Promise(resolve => setTimeout(resolve, restMs));
        await page.mouse.up();
      }
      // The middle of the knob, around which the circle is drawn. The press is 30 pixels beside
      // it, within the knob's radius of 40.
      const [x, y] = await point('#knob');
      await page.mouse.move(x + 30, y);
      await page.mouse.down();
      // Moves in steps of 0.25 radians up to 5, on a spiral that widens from 30 to 55 pixels. The
      // steps are far below half a turn, so the page can add up the differences even where the
      // angle jumps from plus to minus. The total of 5 is read as 10 after doubling and rounding.
      // The spiral ends about 53 pixels above the middle, outside the knob and on the slide, hence
      // a release on "Slide".
      for (let turn = 0; turn <= 5; turn += 0.25)
        await page.mouse.move(x + (30 + turn * 5) * Math.cos(turn), y + (30 + turn * 5) * Math.sin(turn));
      await page.mouse.up();
    },
    steps: [
      'Click and hold on "Slide"',
      'Release on "Slide"',
      'Click and hold on "Slide"',
      'Release on "Slide"',
      'Click and hold on "knob"',
      'Release on "Slide"',
    ],
    holds: `shown + ' ' + Math.round(turned * 2)`,
  },
  {
    deed: 'a gallery that goes on with the speed of the pointer, and an entry that each way to the side takes one level deeper',
    page: `<style>div { position: relative; width: 400px; height: 90px; overflow: hidden } div > * { position: absolute; inset: 0; background: #eee }
        #strip { display: flex; width: 1200px } b { flex: 1; border: 1px solid } li { width: 300px; user-select: none }</style>
      <div><i aria-label="Album"></i><p id="strip"><b>Sea</b><b>Dunes</b><b>Mill</b></p></div>
      <ul><li>Bikes</li><li>Repairs</li><li id="entry">Bells</li></ul><script>
        let shown = 0, aside, from, way;
        const lay = x => { strip.style.left = x + 'px' };
        strip.onpointerdown = entry.onpointerdown = event => {
          event.preventDefault();
          strip.style.transition = 'none';
          aside = 0;
          from = event;
          way = [event];
        };
        onpointermove = event => {
          if (!from) return;
          const [across, down] = [event.clientX - way.at(-1).clientX, event.clientY - way.at(-1).clientY];
          way.push(event);
          if (from.target !== entry) return lay(event.clientX - from.clientX - shown * 400);
          const before = entry.previousElementSibling;
          aside = Math.abs(across) > Math.abs(down) ? aside + across : 0;
          if (before && !aside && event.clientY < before.getBoundingClientRect().bottom) before.before(entry);
          if (aside >= 20) { before?.append(entry); aside = 0 }
        };
        onpointerup = event => {
          if (from?.target.closest('p')) {
            const { clientX } = way.find(({ timeStamp }) => timeStamp > event.timeStamp - 100) ?? event;
            const gone = event.clientX - from.clientX;
            if (Math.abs(event.clientX - clientX) > 40 || Math.abs(gone) > 200) shown -= Math.sign(gone);
            strip.style.transition = 'left 0.2s';
            lay(-shown * 400);
          }
          from = undefined;
        };
      </script>`,
    // The page judges a pull by the pointer's last 100 ms, so the moves have to come at a steady
    // pace whatever the page is doing. That is why this act has a way of pulling of its own.
    act: async () => {
      // Every way is a distance across, a distance down and the number of moves it is split into,
      // 15 ms apart. Unlike in the other acts, ways follow one another: each begins where the one
      // before ended.
      const pull = async (selector: string, ...ways: readonly [x: number, y: number, moves: number][]) => {
        let [x, y] = await point(selector);
        await page.mouse.move(x, y);
        // A hand does not wait for a busy page.
        const heard = [page.mouse.down()];
        for (const [across, down, moves] of ways)
          for (let move = 0; move < moves; move++) {
            x += across / moves;
            y += down / moves;
            // Not awaited, only collected, so a slow answer cannot stretch the time between two
            // moves.
            heard.push(page.mouse.move(x, y));
            await new Promise(resolve => setTimeout(resolve, 15));
          }
        // Only here are the answers waited for, including that to the release, so a move that
        // failed is noticed and the next pull does not begin early.
        await Promise.all([...heard, page.mouse.up()]);
        // The strip slides to its place for 0.2 seconds after a release. The next pull measures
        // its starting point, which would be wrong while the pictures still move.
        await page.waitForFunction('!document.getAnimations().length');
      };
      // 180 pixels in 6 moves are fast enough for the page to turn to the next picture: more than
      // 40 pixels fall within the last 100 ms.
      await pull('b', [-180, 0, 6]);
      // The slow one: under 2 pixels per move, so roughly 12 in the last 100 ms, and 90 in all is
      // less than the 200 that would turn the picture without speed. Dunes slides back, which is
      // why it is pressed twice in the expected steps.
      await pull('b:nth-child(2)', [-90, 0, 50]);
      await pull('b:nth-child(2)', [-180, 0, 6]);
      // The other way, from the third picture back to the second. After the four pulls the counter
      // of the page stands at 1.
      await pull('b:nth-child(3)', [180, 0, 6]);
      // 20 pixels up put Bells before Repairs. The 30 to the side then add up in moves of 3.75
      // until they pass 20, once, and Bells goes into Bikes one level deeper; the remaining 7.5
      // are too few for another level.
      await pull('#entry', [0, -20, 4], [30, 0, 8]);
    },
    steps: [
      ...['Sea', 'Dunes', 'Dunes', 'Mill'].flatMap(picture => [
        `Click and hold on "${picture}"`,
        'Release on "Album"',
      ]),
      'Click and hold on "Bells"',
      'Release on "Repairs"',
    ],
    holds: `shown + document.querySelector('ul').innerHTML`,
  },
  {
    deed: 'a photo that rests before it is let go, and would glide on',
    page: `<style>div { position: relative; width: 400px; height: 300px; overflow: hidden } div > * { position: absolute; inset: 0 }</style>
      <div><b class="back" style="background: #234"></b><img id="photo" alt="Mill" style="width: 600px; height: 400px"></div><script>
        let from, way;
        photo.onpointerdown = event => { event.preventDefault(); from = event.clientX - photo.offsetLeft; way = [event] };
        const lay = x => { photo.style.left = x + 'px' };
        onpointermove = event => { if (way) { way.push(event); lay(event.clientX - from) } };
        onpointerup = event => {
          const { clientX } = way.findLast(({ timeStamp }) => timeStamp < event.timeStamp - 50) ?? way[0];
          lay(photo.offsetLeft + 2 * (event.clientX - clientX));
          way = undefined;
        };
      </script>`,
    // On release the page adds twice the way of the last 50 ms or so. After the rest there is
    // none, and the photo stays at -90. Released at once it would glide on to the left, so the
    // rest must not be lost between press and release.
    act: async () => {
      // The back has the size of the visible box, whereas the photo is larger and partly cut off.
      // The press still lands on the photo, which lies on top.
      const [x, y] = await point('.back');
      await page.mouse.move(x, y);
      await page.mouse.down();
      await page.mouse.move(x - 90, y - 10, { steps: 9 });
      await new Promise(resolve => setTimeout(resolve, 150));
      await page.mouse.up();
    },
    steps: ['Click and hold on the picture', 'Release on the picture'],
    holds: 'Math.round(photo.offsetLeft / 4)',
  },
  {
    deed: 'one handle of a range and then the other, which show how far they are under the pointer',
    page: `<style>.range { position: relative; width: 300px; height: 20px; margin: 40px; background: #ddd } .handle { position: absolute; width: 16px; height: 16px; background: #36c }</style>
      <p>Table</p><p>Price</p><div class="range"><div class="handle" role="slider" tabindex="0"></div><div class="handle" role="slider" tabindex="0"></div></div>
      <p>Pack it well.</p><script>
        const range = document.querySelector('.range');
        const values = [5, 25];
        const draw = isNear => [...range.children].forEach((handle, at) => {
          handle.style.left = values[at] * 6 + 'px';
          handle.innerHTML = isNear ? '<span>' + values[at] + '</span>' : '';
        });
        draw();
        range.onmouseenter = () => draw(true);
        range.onmouseleave = () => draw();
        onpointerdown = ({ target, clientX: from }) => {
          const at = [...range.children].indexOf(target.closest('.handle'));
          const before = values[at];
          onpointermove = ({ clientX }) => { values[at] = before + Math.round((clientX - from) / 6); draw(true); };
        };
        onpointerup = () => { onpointermove = null; };
      </script>`,
    // A value is worth 6 pixels. The first handle goes 42 to the right, from 5 to 12, and the
    // second 30 to the left, from 25 to 20, so the values end as "12,20". The numbers appear only
    // while the pointer is over the range, and the second handle is expected to be named by the 12
    // that the first one then shows.
    act: async () => {
      for (const [nth, way] of [
        [1, 42],
        [2, -30],
      ]) {
        const [x, y] = await point(`.handle:nth-child(${nth})`);
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + way!, y, { steps: 6 });
        await page.mouse.up();
      }
    },
    steps: [
      'Click and hold on the "Price" slider',
      'Release on the "Price" slider',
      'Click and hold on the slider beside "12"',
      'Release on the slider beside "12"',
    ],
    holds: 'values.join()',
  },
  {
    deed: 'the corner of a card that glides to its place when the page comes, and shows it under the pointer',
    page: `<style>#card { position: absolute; left: 0; top: 0; width: 200px; height: 80px; background: #cde; transition: top 0.4s } i { position: absolute; right: 0; bottom: 0; width: 20px; height: 20px; background: #246; cursor: se-resize }
        #card:not(.over) i { display: none }</style><div id="card">Sales <i></i></div><script>
        onload = () => { card.style.top = '200px' };
        card.onmouseover = () => { card.className = 'over' };
        card.onmouseout = () => { card.className = '' };
        let from;
        document.querySelector('i').onpointerdown = event => { event.preventDefault(); from = event.clientX };
        onpointermove = ({ clientX }) => { if (from) card.style.width = 200 + clientX - from + 'px' };
        onpointerup = () => { from = undefined };
      </script>`,
    // The corner can be found only in this order: the card has to be at rest, then the pointer has
    // to be over it, and only then is the corner displayed and has a place. Pulled 80 pixels, the
    // card becomes 280px wide.
    act: async () => {
      // The card glides for 0.4 seconds after the page has loaded; a point measured on the way
      // would miss it.
      await page.waitForFunction('card.offsetTop === 200');
      // Gives the card the class without which its corner is not displayed.
      await page.mouse.move(...(await point('#card')), { steps: 2 });
      const [x, y] = await point('i');
      await page.mouse.move(x, y, { steps: 2 });
      await page.mouse.down();
      await page.mouse.move(x + 80, y, { steps: 9 });
      await page.mouse.up();
    },
    steps: ['Click and hold on', 'Release on'].map(deed => `${deed} the bottom right corner of "Sales"`),
    holds: 'card.style.width',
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
    // Every part depends on time. The button tells a hold from a press at 600 ms, Late moves only
    // if it was held for 300 ms first, and Soon only if it was not. All being well, the result
    // reads "held40px40px71", whose last two digits come from the drawing.
    act: async () => {
      await click('button', { heldMs: 900 });
      // Presses 0.2 across, 18 pixels into a box of 90, so that 40 pixels further the pointer is
      // still within it even before the box has followed. The time is spent before the first move,
      // because that move stops the timer of the page and settles which kind of drag it is.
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
      // Three points that make a V: top left, bottom middle, top right. The page notes the height
      // in units of 20 pixels; on a canvas of 150 that is 7 at the lowest point and 1 at the end.
      // A drawing cut down to its first and last points would lose the 7.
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
      'Click and hold on "Late"',
      'Release on "Late"',
      'Click and hold on "Soon"',
      'Release on "Soon"',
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
    // The press is on the text field and not on the bare node, yet it is the node that should
    // travel 160 by 90 pixels from where it was added, at 100 and 60. The expression reads the
    // node's offsets, not the field.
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
    // The box hangs at the pointer without any button being held, so what looks like a drag is
    // expected as a key press and two clicks. The first click notes its place in tens of pixels,
    // 24 and 24; the second ends the line on the circle within 4 pixels and is noted as "closed".
    act: async () => {
      // Must come before the key: the page hangs the new box at the last known place of the
      // pointer, which does not exist until there was a move over the board.
      await page.mouse.move(...(await point('#ground', 0.2, 0.2)));
      await page.keyboard.press('v');
      // The box follows and lies under the pointer at the click. The expected step names the
      // ground beneath it all the same.
      await page.mouse.move(...(await point('#ground', 0.4, 0.8)), { steps: 4 });
      await page.mouse.click(...(await point('#ground', 0.4, 0.8)));
      await page.mouse.move(...(await point('#first')), { steps: 9 });
      await click('#first');
    },
    steps: ['Press v', 'Click on "ground"', 'Click on the "first" icon'],
    holds: 'said.join()',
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
    // The page refuses a drag that was begun within half a pixel of the middle of the box, which
    // is how it tells a hand from a script. The box is as wide as the page and its word stands at
    // the left, so a press on the word is far from that middle.
    act: () => drag('b', 'p', 0.6),
    steps: ['Simulate click and hold on "Box"', 'Simulate release on "Shelf"'],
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
    // As soon as the drag enters the shelf, the page lays a mark over it, and from then on the
    // mark is what the pointer hits. The drop bubbles up to the shelf, which takes the mark away
    // again, so the release is expected on "Shelf" and not on an element that is gone.
    act: () => drag('b', 'p', 0.6),
    steps: ['Simulate click and hold on "Box"', 'Simulate release on "Shelf"'],
    holds: 'shelf.innerText',
  },
  {
    deed: 'a number that goes on counting for as long as its button is held',
    page: `<p><input aria-label="Guests" value="2"> <button>+</button></p><output id="sum"></output><script>
        const [field, more] = document.querySelectorAll('input, button');
        let timer;
        const count = () => { field.value++; sum.value = field.value };
        more.onpointerdown = () => { timer = setInterval(count, 30) };
        onpointerup = () => clearInterval(timer);
        field.onchange = () => { sum.value = field.value };
      </script>`,
    // Held for 600 ms with a count every 30, the button adds about 20 to the 2, but the exact
    // number varies from run to run. So the steps match any number entered in the field, and the
    // key after it makes the field report its change, from which the page takes the sum.
    act: () => click('button', { heldMs: 600 }),
    steps: [
      expect.stringMatching(/^Enter "\d+" in the "Guests" text field$/) as never,
      'Press [TAB] in the "Guests" text field',
    ],
    holds: 'sum.value',
  },
  {
    deed: 'a drag to what is in a tab, which opens when something rests on it',
    page: `<b draggable="true">Invoice</b> <i>Today</i> <i>Archive</i> <p id="shelf">Today:</p><script>
        for (const tab of document.querySelectorAll('i')) {
          let timer;
          tab.ondragenter = () => { timer = setTimeout(() => { shelf.innerText = tab.innerText + ':' }, 500) };
          tab.ondragleave = () => clearTimeout(timer);
        }
        shelf.ondragover = event => event.preventDefault();
        shelf.ondrop = () => shelf.append(document.querySelector('b'));
      </script>`,
    // The drag has a stop on its way that matters: without the rest on the tab the shelf would
    // still be that of Today. It is expected as a hover between the press and the release.
    act: async () => {
      await page.mouse.move(...(await point('b')));
      await page.mouse.down();
      await page.mouse.move(...(await point('i + i')), { steps: 9 });
      // The tab opens after 500 ms and forgets about it if the pointer leaves sooner. Waiting for
      // the text of the shelf makes sure that the drop goes to Archive.
      await page.waitForFunction(`shelf.innerText === 'Archive:'`);
      await page.mouse.move(...(await point('p')), { steps: 9 });
      await page.mouse.up();
    },
    steps: ['Simulate click and hold on "Invoice"', 'Hover over "Archive"', 'Simulate release on "Archive"'],
    holds: 'shelf.innerText',
  },
  {
    deed: 'a number that is pulled larger, for which the page locks the pointer',
    page: `<b>100</b><script>
        const number = document.querySelector('b');
        number.onpointerdown = () => number.requestPointerLock();
        onpointermove = ({ buttons, movementX }) => { if (buttons) number.innerText = Number(number.innerText) + movementX };
        onpointerup = () => document.exitPointerLock();
      </script>`,
    // With the pointer locked, its place no longer tells how far it was pulled; the page adds up
    // the movement of each event instead, here on top of 100.
    act: async () => {
      const [x, y] = await point('b');
      await page.mouse.move(x, y);
      await page.mouse.down();
      // The lock is granted some time after it was asked for at the press. Moves made before that
      // would not yet be moves of a locked pointer.
      await page.waitForFunction('document.pointerLockElement');
      await page.mouse.move(x + 60, y, { steps: 6 });
      await page.mouse.up();
    },
    steps: ['Click and hold on "100"', 'Release on "100"'],
    holds: `document.querySelector('b').innerText`,
  },
  {
    deed: 'a drag by its handle alone, in a list that sorts itself under the pointer and draws all of its rows anew',
    page: `<style>p { margin: 4px; padding: 8px; width: 200px; background: #cde }</style><section></section><script>
        const rows = ['Alpha', 'Beta', 'Gamma', 'Delta'], list = document.querySelector('section');
        let isByHandle, dragged;
        const draw = () => { list.innerHTML = rows.map(row => '<p draggable="true">' + row + ' <i>=</i></p>').join('') };
        list.onpointerdown = ({ target }) => { isByHandle = target.localName === 'i' };
        list.ondragstart = event => {
          if (!isByHandle) event.preventDefault();
          dragged = event.target.firstChild.data.trim();
        };
        list.ondragover = event => {
          event.preventDefault();
          const over = event.target.closest('p')?.firstChild.data.trim();
          if (!over || over === dragged) return;
          const place = rows.indexOf(over);
          rows.splice(rows.indexOf(dragged), 1);
          rows.splice(place, 0, dragged);
          draw();
        };
        draw();
      </script>`,
    // Over Gamma and then Beta, Delta moves up to the second place: Alpha, Delta, Beta, Gamma.
    // Each change writes the whole list anew, so neither the pressed handle nor the row it was in
    // is in the document any more when the drag ends.
    act: async () => {
      await drag('p:nth-child(4) i', 'p:nth-child(2)', 0.5);
      // A plain move with no button down, after the drag is over; it is expected to add no step.
      await page.mouse.move(...(await point('p')));
    },
    steps: ['Simulate click and hold on "Delta ="', 'Simulate release on "Beta ="'],
    holds: 'list.innerText',
  },
  {
    deed: 'a component by a handle in it, which looks otherwise as long as it is held',
    files: ['sortablejs/Sortable.js'],
    page: `<style>list-row { display: block }</style>
      <section id="list">${entries.map(name => `<list-row label="${name}"></list-row>`).join('')}</section><script>
        customElements.define('list-row', class extends HTMLElement {
          constructor() {
            super();
            const name = this.getAttribute('label');
            this.attachShadow({ mode: 'open' }).innerHTML = '<i>=</i> ' + name;
          }
        });
        new Sortable(list, { handle: 'i', animation: 0, chosenClass: 'held' });
      </script>`,
    // The handle is inside the shadow root of the row, so the selector has to reach into it, while
    // the target is the row itself. The name is drawn there too, and the order is therefore read
    // from the label attributes.
    act: () => drag('list-row:nth-child(4) >>> i', 'list-row:nth-child(3)', 0.3),
    steps: ['Simulate click and hold on "Delta"', 'Simulate release on "Gamma"'],
    holds: `[...list.children].map(row => row.getAttribute('label')).join()`,
  },
  {
    deed: 'what the browser would drag away, and the page pulls by itself: the edge of a head, and a link',
    page: `<style>b { position: relative; display: inline-block; width: 100px; background: #cde } i { position: absolute; right: 0; width: 9px; height: 18px }</style>
      <b draggable="true">Name<i></i></b><p><a href="#photo" style="position: relative">Photo</a></p><script>
        const [head, edge, photo] = document.querySelectorAll('b, i, a');
        let from;
        onpointerdown = event => { from = event };
        ondragstart = event => event.preventDefault();
        onpointermove = ({ clientX }) => {
          if (from?.target === edge) head.style.width = 100 + clientX - from.clientX + 'px';
          if (from?.target === photo) photo.style.left = clientX - from.clientX + 'px';
        };
        onpointerup = () => { from = undefined };
      </script>`,
    // A draggable head and a link are both things that the browser would drag by itself. The page
    // prevents that at the start, so pointer moves go on arriving, and the steps are those of an
    // ordinary drag. The head becomes 160px wide and the link is shifted by 60px.
    act: async () => {
      for (const each of ['i', 'a']) {
        const [x, y] = await point(each);
        await page.mouse.move(x, y);
        await page.mouse.down();
        await page.mouse.move(x + 60, y, { steps: 12 });
        await page.mouse.up();
      }
    },
    steps: [
      'Click and hold on the icon beside "Name Photo"',
      'Release on the icon beside "Name Photo"',
      'Click and hold on the link "Photo"',
      'Release on the link "Photo"',
    ],
    holds: 'head.style.width + photo.style.left',
  },
  {
    deed: 'a text field by its corner',
    page: '<textarea aria-label="Note" style="width: 200px; height: 60px"></textarea>',
    // The browser resizes the field by itself and the page has no script for it, so the only trace
    // is the size that it writes into the field's inline style.
    act: async () => {
      // The corner for resizing is no element that a selector could find, so its place is worked
      // out from the box of the field, 4 pixels in from the right and from the bottom. From there
      // the pointer travels 64 by 44 pixels.
      const { x, y, width, height } = (await (await page.waitForSelector('textarea'))!.boundingBox())!;
      await page.mouse.move(x + width - 4, y + height - 4);
      await page.mouse.down();
      await page.mouse.move(x + width + 60, y + height + 40, { steps: 6 });
      await page.mouse.up();
    },
    steps: ['Click and hold on the "Note" text field', 'Release on the "Note" text field'],
    holds: `document.querySelector('textarea').style.cssText`,
  },
  {
    deed: 'a knob that is turned from between two pixels, as fine screens tell them',
    page: `<div id="knob" role="slider" aria-label="Volume" style="width: 40px; height: 40px; background: #cde"></div>
      <output id="volume"></output><script>
        let from;
        knob.onpointerdown = event => {
          knob.setPointerCapture(event.pointerId);
          from = event.clientY;
        };
        knob.onpointermove = ({ buttons, clientY }) => {
          if (buttons) volume.value = clientY - from;
        };
      </script>`,
    // The press is half a pixel lower than the point from which the way is counted, so the
    // difference is 49.5 and not 50. Rounding either end would show in the volume. The pointer
    // also leaves the knob, which is 40 pixels high, and the page keeps hearing of it through the
    // capture.
    act: async () => {
      const [x, y] = await point('#knob');
      await page.mouse.move(x, y + 0.5);
      await page.mouse.down();
      await page.mouse.move(x, y + 50, { steps: 9 });
      await page.mouse.up();
    },
    steps: ['Click and hold on the "Volume" slider', 'Release on the "Volume" slider'],
    holds: 'volume.value',
  },
  {
    deed: 'the handle and the bin that lie over a frame, which hears of their release',
    page: `<iframe id="sheet" srcdoc="<p>Alpha</p><p>Beta</p><p>Gamma</p>"></iframe>
      <div id="tools" style="position: absolute; top: 20px; left: 160px"><b id="grip">Move</b> <button id="bin">Delete</button></div><script>
        let isHeld = false;
        const first = () => sheet.contentDocument.querySelector('p');
        grip.onmousedown = event => {
          event.preventDefault();
          isHeld = true;
        };
        bin.onmousedown = () => {
          first().remove();
          tools.hidden = true;
        };
        sheet.onload = () => sheet.contentDocument.addEventListener('mouseup', ({ target }) => {
          if (isHeld) target.after(first());
          isHeld = false;
        });
      </script>`,
    // The press is in the page and the release in the frame above which the tools lie, so a change
    // of frame is expected between the two. The release puts Alpha after Beta.
    act: async () => {
      const [x, y] = await point('iframe');
      await page.mouse.move(...(await point('#grip')));
      await page.mouse.down();
      await page.mouse.move(x, y - 15, { steps: 9 });
      await page.mouse.up();
      // The button acts on the press and hides itself with it, so the end of this click finds no
      // button any more. The first paragraph is Beta by now, and it is the one removed; Alpha and
      // Gamma remain. Nothing is held at that time, so the frame does not reorder anything.
      await click('#bin');
    },
    steps: [
      'Click and hold on "Move"',
      'Switch context to the "sheet" frame',
      'Release on "Beta"',
      'Switch context to the root frame',
      'Click on the "Delete" button',
    ],
    holds: 'sheet.contentDocument.body.innerText',
  },
  {
    deed: 'an entry out of its frame, which keeps the pointer',
    page: `<iframe id="sheet" srcdoc="<p>Alpha</p><p>Beta</p><p>Gamma</p>"></iframe> <button id="bin">Bin</button><script>
        sheet.onload = () => {
          const { body } = sheet.contentDocument;
          let held;
          body.onpointerdown = event => {
            event.preventDefault();
            held = event.target;
          };
          body.onpointerup = ({ clientX, clientY }) => {
            const { left, top } = sheet.getBoundingClientRect();
            if (document.elementFromPoint(clientX + left + 2, clientY + top + 2) === bin) held.remove();
          };
        };
      </script>`,
    // The frame goes on hearing of the pointer after it has left, with places counted from its own
    // corner. The page adds the place of the frame and 2 pixels for its border to find out that
    // the release was on the bin, and removes Beta.
    act: async () => {
      const [x, y] = await point('iframe', 0.1);
      // A move over the bin before anything is pressed, which is expected to leave no step. It is
      // measured again later for the release.
      await page.mouse.move(...(await point('#bin')));
      await page.mouse.move(x, y - 15, { steps: 9 });
      await page.mouse.down();
      await page.mouse.move(...(await point('#bin')), { steps: 9 });
      await page.mouse.up();
    },
    steps: [
      'Switch context to the "sheet" frame',
      'Click and hold on "Beta"',
      'Switch context to the root frame',
      'Release on the "Bin" button',
    ],
    holds: 'sheet.contentDocument.body.innerText',
  },
  {
    deed: 'a name that is signed on a sheet of several layers, and a box that is pulled larger by its corner',
    page: `<style>.sheet > * { position: absolute; inset: 0; margin: 0 } .signing #ink { pointer-events: none }
        #box, #corner { position: absolute; background: #cde } #box { left: 20px; top: 240px; width: 100px; height: 60px }
        #corner { left: 118px; top: 298px; width: 8px; height: 8px; background: #369 }</style>
      <div class="sheet" style="position: relative; width: 400px; height: 200px"><p>Signed by</p><div id="ink"></div></div>
      <section><div id="box"></div></section><aside><i id="corner"></i></aside><script>
        const sheet = document.querySelector('.sheet'), line = [];
        let isPulled = false;
        onpointerdown = event => {
          event.preventDefault();
          isPulled = event.target === corner;
          if (event.target === ink) sheet.classList.add('signing');
        };
        onpointermove = ({ clientX, clientY }) => {
          if (sheet.classList.contains('signing')) line.push(clientY);
          if (isPulled) box.style.width = clientX - 20 + 'px', box.style.height = clientY - 240 + 'px';
        };
        onpointerup = () => { isPulled = false; sheet.classList.remove('signing') };
      </script>`,
    // Signing switches off pointer events for the ink, so the release no longer hits the layer
    // that was pressed. The corner is no child of the box that it resizes. The steps are therefore
    // matched by their beginnings only, and the result tells whether the whole way counted.
    act: async () => {
      // Goes through all points given, with the button down from the first to the last and a short
      // rest before it is let go. It needs at least one point.
      const way = async (...points: [number, number][]) => {
        await page.mouse.move(...points[0]!);
        await page.mouse.down();
        for (const to of points.slice(1)) await page.mouse.move(...to, { steps: 12 });
        await new Promise(resolve => setTimeout(resolve, 150));
        await page.mouse.up();
      };
      // The way rises to 75 and falls to 115 before it ends at its first height of 100. The result
      // asks for heights below 80 and above 110, which a straight line from the first to the last
      // point would not have.
      await way([50, 100], [100, 75], [150, 115], [250, 100]);
      // The corner covers 118 to 126 across and 298 to 306 down, so the press is on it. At 200 and
      // 360 the box is 180 by 120 pixels; a quarter of its width, 45, is compared, which forgives
      // a pixel or so.
      await way([123, 303], [200, 360]);
    },
    steps: [
      expect.stringMatching(/^Click and hold on /) as never,
      expect.stringMatching(/^Release on /) as never,
      expect.stringMatching(/^Click and hold on /) as never,
      expect.stringMatching(/^Release on /) as never,
    ],
    holds: `[Math.min(...line) < 80, Math.max(...line) > 110, Math.round(box.offsetWidth / 4)].join()`,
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
    // The text travels as data of the drag, set at its start in the page and read at the drop in
    // the frame, as the frame has its own document. The change of frame is expected between press
    // and release, and the sheet takes in the word "Box".
    act: () => drag('b', 'iframe', 0.6),
    steps: [
      'Simulate click and hold on "Box"',
      'Switch context to the "sheet" frame',
      'Simulate release on "Sheet"',
    ],
    holds: 'sheet.contentDocument.body.innerText',
  },
];

// Hands over the table and takes the tools of the current visitor into the variables above, on
// which all acts rely. The parentheses are needed: without them the brace would open a block
// instead of an assignment.
playVisits(visits, visitor => {
  ({ page, point, click } = visitor);
});
