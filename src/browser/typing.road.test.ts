/*
 * Plays small web pages in a browser and states which written steps are expected of each. An entry
 * carries the HTML of its page, an act that drives mouse and keyboard, the step texts, and an
 * expression named holds that reads state of the page. The whole list goes to playVisits with a
 * callback that fills three module variables; the acts and the key helpers read these when they
 * run, so the callback has to come first. Many acts wait between keys, because their pages answer
 * through timers, animation frames or requests, and a key that came too early would do something
 * else.
 */
import { expect } from 'vitest';
import type { Visitor } from './testing/visitor.ts';
import { playVisits, type Visit } from './testing/visits.ts';

/**
 * These three stay undefined until the callback at the bottom assigns them. The acts close over
 * the variables and not over values, so the list below can be built before a browser page exists,
 * and a later assignment reaches all of them.
 */
let page: Visitor['page'];
let click: Visitor['click'];
let point: Visitor['point'];

/**
 * Takes names of keys such as 'Enter' or 'ArrowDown', not text; words go through
 * page.keyboard.type. The parameter type is derived from press itself, so a misspelt key name
 * fails at compile time.
 */
const keys = async (...names: Parameters<Visitor['page']['keyboard']['press']>[0][]) => {
  // One press is awaited before the next begins, so the page gets the keys in the given order,
  // each with its down and its up.
  for (const name of names) await page.keyboard.press(name);
};

/** As with an input method: nobody hears of a key. */
async function compose(text: string): Promise<void> {
  // The keyboard of the page would send key events, so the text goes through the DevTools protocol
  // instead.
  const session = await page.createCDPSession();
  // Opens a composition with one provisional character and the caret behind it, hence the 1 for
  // both ends of the selection.
  await session.send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 });
  // Commits the final text in place of the provisional character, which is why a step further down
  // shows 日本 and no に.
  await session.send('Input.insertText', { text });
}

/**
 * Control stays down over all of the names: withCtrl('a', 'c') selects everything and copies it
 * within a single hold. Other modifiers have to be held by the act itself.
 */
async function withCtrl(...names: Parameters<typeof keys>): Promise<void> {
  await page.keyboard.down('Control');
  await keys(...names);
  await page.keyboard.up('Control');
}

/**
 * Shared by four of the pages. Its id makes it reachable as the global text in their scripts and
 * in the holds expressions. The acts rely on the wording and the order: "sleeps", "quick" and
 * "end" occur once each, and the second and the last paragraph are addressed by position.
 */
const text = `<div id="text" contenteditable><p>The quick fox jumps.</p><p>Another fox sleeps.</p><p>The end.</p></div>`;

/**
 * A step is an exact sentence, or a matcher where just a part of it is fixed; the cast to never
 * lets a matcher stand where a string is expected. "Enter" steps give the whole value that a field
 * ends up with, not merely the keys: typing "teen" behind "At six" is expected as "At sixteen".
 * "Press" steps give the keys, with names such as [ENTER] in brackets.
 */
const visits: Visit[] = [
  {
    deed: 'a suggestion that is taken from among the lines of a new text',
    page: `<div contenteditable aria-label="Code" aria-autocomplete="list" style="min-height: 60px"></div><script>
        const code = document.querySelector('div');
        let timer, isOpen = false;
        code.oninput = () => {
          clearTimeout(timer);
          isOpen = false;
          timer = setTimeout(() => { isOpen = code.innerText.endsWith('amo') }, 150);
        };
        code.onkeydown = event => {
          if (event.key !== 'Enter' || !isOpen) return;
          event.preventDefault();
          document.execCommand('insertText', false, 'unt');
        };
      </script>`,
    // The page completes "amo" to "amount" on Enter, but not before its suggestion has opened, so
    // the text ends as "amount * 2" although "unt" was never typed.
    act: async () => {
      await click('div');
      await page.keyboard.type('amo');
      // The suggestion opens 150 ms after the last input. Half a second leaves room for that; an
      // Enter before it would pass through the page's handler and break the line.
      await new Promise(resolve => setTimeout(resolve, 500));
      await keys('Enter');
      await page.keyboard.type(' * 2');
    },
    steps: [
      expect.stringMatching(/^Click on the "Code" /) as never,
      expect.stringMatching(/^Enter "amo \* 2" in /) as never,
    ],
    holds: 'code.innerText',
  },
  {
    deed: 'a list that somebody walks through with the arrows, and a slider that shows how far it is in its label',
    page: `<label>Room <select><option>Hall<option>Study<option>Attic<option>Cellar</select></label>
      <label>Light: <output id="light">50</output> <input type="range" oninput="light.value = value"></label>`,
    // Both fields are focused by script, so no click belongs to the expected steps.
    act: async () => {
      await page.focus('select');
      // Three steps down from Hall reach Cellar and one up goes back to Attic. The four keys are
      // expected as a single choice, the one that remains.
      await keys('ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp');
      await page.focus('input');
      // A range without limits runs from 0 to 100 and starts in the middle, so three steps make 50
      // into 53. The output sits inside the label, whose text therefore changes with each key,
      // while the expected step still calls the slider "Light".
      await keys('ArrowRight', 'ArrowRight', 'ArrowRight');
    },
    steps: ['Select "Attic" from the "Room" list', 'Enter "53" in the "Light" slider'],
    holds: 'document.querySelector("select").value + light.value',
  },
  {
    deed: 'a heading whose editor tells of it once nothing more has been written for a while, and Save after it',
    page: `<h2 contenteditable id="heading">Welcome</h2><button onclick="saved.value = told">Save</button>
      <output id="saved"></output><script>
        let told = 'Welcome', changedAt, timer;
        const tell = () => {
          const leftMs = changedAt + 400 - Date.now();
          timer = leftMs > 0 ? setTimeout(tell, leftMs) : undefined;
          if (!timer) told = heading.innerText;
        };
        new MutationObserver(() => {
          changedAt = Date.now();
          timer ??= setTimeout(tell, 400);
        }).observe(heading, { subtree: true, childList: true, characterData: true });
      </script>`,
    // The editor learns of changes through a MutationObserver. Its timer starts at the first
    // change and is set again for the time left: with the last change 100 ms after the first, it
    // fires at 400 ms, finds 100 ms missing, and tells at 500 ms.
    act: async () => {
      await click('h2', { across: 0.9 });
      // Puts the caret behind "Welcome" wherever the click has left it, so that the typed words
      // make "Welcome back".
      await page.keyboard.press('End');
      await page.keyboard.type(' back');
      // Save copies told, not the heading. Clicked before the editor has told of the change, it
      // would store the old "Welcome".
      await page.waitForFunction('told.includes("back")');
      await click('button');
    },
    steps: ['Click on a text field', 'Press [END] back in a text field', 'Click on the "Save" button'],
    holds: 'saved.value',
  },
  {
    deed: 'a note that the page has saved by itself before somebody loads it again',
    page: `<input aria-label="Note"><script>
        const [{ type }] = performance.getEntriesByType('navigation');
        if (type !== 'reload') localStorage.clear();
        const note = document.querySelector('input');
        note.value = localStorage.note ?? '';
        const save = () => fetch('/notes/7', { method: 'PUT' }).finally(() => { localStorage.note = note.value });
        let timer;
        note.oninput = () => {
          clearTimeout(timer);
          timer = setTimeout(save, 900);
        };
      </script>`,
    // The page empties its storage on any load that is not a reload, so a visit starts without a
    // note from an earlier one, while the reload at the end finds the note again.
    act: async () => {
      await click('input');
      await page.keyboard.type('Tea');
      // The note is stored 900 ms after the last letter and once the request has settled, whether
      // it succeeded or not. An earlier reload would drop the timer and the text with it.
      await page.waitForFunction('localStorage.note');
      // The new document fills the field from localStorage, so "Tea" is there again without a key
      // being pressed.
      await page.reload();
    },
    steps: [
      'Click on the "Note" text field',
      'Enter "Tea" in the "Note" text field',
      'Page reload performed',
    ],
    holds: `document.querySelector('input').value`,
  },
  {
    deed: 'a note that the page saves by itself after a while, before a link leads away from it',
    page: `<input aria-label="Note"><a href="#list">All notes</a><p id="list"></p><script>
        const note = document.querySelector('input');
        let timer;
        const save = () => fetch('/notes/7', { method: 'PUT' }).finally(() => { list.innerText = note.value });
        note.oninput = () => {
          clearTimeout(timer);
          timer = setTimeout(save, 900);
        };
        document.querySelector('a').onclick = () => {
          clearTimeout(timer);
          note.remove();
        };
      </script>`,
    // The link leads to a place within the same page, so the document and its list survive the
    // click; the handler of the link removes the field and cancels a save that is still waiting.
    act: async () => {
      await click('input');
      await page.keyboard.type('Tea');
      // The list is filled after the 900 ms and the request. With the click before that, the timer
      // would be cancelled and "Tea" would appear nowhere.
      await page.waitForFunction('list.innerText');
      await click('a');
    },
    steps: [
      'Click on the "Note" text field',
      'Enter "Tea" in the "Note" text field',
      'Click on the link "All notes"',
    ],
    holds: 'document.body.innerText',
  },
  {
    deed: 'words where a search has taken the caret: a slow one of the page, and the one of the browser',
    page: `<input aria-label="Find">${text}<button onmousedown="event.preventDefault()"
        onclick="document.execCommand('bold')">Bold</button><script>
        document.querySelector('input').onchange = ({ target }) => setTimeout(() => {
          text.focus();
          getSelection().collapse(text, 0);
          find(target.value);
        }, 300);
      </script>`,
    // The selection is moved three times here without the mouse: once by the page's own delayed
    // search and twice by scripts run from outside. The expected steps mention none of these
    // moves.
    act: async () => {
      await click('input');
      await page.keyboard.type('sleeps');
      // Enter makes the browser fire change on the field, which starts the search of the page 300
      // ms later.
      await page.keyboard.press('Enter');
      // Until the search has moved focus and selection, letters would still go into the Find
      // field. Once "sleeps" is selected, the first letter typed replaces it, and the sentence
      // becomes "Another fox runs."
      await page.waitForFunction(`String(getSelection()) === 'sleeps'`);
      await page.keyboard.type('runs');
      // Collapsing to the start first matters, since find goes on from the selection and "quick"
      // stands before the word just written.
      await page.evaluate(`getSelection().collapse(text, 0), find('quick')`);
      // The button prevents the default of mousedown, so focus and selection stay in the text and
      // bold applies to "quick".
      await click('button');
      // This search runs forward from "quick" to the last paragraph, where typing over the match
      // gives "The start."
      await page.evaluate(`find('end')`);
      await page.keyboard.type('start');
    },
    steps: [
      'Click on the "Find" text field',
      'Enter "sleeps" in the "Find" text field',
      'Press [ENTER] in the "Find" text field',
      'Press "runs" in a text field',
      'Click on the "Bold" button',
      'Press "start" in a text field',
    ],
    holds: 'text.innerHTML',
  },
  {
    deed: 'a bold word by a shortcut, for which the editor puts the caret where it last heard of it',
    page: `${text}<script>
        let place;
        document.onselectionchange = () => requestAnimationFrame(() => {
          const { anchorNode, anchorOffset } = getSelection();
          place = [anchorNode, anchorOffset];
        });
        text.onkeydown = event => {
          if (!event.ctrlKey || event.key !== 'b') return;
          event.preventDefault();
          getSelection().collapse(...place);
          document.execCommand('bold');
        };
      </script>`,
    // The page notes the caret one animation frame after it has moved, and on Ctrl+B sets it back
    // to that noted place before it switches bold.
    act: async () => {
      // Sixty milliseconds cover several frames at the usual rate. Without the rest, the shortcut
      // could throw the caret back to a place before the last letters.
      const rest = () => new Promise(resolve => setTimeout(resolve, 60));
      await click('p', { across: 0.99 });
      await keys('End');
      for (const word of [' Not', ' today', ' though']) {
        await page.keyboard.type(word);
        await rest();
        // Each shortcut switches bold for what follows: on after " Not", off after " today", on
        // again after " though". So " today" alone is written in bold, and the last switch has no
        // text to act on.
        await withCtrl('b');
      }
    },
    steps: [
      'Click on "The quick fox jumps."',
      'Press [END] Not in a text field',
      'Press Ctrl+B in a text field',
      'Press "today" in a text field',
      'Press Ctrl+B in a text field',
      'Press "though" in a text field',
      'Press Ctrl+B in a text field',
    ],
    holds: 'text.innerHTML',
  },
  {
    deed: 'a button for what is selected in a field of several lines',
    page: `<textarea id="note" aria-label="Note">Dear brave all</textarea><button
      onclick="note.setRangeText('*' + note.value.slice(note.selectionStart, note.selectionEnd) + '*')">Bold</button>`,
    // The text begins as "Dear brave all". Home and one step right put the caret at 1, and two
    // steps with Shift select 1 to 3, the letters "ea"; the button makes that "D*ea*r brave all".
    act: async () => {
      await click('textarea');
      await keys('Home', 'ArrowRight');
      // Shift is held by hand around the arrows, since withCtrl holds nothing but Control.
      await page.keyboard.down('Shift');
      await keys('ArrowRight', 'ArrowRight');
      await page.keyboard.up('Shift');
      // A textarea keeps its selection when it loses focus, so the button can still read
      // selectionStart and selectionEnd. The selecting keys have no place among the expected
      // steps, which are the two clicks.
      await click('button');
    },
    steps: ['Click on the "Note" text field', 'Click on the "Bold" button'],
    holds: 'note.value',
  },
  {
    deed: 'a message that is brought back and mended, with the caret moved on the way',
    page: `<ul></ul><textarea id="note" aria-label="Message"></textarea><script>
        const list = document.querySelector('ul');
        let mended;
        note.onkeydown = event => {
          if (event.key === 'ArrowUp' && !note.value) {
            mended = list.lastChild;
            note.value = mended.innerText;
          }
          if (event.key !== 'Enter') return;
          event.preventDefault();
          (mended ?? list.appendChild(document.createElement('li'))).innerText = note.value;
          note.value = '';
          mended = undefined;
        };
      </script>`,
    // Sending empties the field, and ArrowUp in an empty field fetches the last entry back. The
    // second Enter then writes into that same entry, so the list ends with one line, "At sixteen",
    // and not with two.
    act: async () => {
      await click('textarea');
      await page.keyboard.type('At six');
      // ArrowUp works here because Enter has just cleared the field. End comes last so that the
      // next letters go behind "six", wherever ArrowUp and Home have left the caret.
      await keys('Enter', 'ArrowUp', 'Home', 'End');
      await page.keyboard.type('teen');
      await keys('Enter');
    },
    steps: [
      'Click on the "Message" text field',
      'Enter "At six" in the "Message" text field',
      'Press [ENTER][ARROWUP] in the "Message" text field',
      'Enter "At sixteen" in the "Message" text field',
      'Press [ENTER] in the "Message" text field',
    ],
    holds: 'document.body.innerText',
  },
  {
    deed: 'an entry more in a field that begins each line of a list itself',
    page: `<textarea id="note" aria-label="Note">* Milk\n* Eggs\n\nToday</textarea><script>
        note.onkeydown = event => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          note.setRangeText('\\n* ', note.selectionStart, note.selectionEnd, 'end');
        };
      </script>`,
    // Enter does not reach the textarea as a plain line break: the page inserts a break with "* "
    // behind it and leaves the caret after that.
    act: async () => {
      await click('textarea', { across: 0.9 });
      // "* Milk" and its break take 0 to 6, "* Eggs" takes 7 to 12, so 13 is the end of the second
      // entry. The selection is set by script, because the place matters and not the way to it.
      await page.evaluate('note.setSelectionRange(13, 13)');
      await keys('Enter');
      // Completes the new line to "* Tea", between "* Eggs" and the empty line. The expected step
      // writes the whole value with spaces for the line breaks.
      await page.keyboard.type('Tea');
    },
    steps: [
      'Click on the "Note" text field',
      'Press [ENTER] in the "Note" text field',
      'Enter "* Milk * Eggs * Tea Today" in the "Note" text field',
    ],
    holds: 'note.value',
  },
  {
    deed: 'tags that the page takes out of their field after a moment',
    page: `<ul></ul><div id="tag" role="textbox" aria-label="Tag" contenteditable></div><script>
        tag.onkeyup = ({ key }) => {
          if (key !== ',') return;
          setTimeout(() => {
            document.querySelector('ul').innerHTML += '<li>' + tag.innerText.trim();
            tag.textContent = '';
          }, 40);
        };
      </script>`,
    // A comma makes the page move the content of the field into the list 40 ms after the key is
    // released, so one field is filled three times over.
    act: async () => {
      await click('#tag');
      for (const entry of ['one,', 'two,', 'three']) {
        await page.keyboard.type(entry);
        // Letters typed before the field is emptied would be swept into the previous tag. "three"
        // has no comma and stays in the field, which is why the condition accepts it too;
        // otherwise the last round would never end.
        await page.waitForFunction(`tag.textContent === '' || tag.textContent === 'three'`);
      }
    },
    steps: [
      'Click on the "Tag" text field',
      'Enter "one" in the "Tag" text field',
      'Press , in the "Tag" text field',
      'Enter "two" in the "Tag" text field',
      'Press , in the "Tag" text field',
      'Enter "three" in the "Tag" text field',
    ],
    holds: 'document.body.innerText',
  },
  {
    deed: 'keys of which one asks the server for what the next is about',
    page: `<ul tabindex="0"><li>One</ul><output></output><script>
        let place = 'below';
        onkeydown = async ({ key }) => {
          if (key === 'F2') document.querySelector('output').value += place;
          if (key !== 'Enter') return;
          await fetch('/slow');
          place = 'above';
        };
      </script>`,
    // F2 writes whatever place holds at that moment, and Enter changes it after an answer from the
    // server.
    act: async () => {
      await click('li');
      await page.keyboard.press('Enter');
      // Without this wait F2 could still write "below". The wait itself is not part of the steps,
      // where both keys stand together.
      await page.waitForFunction(`place === 'above'`);
      await page.keyboard.press('F2');
    },
    steps: ['Click on "One"', 'Press [ENTER]F2'],
    holds: `document.querySelector('output').value`,
  },
  {
    deed: 'lines of a text of which each is an editor of its own',
    page: `<div></div><script>
        const box = document.querySelector('div');
        const add = words => {
          box.insertAdjacentHTML('beforeend', '<section><p class="line" contenteditable>' + words);
          box.lastChild.id = 'made-' + Math.random();
          return box.lastChild.firstChild;
        };
        add('Milk'), add('Eggs');
        onkeydown = event => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          add('').focus();
        };
      </script>`,
    // Each line sits in a section with a random id, so that id is of no use for finding a line at
    // another load. The expected steps go by the words, or by the position where a line is still
    // empty.
    act: async () => {
      await click('section:last-child p', { across: 0.9 });
      // The handler adds the line and focuses it before the key is done with, so typing can follow
      // at once. After Milk and Eggs the new line is the third paragraph.
      await keys('Enter');
      await page.keyboard.type('Tea');
    },
    steps: ['Click on "Eggs"', 'Press [ENTER] in "Eggs"', 'Enter "Tea" in the third paragraph'],
    holds: 'box.innerText',
  },
  {
    deed: 'a button outside of the frame of an editor, for what a search has found in it',
    page: `<button onclick="frames[0].document.execCommand('bold')">Bold</button>
      <iframe id="text" srcdoc="<body contenteditable><p style='height: 120px'>The quick fox"></iframe>`,
    // The editor is a document of its own, so the expected steps enter the frame for the click
    // into it and leave it again for the button.
    act: async () => {
      await click('iframe', { across: 0.2 });
      // Selects the word inside the frame by script. The selection belongs to the frame's document
      // and outlasts the click on the button outside, whose command then turns "fox" bold.
      await page.evaluate(`frames[0].find('fox')`);
      await click('button');
    },
    steps: [
      'Switch context to the "text" frame',
      'Click on "The quick fox"',
      'Switch context to the root frame',
      'Click on the "Bold" button',
    ],
    holds: 'frames[0].document.body.innerHTML',
  },
  {
    deed: 'a letter in a text that the page draws itself',
    page: `<style>#line { font: 16px monospace; } textarea { position: absolute; width: 1px; height: 1px; opacity: 0; }</style>
      <textarea></textarea><div><span id="line">const total = a + b;</span></div><script>
        const keyboard = document.querySelector('textarea');
        let caret = 0;
        line.onmousedown = event => {
          event.preventDefault();
          keyboard.focus();
          caret = Math.round((event.offsetX / line.offsetWidth) * line.innerText.length);
        };
        keyboard.onkeydown = event => {
          event.preventDefault();
          line.innerText = line.innerText.slice(0, caret) + event.key + line.innerText.slice(caret++);
        };
      </script>`,
    // The visible line is a plain span. Its mousedown moves the focus to a textarea of one
    // transparent pixel, which receives the keys but stays empty, because the page prevents their
    // default and redraws the line itself.
    act: async () => {
      // The page works out the caret from where the press lands: the line has 20 characters, so a
      // press at 0.3 of its width gives 6, the place before "total".
      await click('#line', { across: 0.3 });
      // With the caret at 6 the line becomes "const stotal = a + b;", and the caret moves on by
      // one.
      await page.keyboard.type('s');
    },
    steps: ['Click on "const total = a + b;"', 'Press s in the text field beside "const total = a + b;"'],
    holds: 'line.innerText',
  },
  {
    deed: 'a name from a list that takes its time, a word of an input method, and one that is dragged elsewhere',
    page: `${text}<ul id="names"></ul><script>
        let timer;
        text.oninput = () => {
          clearTimeout(timer);
          timer = setTimeout(() => {
            if (text.innerText.startsWith('@b')) names.innerHTML = '<li>Bob';
          }, 200);
        };
        text.addEventListener('keydown', event => {
          if (event.key !== 'Enter' || !names.firstChild) return;
          event.preventDefault();
          document.execCommand('insertText', false, 'ob');
          names.replaceChildren();
        });
      </script>`,
    // Three ways of changing a text without plain typing follow one another: a completion by the
    // page, a composed word, and a drag with the mouse.
    act: async () => {
      await click('p', { across: 0.01 });
      await keys('Home');
      await page.keyboard.type('@b');
      await page.waitForSelector('li');
      // The completion fires input as well, so the list comes back a little later and would catch
      // another Enter. End leaves the name and goes to the end of the first line.
      await keys('Enter', 'End');
      await compose('日本');
      const word = await point('p:last-child', 0.02);
      // A double click selects the word first; a press on selected text can begin a drag, whereas
      // a press on plain text would begin a new selection.
      await page.mouse.click(...word, { count: 2 });
      await page.mouse.down();
      // The way is split into nine moves, so the browser sees a pointer travelling and not one
      // jump.
      await page.mouse.move(...(await point('p:nth-child(2)', 0.02)), { steps: 9 });
      await page.mouse.up();
    },
    steps: [
      'Click on "The quick fox jumps."',
      'Press [HOME]@b[ENTER][END]日本 in a text field',
      'Double-click on "The end."',
      'Click and hold on "The end."',
      'Release on "Another fox sleeps."',
    ],
    holds: 'text.innerText',
  },
  {
    deed: 'an entry of a list that has waited in the page until it is called up',
    page: `${text}<ul id="menu" style="position: absolute" hidden><li>Table</li></ul><script>
        let timer;
        text.oninput = () => {
          clearTimeout(timer);
          timer = setTimeout(() => { menu.hidden = !text.innerText.startsWith('/t'); }, 200);
        };
        text.addEventListener('keydown', event => {
          if (event.key !== 'Enter' || menu.hidden) return;
          event.preventDefault();
          menu.hidden = true;
          document.execCommand('insertText', false, 'able: ');
        });
      </script>`,
    // The entry is in the document from the start and merely hidden, so nothing is added when the
    // menu opens; its hidden state is what changes.
    act: async () => {
      await click('p', { across: 0.01 });
      await keys('Home');
      await page.keyboard.type('/t');
      // Waiting for the element would succeed at once, as it exists already, so the wait asks for
      // its hidden state. It is cleared 200 ms after "/t"; before that, Enter would split the
      // paragraph.
      await page.waitForFunction('!menu.hidden');
      await keys('Enter');
      // Enter has completed the start to "/table: ", and the x lands behind it, before "The quick
      // fox jumps."
      await page.keyboard.type('x');
    },
    steps: ['Click on "The quick fox jumps."', 'Press [HOME]/t[ENTER]x in a text field'],
    holds: 'text.innerText',
  },
  {
    deed: 'a name over the one in a cell, which opens later when it is played again',
    page: `<table><tr><td tabindex="0">Bob<td>Rome</tr><tr><td tabindex="0">Ann<td>Bern</tr></table><script>
        const openingMs = Number(sessionStorage.openingMs ?? 0);
        sessionStorage.openingMs = 300;
        let typed = '';
        const open = cell => {
          cell.innerHTML = '<input aria-label="Name">';
          cell.firstChild.value = typed;
          cell.firstChild.focus();
        };
        onkeydown = ({ key, target }) => {
          if (key === 'Enter') target.closest('td').textContent = target.value;
          if (!target.matches('td') || key.length > 1) return;
          if (!openingMs) return open(target);
          if (!typed) setTimeout(open, openingMs, target);
          typed += key;
        };
      </script>`,
    // The first load in a tab opens the field at once, and the K that opened it lands in it by
    // itself. Later loads find 300 in sessionStorage, collect the letters meanwhile and open the
    // field with them, so "Kay" comes out either way if nothing interrupts.
    act: async () => {
      await click('td');
      await page.keyboard.type('Kay');
      // Enter takes the value of the field over into the cell. It can follow directly here because
      // the field is open since the first letter; with the later opening it would have to wait for
      // the field.
      await page.keyboard.press('Enter');
    },
    steps: [
      'Click on the "Bob" cell',
      'Enter "Kay" in the "Bob" cell',
      'Press [ENTER] in the "Name" text field',
    ],
    holds: `document.querySelector('table').innerText`,
  },
  {
    deed: 'towns over those in two cells of a table that takes its time to go on, and to open a cell',
    page: `<table><tr><td tabindex="-1">Ann<td tabindex="-1">Bern<tr><td tabindex="-1">Bob<td tabindex="-1">Rome</table><script>
        const all = [...document.querySelectorAll('td')];
        let chosen, isOpening = false;
        const choose = cell => {
          chosen = cell;
          cell?.focus();
        };
        const open = letter => {
          isOpening = false;
          chosen.innerHTML = '<input aria-label="Value">';
          chosen.firstChild.value = letter;
          chosen.firstChild.focus();
        };
        onclick = ({ target }) => choose(target);
        onkeydown = event => {
          const { key, target } = event;
          const goOn = by => setTimeout(choose, 100, all[all.indexOf(chosen) + by]);
          if (key === 'Tab') {
            event.preventDefault();
            goOn(1);
          } else if (key === 'Enter') {
            chosen.textContent = target.value;
            goOn(2);
          } else if (!isOpening && !target.matches('input')) {
            isOpening = true;
            setTimeout(open, 20, key);
          }
        };
      </script>`,
    // The cells count as Ann 0, Bern 1, Bob 2 and Rome 3. Tab goes on by one and Enter by two,
    // each after 100 ms: from 0 to 1, then from 1 to 3. After the second Enter there is no cell 5,
    // and the page chooses nothing.
    act: async () => {
      // Writes a word over the cell that holds the text before. The word is taken apart into its
      // first letter, which opens the cell, and the others, which go into the field; it must not
      // be empty.
      const write = async (before: string, [first, ...others]: string) => {
        // Going on takes 100 ms, and a letter sent earlier would reach the previous place. The
        // text of the focused cell shows that the move is done.
        await page.waitForFunction(`document.activeElement.innerText === '${before}'`);
        // The cell itself cannot take text. The page remembers this letter and puts it into the
        // field that it opens 20 ms later.
        await page.keyboard.type(first!);
        // Further letters before the field opens would be lost, since the page ignores keys while
        // isOpening is set. The field of the previous round is gone by now: taking its value over
        // replaced the content of that cell.
        await page.waitForSelector('input');
        await page.keyboard.type(others.join(''));
        await keys('Enter');
      };
      await click('td');
      await keys('Tab');
      await write('Bern', 'Kiel');
      await write('Rome', 'Oslo');
    },
    steps: [
      'Click on the "Ann" cell',
      'Press [TAB] in the "Ann" cell',
      'Enter "Kiel" in "Ann"',
      'Press [ENTER] in the "Value" text field',
      'Enter "Oslo" in "Bob"',
      'Press [ENTER] in the "Value" text field',
    ],
    holds: `document.querySelector('table').innerText`,
  },
  {
    deed: 'what is chosen by keys in a cell, and taken over with Enter, and in a form that this sends off',
    page: `<table><tr><td>Tea</table>
      <form><select name="q" aria-label="Cup" onkeydown="if (event.key === 'Enter') this.form.submit()"><option>Small<option>Large</select></form><script>
        const cell = document.querySelector('td');
        cell.ondblclick = () => {
          cell.innerHTML = '<select aria-label="Drink"><option>Tea<option>Milk</select>';
          const list = cell.firstChild;
          list.focus();
          list.onkeydown = ({ key }) => { if (key === 'Enter') cell.textContent = list.value; };
        };
      </script>`,
    // One page holds two lists with different ends: the first is replaced by its choice inside the
    // cell, and the second sends its form and loads a new page.
    act: async () => {
      const { x, y } = await (await page.$('td'))!.clickablePoint();
      // The list does not exist until the double click, whose handler creates and focuses it, so
      // the arrow can follow straight away.
      await page.mouse.click(x, y, { count: 2 });
      await keys('ArrowDown', 'Enter');
      // The next focus takes the first select of the document. While the Drink list is still in
      // its cell, that would be the wrong one.
      await page.waitForFunction(`cell.innerText === 'Milk'`);
      await page.focus('select');
      // The wait for the navigation has to begin before Enter starts it, or it might be missed;
      // hence both go into one Promise.all. The form has no action and uses GET, so it asks for
      // the same address with ?q=Large.
      await Promise.all([page.waitForNavigation(), keys('ArrowDown', 'Enter')]);
    },
    steps: [
      'Double-click on the "Tea" cell',
      'Select "Milk" from the "Drink" list',
      'Press [ENTER] in the "Drink" list',
      'Select "Large" from the "Cup" list',
      'Press [ENTER] in the "Cup" list',
    ],
    holds: 'cell.innerText + location.search',
  },
  {
    deed: 'a name over the one in a cell that is only drawn',
    page: `<canvas width="200" height="60"><table><tr><td tabindex="-1">Bob</table></canvas><script>
        const cell = document.querySelector('td');
        document.querySelector('canvas').onclick = () => cell.focus();
        cell.onkeydown = () => {
          const pen = document.createElement('input');
          pen.style = 'position: absolute; left: 20px; top: 20px';
          pen.ariaLabel = 'Name';
          document.body.append(pen);
          pen.focus();
          pen.onkeydown = ({ key }) => {
            if (key !== 'Enter') return;
            cell.innerText = pen.value;
            pen.remove();
          };
        };
      </script>`,
    // The table lies inside the canvas, so it is not displayed but can hold the focus, which a
    // click on the canvas gives to its cell.
    act: async () => {
      await click('canvas');
      // The first keydown creates and focuses the field before the browser inserts the letter, so
      // K already lands in it and no wait is needed. The field hangs on the body, so its keys do
      // not bubble back to the cell and open another.
      await page.keyboard.type('Kay');
      await page.keyboard.press('Enter');
    },
    steps: ['Click on "Bob"', 'Enter "Kay" in the "Bob" cell', 'Press [ENTER] in the "Name" text field'],
    holds: 'cell.innerText',
  },
  {
    deed: 'what fields write themselves between the letters, and after them',
    page: `<input aria-label="Phone" maxlength="8"><input aria-label="Share"><input aria-label="Hour" value="__:__"><script>
        const [phone, share, hour] = document.querySelectorAll('input');
        phone.oninput = () => { if (phone.value.length === 3) phone.value += '-' };
        share.oninput = ({ data }) => {
          const digits = share.value.replace(' %', '');
          share.value = digits + ' %';
          share.setSelectionRange(digits.length, digits.length);
        };
        hour.onkeydown = event => {
          event.preventDefault();
          const at = hour.selectionStart;
          const next = at + (hour.value[at] === ':');
          hour.setRangeText(event.key, next, next + 1, 'end');
        };
      </script>`,
    // All three fields rewrite what is typed, and the expected steps give the value that results
    // and not the keys.
    act: async () => {
      await click('input');
      // The page adds "-" after the third digit, so seven digits make "123-4567", exactly the
      // eight characters that maxlength allows.
      await page.keyboard.type('1234567');
      await keys('Tab');
      // After each letter the page puts " %" at the end again and the caret before it: "1 %", "12
      // %", "12, %", "12,5 %".
      await page.keyboard.type('12,5');
      await keys('Tab');
      // The digits overwrite the blanks and skip the colon: 0 and 9 fill places 0 and 1, then 3
      // finds ":" at 2 and goes to 3, and 0 goes to 4, which gives "09:30". This field comes last
      // because its handler takes over each key, Tab included.
      await page.keyboard.type('0930');
    },
    steps: [
      'Click on the "Phone" text field',
      'Enter "123-4567" in the "Phone" text field',
      'Press [TAB] in the "Phone" text field',
      'Enter "12,5 %" in the "Share" text field',
      'Press [TAB] in the "Share" text field',
      'Enter "09:30" in the "Hour" text field',
    ],
    holds: 'phone.value + share.value + hour.value',
  },
  {
    deed: 'what is pasted into a table, whatever the clipboard holds by then',
    page: `<input id="source" aria-label="Source" value="Ann"><table><tr><td tabindex="0">Bob</table><script>
        document.onpaste = ({ clipboardData }) => {
          document.activeElement.innerText = clipboardData.getData('text');
        };
      </script>`,
    // What counts is the text that was in the clipboard at the moment of pasting, "Ann", which
    // stays in the cell whatever is copied later.
    act: async () => {
      await click('input');
      await withCtrl('a', 'c');
      await click('td');
      await withCtrl('v');
      // Changes the field by script and copies again, so that the clipboard ends with "Carl" while
      // the cell keeps "Ann". The expected steps stop at the paste.
      await page.evaluate(`source.value = 'Carl', source.focus(), source.select()`);
      await withCtrl('c');
    },
    steps: ['Click on the "Source" text field', 'Click on the "Bob" cell', 'Press Ctrl+V in the "Bob" cell'],
    holds: `document.querySelector('td').innerText`,
  },
  {
    deed: 'a cell that is copied in a sheet, and a formula, while its editor waits outside of the page',
    page: `<table><tr><td>Ann<td>Bob<td>Sum</table><div id="pen" contenteditable style="position:fixed;left:-999px"></div><script>
        let cell;
        onclick = ({ target }) => {
          cell = target;
          pen.focus();
        };
        pen.oncopy = event => {
          event.preventDefault();
          event.clipboardData.setData('text', '<table>' + cell.innerText);
        };
        pen.onpaste = event => {
          event.preventDefault();
          cell.innerText = event.clipboardData.getData('text').replace('<table>', '');
        };
        pen.oninput = () => {
          const { innerText } = pen;
          setTimeout(() => {
            pen.innerHTML = '<b>' + innerText + '</b>';
            getSelection().collapse(pen, 1);
          }, 3);
        };
        pen.onkeydown = event => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          cell.innerText = pen.innerText;
        };
      </script>`,
    // A click chooses a cell but focuses the editor far left of the view, so the keys go to an
    // element that is not seen while their effect shows in the table. The steps therefore name a
    // cell for a click and just a text field for the keys.
    act: async () => {
      await click('td');
      // The page puts "<table>Ann" into the clipboard instead of a selection, and its own paste
      // handler takes the mark off again, so Bob becomes "Ann".
      await withCtrl('c');
      await click('td:nth-child(2)');
      await withCtrl('v');
      await click('td:nth-child(3)');
      // The editor rewrites its content 3 ms after each input, from the text it had at that input.
      // The delay lets this finish between letters; a faster hand could have a letter overwritten
      // by the older text.
      await page.keyboard.type('=SUM(C2:C5)', { delay: 30 });
      // Writes the formula into the chosen cell as plain text, replacing "Sum".
      await keys('Enter');
    },
    steps: [
      'Click on the "Ann" cell',
      'Press Ctrl+C in a text field',
      'Click on the "Bob" cell',
      'Press Ctrl+V in a text field',
      'Click on the "Sum" cell',
      'Press =SUM(C2:C5)[ENTER] in a text field',
    ],
    holds: `document.querySelector('table').innerText`,
  },
  {
    deed: 'cells that are copied and emptied by keys while a field waits over the chosen one',
    page: `<table><tr><td>Ann<td>Bob<td>Cora</table><textarea id="pen" style="position: absolute; width: 20px; height: 18px"></textarea><script>
        let cell;
        onclick = ({ target }) => {
          if (target === pen) return;
          cell = target;
          Object.assign(pen.style, { left: cell.offsetLeft + 'px', top: cell.offsetTop + 30 + 'px' });
          pen.focus();
        };
        pen.oncopy = event => {
          event.preventDefault();
          event.clipboardData.setData('text', cell.innerText);
        };
        pen.onpaste = event => {
          event.preventDefault();
          cell.innerText = event.clipboardData.getData('text');
        };
        pen.onkeydown = event => {
          if (event.key !== 'Delete' || pen.value) return;
          event.preventDefault();
          cell.innerText = '';
        };
      </script>`,
    // The field moves along with the chosen cell and keeps the focus, yet stays empty: copy, paste
    // and Delete are all handled by the page and applied to the cell.
    act: async () => {
      await click('td');
      await withCtrl('c');
      // Copying reads the cell at the moment of the shortcut, so it has to come before this.
      // Delete empties the cell only as long as the field holds no text of its own. In the end the
      // first cell is empty, the second says "Ann", and "Cora" is untouched.
      await keys('Delete');
      await click('td:nth-child(2)');
      await withCtrl('v');
    },
    steps: [
      'Click on the "Ann" cell',
      'Press Ctrl+C in a text field',
      'Press [DELETE] in a text field',
      'Click on the "Bob" cell',
      'Press Ctrl+V in a text field',
    ],
    holds: `document.querySelector('table').innerText`,
  },
  {
    deed: 'letters that lead on to what the next one is about, and a sign that takes Shift',
    page: `<ul><li>One<li>Two<li>Three</ul><script>
        let at = 0;
        onkeydown = ({ key, code, shiftKey }) => {
          if (code === 'Digit1' && shiftKey) document.body.append('first');
          if (key === 'n') requestAnimationFrame(() => at++);
          if (key === 's') document.querySelectorAll('li')[at].append('*');
        };
      </script>`,
    // n moves the place on in the next animation frame, and s marks the entry at that place. Two
    // moves lead from 0 to 2, so the star belongs to "Three".
    act: async () => {
      await keys('n');
      // Letting the frame pass before the next key keeps the count certain; an s sent too early
      // would mark an entry further up.
      await page.waitForFunction('at === 1');
      await keys('n');
      await page.waitForFunction('at === 2');
      await keys('s');
      await page.keyboard.down('Shift');
      // Digit1 names the key by its position; with Shift held it yields "!", which is how it is
      // expected in the step, next to the plain letters.
      await keys('Digit1');
      await page.keyboard.up('Shift');
    },
    steps: ['Press "nns!"'],
    holds: 'document.body.innerText',
  },
  {
    deed: 'keys for the shape that a drawing has just made, which has another id at each load',
    page: `<svg width="300" height="90"><path tabindex="0" id="p1" d="M5 5h60v60h-60z"/></svg><script>
        let count = performance.timeOrigin;
        onkeydown = ({ key, target }) => {
          if (key === 'Delete') target.remove();
          if (key !== 'c') return;
          const copy = target.cloneNode();
          copy.id = 'p' + count++;
          copy.setAttribute('d', 'M99 5h50v50h-50z');
          target.after(copy);
          copy.focus();
        };
      </script>`,
    // The copy gets an id counted from the start time of the load, so the id cannot name it at
    // another load. What identifies it is that it has the focus.
    act: async () => {
      await click('path');
      await keys('c');
      // Delete removes the shape that has the focus. Before the copy has it, that would be the
      // original, whose outline is the one expected to remain.
      await page.waitForFunction(`document.activeElement.id !== 'p1'`);
      await keys('Delete');
    },
    steps: ['Click on a shape', 'Press c[DELETE]'],
    holds: `[...document.querySelectorAll('path')].map(each => each.getAttribute('d')).join()`,
  },
  {
    deed: 'a code that is pasted over a digit in the first of its fields',
    page: `<input id="mail" aria-label="Mail" value="42"> <input aria-label="First" maxlength="1" value="7"
      onpaste="event.preventDefault(); [value, last.value] = event.clipboardData.getData('text'); last.focus()">
      <input id="last" aria-label="Last" maxlength="1">`,
    // The page spreads the pasted text over two fields: of "42" the 4 replaces the 7 in the first
    // and the 2 goes into the last, past the limit of one character per field. The values end as
    // 42, 4 and 2.
    act: async () => {
      await click('#mail');
      await withCtrl('a', 'c');
      await click('[aria-label=First]');
      // The default of the paste is prevented, so the change comes from the page alone; the
      // expected step still gives the complete text for the field that was pasted into.
      await withCtrl('v');
    },
    steps: [
      'Click on the "Mail" text field',
      'Click on the "First" text field',
      'Enter "42" in the "First" text field',
    ],
    holds: `[...document.querySelectorAll('input')].map(({ value }) => value).join()`,
  },
  {
    deed: 'a word in the middle of a formatted text, and a shortcut',
    files: ['quill/dist/quill.snow.css', 'quill/dist/quill.js'],
    page: `<div id="text"><h2>Minutes</h2><p>Dear <strong>all</strong>, we met <a href="https://example.test">today</a>.</p></div>
      <script>new Quill('#text', { theme: 'snow' })</script>`,
    // This editor comes from the Quill files of the entry, which the script in the page needs
    // before it can create the editor.
    act: async () => {
      await click('.ql-editor p', { across: 0.012 });
      // Moves one character on from the place of the click, so the r goes inside the text and that
      // place depends on the arrow having been pressed.
      await page.keyboard.press('ArrowRight');
      await page.keyboard.type('r');
      await page.keyboard.press('End');
      // With nothing selected, the shortcut formats what is typed next. End has to come before it,
      // so that " Soon" stands in bold behind the sentence. The space before the word is missing
      // in the expected step.
      await withCtrl('b');
      await page.keyboard.type(' Soon');
    },
    steps: [
      'Click on "Dear all, we met today."',
      'Press [ARROWRIGHT]r[END] in a text field',
      'Press Ctrl+B in a text field',
      'Press "Soon" in a text field',
    ],
    holds: `document.querySelector('.ql-editor').innerHTML`,
  },
  {
    deed: 'fields that do more than hold a text',
    page: `<div><i>one</i> <i>two</i> <span><span><input id="tags" aria-label="Tags"></span></span></div>
      <input id="phone" aria-label="Phone"> <textarea aria-label="Search"></textarea>
      <textarea id="comment" aria-label="Comment"></textarea> <i id="person">Ann</i>
      <p><input id="colour" aria-label="Search" role="combobox"> <b id="found">Red Green Blue</b></p><output id="chosen"></output>
      <script>
        let writtenAt = 0;
        tags.onkeydown = ({ key, timeStamp }) => {
          if (key === 'Enter') tags.value = '';
          if (key !== 'Backspace') writtenAt = timeStamp;
          if (key !== 'Backspace' || tags.value || timeStamp < writtenAt + 250) return;
          const last = document.querySelector('div i:last-of-type');
          if (last.className) last.remove();
          else last.className = 'chosen';
        };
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
    // Four fields with effects elsewhere in the page follow one another. The result joins the
    // number of i elements, the phone number, the person and the chosen colour: "2+1
    // 202Bob!Green".
    act: async () => {
      await click('#tags');
      await page.keyboard.type('new');
      await keys('Enter');
      // The page ignores Backspace within 250 ms of any other key, and Enter was the last such
      // key.
      await new Promise(resolve => setTimeout(resolve, 300));
      // The first Backspace marks "two" as chosen and the second removes it. Backspace does not
      // restart the 250 ms, so the second may follow at once; of three i elements two remain.
      await keys('Backspace', 'Backspace');
      await click('#phone');
      // The page puts "+1 " in front and keeps at most three digits of the rest, so "202" becomes
      // "+1 202" and the prefix is not counted as a digit again.
      await page.keyboard.type('202');
      await click('#comment');
      await page.keyboard.type('@');
      // ArrowDown sets the person to "Bob" and F2 adds "!" to whoever is there. In the other order
      // the sign would be overwritten.
      await page.keyboard.press('ArrowDown');
      await page.keyboard.press('F2');
      await click('#colour');
      await page.keyboard.type('Gr');
      // The page filters the colours 200 ms after the last letter. Enter copies what is shown, so
      // without the wait it would take "Red Green Blue".
      await page.waitForFunction('found.innerText === "Green"');
      await page.keyboard.press('Enter');
    },
    steps: [
      'Click on the "Tags" text field',
      'Enter "new" in the "Tags" text field',
      'Press [ENTER][BACKSPACE][BACKSPACE] in the "Tags" text field',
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
    deed: 'a gallery that hears keys once it has come up, and only while no picture is on its way',
    page: `<style>
        @keyframes up { from { scale: 0.5; } }
        #show { position: fixed; inset: 0; background: grey; transition: opacity 150ms; animation: up 300ms; }
      </style>
      <a href="#1">Harbour</a><output id="show" hidden>1</output><script>
        let isMoving = true;
        document.querySelector('a').onclick = () => setTimeout(() => { show.hidden = false; }, 300);
        show.onanimationend = () => { isMoving = false; };
        addEventListener('keydown', ({ key }) => {
          if (key !== 'ArrowRight' || isMoving) return;
          isMoving = true;
          show.style.opacity = 0.2;
          setTimeout(() => { show.style.opacity = 1; }, 250);
          setTimeout(() => { isMoving = false; }, 400);
          show.value++;
        });
      </script>`,
    // The gallery appears 300 ms after the click and then needs 300 ms for its animation, during
    // which it drops keys. After each picture it drops them again for 400 ms.
    act: async () => {
      await click('a');
      for (const picture of [2, 3]) {
        // A key sent while the page is moving has no effect and is not made up for later, so each
        // round waits for rest first.
        await page.waitForFunction('!isMoving');
        await page.keyboard.press('ArrowRight');
        // Confirms that the key was heard: the number goes from 1 to 2 and then to 3. It changes
        // at once, before the picture has settled, so it cannot stand in for the wait above.
        await page.waitForFunction(`show.value === "${picture}"`);
      }
    },
    steps: [expect.stringContaining('link "Harbour"') as never, 'Press [ARROWRIGHT][ARROWRIGHT]'],
    holds: 'show.value',
  },
  {
    deed: 'a word that a slow double click chooses, and a shortcut at once',
    page: '<div id="text" contenteditable><p>Dear all</p></div>',
    // Two clicks 600 ms apart are sent as one double click, so the shortcut that follows applies
    // to the word and not to a mere caret.
    act: async () => {
      await page.mouse.click(...(await point('p', 0.02)));
      await new Promise(resolve => setTimeout(resolve, 600));
      // Systems let people take longer than that.
      const second: object = { clickCount: 2 };
      // The browser goes by the count that is sent along, not by the time between the clicks, so
      // down and up both carry the 2. The wide type object keeps the compiler from checking that
      // name against the options of down and up.
      await page.mouse.down(second);
      await page.mouse.up(second);
      // The page has no script of its own, so this is the browser's own shortcut for bold, applied
      // to the selected word.
      await withCtrl('b');
    },
    steps: ['Double-click on "Dear all"', 'Press Ctrl+B in a text field'],
    holds: 'text.innerHTML',
  },
  {
    deed: 'words below the last line of an editor that is a page of its own, and a table in place of them all',
    page: `<iframe id="sheet" srcdoc="<body contenteditable><p>Dear all"></iframe>
      <button onmousedown="event.preventDefault()" onclick="
        const sheetPage = sheet.contentDocument;
        sheetPage.execCommand('selectAll');
        sheetPage.execCommand('delete');
        sheetPage.execCommand('insertHTML', false, '<table><tr><td><br></td></tr></table>')">Table</button>`,
    // The frame's body is itself the editor, so a click below the paragraph still lands in it and
    // the words join the last line: "Dear all, now".
    act: async () => {
      await page.mouse.click(...(await point('iframe', 0.5, 0.9)));
      await page.keyboard.type(', now');
      // The button keeps the focus where it is and works on the frame's document from outside: it
      // selects everything, deletes it and inserts a table with one empty cell, so none of the
      // typed words remain.
      await click('button');
      await new Promise(resolve => setTimeout(resolve, 700));
    },
    steps: [
      'Switch context to the "sheet" frame',
      'Click on the page',
      'Press ", now"',
      'Switch context to the root frame',
      'Click on the "Table" button',
    ],
    holds: 'sheet.contentDocument.body.innerHTML',
  },
  {
    deed: 'an undo in editors that take back together what was written quickly',
    page: `<style>p { min-height: 20px }</style><p contenteditable aria-label="Menu">Tea</p><p contenteditable aria-label="Memo"></p><script>
        for (const editor of document.querySelectorAll('p')) {
          const states = [];
          let changedAt = 0;
          editor.onbeforeinput = () => {
            if (Date.now() - changedAt > 500) states.push(editor.innerText);
            changedAt = Date.now();
          };
          editor.onkeydown = event => {
            if (!event.ctrlKey) return;
            event.preventDefault();
            editor.innerText = states.pop();
          };
        }
      </script>`,
    // The editors save their text before a change that comes more than 500 ms after the previous
    // one. Both start with changedAt at 0, so the first letter saves the initial text: "Tea" in
    // one and nothing in the other.
    act: async () => {
      for (const name of ['Menu', 'Memo']) {
        await click(`[aria-label=${name}]`);
        await page.keyboard.type('now');
        // A pause of 900 ms exceeds the 500, so the words after it form a second group and the
        // text with "now" is saved before them. A shorter pause would join both into one group.
        await new Promise(resolve => setTimeout(resolve, 900));
        await page.keyboard.type(' or later');
        await page.keyboard.down('Control');
        await page.keyboard.press('z');
        await page.keyboard.up('Control');
      }
    },
    steps: [
      'Click on the "Menu" text field',
      'Press "now or later" in the "Menu" text field',
      'Press Ctrl+Z in the "Menu" text field',
      'Click on the "Memo" text field',
      'Enter "now or later" in the "Memo" text field',
      'Press Ctrl+Z in the "Memo" text field',
    ],
    holds: 'document.body.innerText',
  },
];

// The list is handed over here, after all entries are built; the callback receives the visitor
// whose tools the acts use.
playVisits(visits, visitor => {
  // Assigns to the variables at the top instead of declaring new ones. The parentheses are needed,
  // because a statement that begins with a brace would be read as a block.
  ({ page, click, point } = visitor);
});
