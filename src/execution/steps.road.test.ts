import { beforeEach, expect, test } from 'vitest';
import { inEnglish } from '../model/page/index.ts';
import { pages } from './testing/pages.ts';
import { sharedStage } from './testing/shared-stage.ts';

const stage = sharedStage(pages);
beforeEach(() => stage.value('log.length = 0, scrollTo(0, 0)'));

/** Each step with the sentence it answers and what the page then says. */
const table: [steps: string, sentence: string | RegExp, question: string, answer: unknown][] = [
  ['«#save».click()', 'Clicked the "Save" button.', 'log', ['saved']],
  ['«#twice».double_click()', 'Double-clicked the "Twice" button.', 'log', ['twice']],
  ['«#menu».right_click()', 'Right-clicked the "Menu" button.', 'log', ['menu']],
  ['«#track».click({place: {x: 75, y: 50}})', /^Clicked/, 'log', ['track 60']],
  ['«#palette».click({place: {x: 15, y: 50}})', /^Clicked/, 'log', ['colour 12']],
  // Nobody is there to close the menu of the browser.
  ['«#track».right_click()', /^Right-clicked/, 'new Promise(done => setTimeout(() => done(log)))', [true]],
  ['«#over».hover()', /^Moved the pointer over/, 'log', ['over']],
  ['«#chip».click()', /^Clicked/, 'log', ['chosen']],
  ['«#cross».click()', /^Clicked/, 'log', ['closed']],
  ['«#bold».click()', /^Clicked/, 'log', ['bold']],
  ['«#moving».click()', 'Clicked the "Moving" button.', 'log', ['caught']],
  ['«#restless».click()', 'Clicked the "Restless" button.', 'log', ['pressed']],
  ['«#far».click()', 'Clicked the "Far away" button.', 'log', ['far']],
  ['«#tile».click()', /^Clicked/, 'log', ['tile']],
  ['«#offer».click()', /^Clicked/, 'log', ['picture']],
  ['«#hall».click()', /^Clicked/, 'log', ['hall']],
  ['«#dot».click()', /^Clicked/, 'log', ['night']],
  [
    '«#name».enter_text("Zoë\\nLee")',
    /^Entered text into/,
    'document.getElementById("name").value',
    'Zoë Lee',
  ],
  [
    '«#name».send_keys({"key":"a","ctrlKey":true},{"key":"Delete"})',
    /Pressed Ctrl\+a, Delete on/,
    'document.getElementById("name").value',
    '',
  ],
  // The entry stands there only once the server has named it.
  ['«#town».send_keys({"key":"u"},{"key":"Enter"})', /^Pressed/, 'log.at(-1)', 'Ulm'],
  ['«#digits».enter_text("one")', /^Entered/, 'digits.value', 'one'],
  // The page takes the keyboard elsewhere meanwhile.
  ['«#late».enter_text("Night")', /^Entered/, 'late.value', 'Night'],
  ['«#story».enter_text("a\\nb")', /^Entered/, 'story.value', 'a\nb'],
  ['«#editor».enter_text("new")', /^Entered/, 'editor.innerText.trim()', 'new'],
  ['«#day».enter_text("2027-03-04")', /^Entered/, 'day.value + log', '2027-03-04day'],
  // What people see of it the page has drawn.
  ['«#disk».enter_text("60")', /^Entered/, 'disk.value + log', '60disk'],
  ['«#color».select({text: "Blue"}, "exact")', /^Chose "Blue" in/, 'log', ['color b']],
  ['«#color».select({}, "any")', /^Chose "Red" in/, 'log', ['color r']],
  ['«#alert».click()', /The page said "Careful", which was accepted/, 'log', ['after alert']],
  ['«#ask».click()', /Sure\?/, 'log', [true]],
  ['wait(10)', 'Waited for 0.01 seconds.', '1', 1],
  ['echo("Hello")', 'Hello', '1', 1],
  ['set_cookie({name: "a", value: "1"})', 'Set the cookie "a".', 'document.cookie', 'a=1'],
  ['remove_cookie({name: "a"})', 'Removed the cookie "a".', 'document.cookie', ''],
  [
    'set_viewport({size: {width: 900, height: 600}})',
    /900 pixels wide/,
    'innerWidth + "x" + innerHeight',
    '900x600',
  ],
  ['evaluate_js("say(1); log.length")', 'Ran the script; it gave "1".', 'log', [1]],
];

test('A field for files that the page does not hold stays in its form', async () => {
  const places = await stage.value(`(async () => {
    const form = document.createElement('form');
    const field = form.appendChild(Object.assign(document.createElement('input'), { type: 'file' }));
    field.onclick = () => false;
    field.click();
    const during = [form.isConnected, field.form === form];
    field.dispatchEvent(new Event('change'));
    await new Promise(resolve => setTimeout(resolve, 50));
    return [during, [form.isConnected, field.form === form]];
  })()`);
  expect(places).toEqual([
    [true, true],
    [false, true],
  ]);
});

test.each(table)('%s', async (line, sentence, question, answer) => {
  const result = await stage.step(line);
  expect(result).toMatchObject({ status: 'Passed', logInfo: expect.stringMatching(sentence) });
  expect(await stage.value(question)).toEqual(answer);
});

test.each([
  ['with the mouse', 'false', '#handle', '#place', ['take handle', 'drop place']],
  ['of the browser', 'false', '#card', '#bin', ['bin got the card']],
  ['simulated', 'true', '#card', '#bin', ['bin got the card']],
])('A drag %s', async (_name, isHtml5, from, to, felt) => {
  await stage.step(`«${from}».click_and_hold({isHtml5:${isHtml5}})`);
  const result = await stage.step(`«${to}».release({isHtml5: ${isHtml5}, steps: 5})`);
  expect(result.logInfo).toMatch(/^Released .+ on /);
  expect(await stage.value('log')).toEqual(felt);
});

test('A drag that has moved something fails where nothing answers it, and tells where it stays', async () => {
  const drag = async (hasMoved: string) => {
    await stage.step('«#handle».click_and_hold({isHtml5:false})');
    return stage.step(`«#place».release({isHtml5: false, hasMoved: ${hasMoved}})`);
  };
  const because = expect.stringMatching(/^Could not drag .+: the page has not answered\.$/);
  expect(await drag('true')).toMatchObject({ status: 'Failed', logInfo: because });
  expect((await drag('undefined')).remark).toMatchObject({ words: expect.stringContaining('has changed') });
  expect((await drag('false')).remark).toBeUndefined();
  await stage.value('void (onpointermove = ({ clientX }) => { place.title = clientX })');
  expect(await drag('true')).toMatchObject({
    status: 'Passed',
    remark: { words: expect.stringContaining('has not moved') },
  });
  await stage.value(`onpointermove = null, place.removeAttribute('title')`);
});

test('A page that waits whether a click becomes a double one does what was clicked, and knows a double click', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="count"><b id="one">One</b> <b id="two">Two</b></p>');
    let presses = 0, timer;
    count.onpointerup = ({ target }) => {
      clearTimeout(timer);
      presses++;
      timer = setTimeout(() => { say(presses + ' on ' + target.id); presses = 0; }, 400);
    };
  })()`);
  for (const step of ['«#one».click()', '«#two».click()', '«#two».double_click()', '«#name».enter_text("")'])
    await stage.step(step);
  expect(await stage.value('count.remove(), log.slice(0, 3)')).toEqual(['1 on one', '1 on two', '2 on two']);
});

test('A cell that takes the keyboard a moment after the first click keeps the field that a double click opens', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="cell" tabindex="0">31</p><input id="field" hidden>');
    cell.onclick = ({ detail }) => detail === 1 && requestAnimationFrame(() => cell.focus());
    cell.ondblclick = () => { field.hidden = false; field.focus(); };
    field.onblur = () => { field.hidden = true; };
  })()`);
  await stage.step('«#cell».double_click()');
  await stage.value('new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))');
  expect(await stage.value('[field.hidden, cell.remove(), field.remove()][0]')).toBe(false);
});

test('A menu of its own that a page opens by a further event comes with a right click', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="node">Node</p>');
    node.oncontextmenu = event => {
      if (!event.isTrusted) return;
      event.preventDefault();
      const own = new MouseEvent('contextmenu', { bubbles: true, cancelable: true });
      node.dispatchEvent(own);
      setTimeout(() => say(own.defaultPrevented ? 'closed' : 'open'));
    };
  })()`);
  await stage.step('«#node».right_click()');
  await expect.poll(() => stage.value('log')).toEqual(['open']);
  await stage.value('node.remove()');
});

test('What a page takes over once the keyboard has left its field is there when the next press ends', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="pay"><input id="sum"> <button id="add">Add</button></p>');
    let taken = '';
    sum.onblur = () => requestAnimationFrame(() => { taken = sum.value; });
    add.onclick = () => say(taken);
  })()`);
  for (const step of ['«#sum».enter_text("650")', '«#add».click()']) await stage.step(step);
  expect(await stage.value('pay.remove(), log')).toEqual(['650']);
});

test('A page that takes quick drags for presses', async () => {
  await stage.value(`(() => {
    let timer;
    // The browser would drag what is selected.
    getSelection().empty();
    handle.onpointerdown = () => { timer = setTimeout(() => { timer = undefined; }, 500); };
    onpointerup = () => say(timer ? 'pressed' : 'dragged');
  })()`);
  await stage.step('«#handle».click_and_hold({isHtml5:false})');
  await stage.step('«#place».release({isHtml5: false})');
  expect(await stage.value('handle.onpointerdown = onpointerup = null, log')).toContain('dragged');
});

test.each([
  ['with the mouse', 'false'],
  ['simulated', 'true'],
])('A drag %s fails where the page takes something along and puts it back', async (_name, isHtml5) => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="list"><b id="one">One</b> <b id="two">Two</b> <b>Three</b></p>');
    const follow = ({ clientX }) => { one.style.cssText = 'position: relative; left: ' + clientX / 2 + 'px'; };
    list.onpointerdown = () => { list.onpointermove = follow; };
    list.ondragover = event => { event.preventDefault(); follow(event); };
    list.onpointerup = list.ondrop = () => {
      list.onpointermove = null;
      one.style.cssText = '';
      if (!list.title) two.after(one);
    };
  })()`);
  const drag = async (way: number) => {
    await stage.step(`«#one».click_and_hold({isHtml5: ${isHtml5}})`);
    return stage.step(
      `«#two».release({isHtml5: ${isHtml5}, hasMoved: true, outcome: {changed: "dragged", way: ${way}}})`,
    );
  };
  const isTaken = await drag(1);
  expect([isTaken.status, isTaken.remark]).toEqual(['Passed', undefined]);
  await stage.value('list.prepend(one), list.title = "full"');
  expect(await drag(1)).toMatchObject({
    status: 'Failed',
    logInfo: expect.stringMatching(/^Could not drag .+: the page has put it back\.$/),
  });
  // The last run may have left it there.
  expect((await drag(-1)).remark).toMatchObject({ words: expect.stringContaining('as it was before') });
  await stage.value('list.remove()');
});

test('Tiles that change places in pictures, during which the page hears no pointer', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="tiles" style="display: flex"><b>Cash</b><b>Queue</b><b id="staff">Staff</b></p><style>::view-transition-group(*) { animation-duration: 0.4s }</style>');
    for (const tile of tiles.children) tile.style.cssText = 'width: 120px; height: 60px; view-transition-name: ' + tile.textContent;
    getSelection().empty();
    let last;
    tiles.onpointerdown = () => { staff.style.pointerEvents = 'none'; tiles.style.userSelect = 'none'; };
    tiles.onpointermove = ({ target }) => {
      if (!staff.style.pointerEvents || target === last || target === tiles) return;
      last = target;
      document.startViewTransition(() => target.before(staff));
    };
    onpointerup = () => { onpointerup = null; staff.style.pointerEvents = ''; };
  })()`);
  await stage.step('«#staff».click_and_hold({isHtml5: false})');
  await stage.step('«#tiles b:first-child».release({isHtml5: false, place: {x: 30, y: 50}})');
  expect(
    await stage.value('const said = tiles.textContent; tiles.nextSibling.remove(); tiles.remove(); said'),
  ).toBe('StaffCashQueue');
});

test('A simulated drag begins where it was pressed: trees measure from there how deep something goes', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', '<p id="tree"><i id="leaf" draggable="true">Leaf</i><i id="branch">Branch</i></p>');
    tree.style = 'width: 200px; display: grid';
    let from;
    leaf.ondragstart = event => { from = event.clientX; };
    branch.ondragover = event => event.preventDefault();
    branch.ondrop = event => say('moved by ' + (event.clientX - from));
  })()`);
  await stage.step('«#leaf».click_and_hold({isHtml5: true, place: {x: 80, y: 50}})');
  await stage.step('«#branch».release({isHtml5: true, place: {x: 20, y: 50}})');
  expect(await stage.value('tree.remove(), log')).toEqual(['moved by -120']);
});

test.each([
  [
    'nothing takes it where it is dropped',
    'isHtml5: true',
    '#card',
    '#handle',
    'takes nothing there',
    'false',
  ],
  ['the page begins none', 'isHtml5: true', '#paper', '#bin', 'takes nothing there', 'false'],
  ['nothing is drawn', 'isHtml5: false', '#paper', '#paper', 'has changed with it', 'false'],
  ['something is drawn', 'isHtml5: false', '#paper', '#paper', undefined, 'true'],
])('A drag where %s', async (_case, how, from, to, remark, draws) => {
  await stage.value(`(() => {
    document.getElementById('paper')?.remove();
    const paper = Object.assign(document.createElement('canvas'), { id: 'paper', width: 90, height: 90 });
    paper.ondragstart = () => false;
    paper.onpointermove = ({ buttons, offsetX }) =>
      buttons && ${draws} && paper.getContext('2d').fillRect(offsetX, 9, 1, 1);
    paper.getContext('2d').fillRect(0, 0, 5, 5);
    document.body.prepend(paper);
  })()`);
  await stage.step(`«${from}».click_and_hold({${how.replace(' ', '')}})`);
  const result = await stage.step(`«${to}».release({${how}, place: {x: 90, y: 50}})`);
  await stage.value('paper.remove()');
  expect(result).toMatchObject({ status: 'Passed' });
  expect(result.remark && inEnglish(result.remark)).toEqual(remark && expect.stringContaining(remark));
});

test('What shows only under the pointer is not taken for another that shows', async () => {
  await stage.step('«#eggs».hover()');
  const click = await stage.record('«#eggs button».click()');
  await stage.step('«#milk».hover()');
  expect((await stage.executor.executeSingleStep(click)).logInfo).toBe('Clicked the "Delete" button.');
  expect(await stage.value('log')).toEqual(['eggs']);
  const addRow = `const row = eggs.cloneNode(true); row.id = 'new'; row.firstChild.data = 'Flour '; row.lastElementChild.onclick = () => say('flour'); eggs.before(row)`;
  await stage.value(`(() => { ${addRow} })()`);
  await stage.step('«#milk».hover()');
  expect((await stage.executor.executeSingleStep(click)).logInfo).toBe('Clicked the "Delete" button.');
  expect(await stage.value('log')).toEqual(['eggs', 'eggs']);
  await stage.value('document.getElementById("new").remove()');
});

const edge =
  '#strip:not(:hover) b { display: none } b { position: absolute; left: 92px; width: 8px; height: 20px }';

test.each([
  [
    'waits outside of the page',
    'b { position: relative; left: -999em } #strip:hover b { left: 0 }',
    'x',
    '«b».click()',
  ],
  [
    'has no room before',
    'b { display: inline-flex; width: 0; overflow: hidden } #strip:hover b { width: 20px }',
    '<svg width="20" height="20" viewBox="0 0 9 9" style="overflow: hidden"><path d="M0 0l9 9"/></svg>',
    '«b svg».click()',
  ],
  ['has no size before', '#strip:hover b::after { content: "x" }', '', '«b».click()'],
  [
    'floats',
    '#strip:hover b::after { content: ""; float: left; width: 99px; height: 20px }',
    '',
    '«b».click()',
  ],
  ['comes to the pointer', edge, '', '«#strip».click({place: {x: 96, y: 50}})'],
])('A sign that %s', async (_case, style, text, press) => {
  const strip = 'position: relative; width: 100px; height: 20px; background: #cde';
  const sign = `<style>${style}</style><b onclick="say('sign')">${text}</b>`;
  const html = JSON.stringify(`<div id="strip" style="${strip}">${sign}</div>`);
  await stage.value(`document.body.insertAdjacentHTML('afterbegin', ${html})`);
  await stage.step('«#strip».hover()');
  const step = await stage.record(press);
  await stage.step('«#milk».hover()');
  expect((await stage.executor.executeSingleStep(step)).logInfo).toMatch(/^Clicked/);
  expect(await stage.value('strip.remove(), log')).toEqual(['sign']);
});

test('A box to tick that only the style of its label draws, beside the label and far down', async () => {
  await stage.value(`document.body.insertAdjacentHTML('beforeend', \`<label id="tick" onclick="say('ticked')">
    <style>#tick { display: block; position: relative; width: 8px; margin: 2000px 40px }
      #tick::before { content: ''; position: absolute; left: -24px; width: 16px; height: 16px }</style>
    <i style="position: absolute; width: 1px; height: 1px; overflow: hidden">Ann</i></label>\`)`);
  await stage.step('«#tick».click()');
  expect(await stage.value('tick.remove(), log')).toEqual(['ticked']);
});

test('A toolbar that hides from who writes, and a dialog that hears no key until it stands', async () => {
  await stage.value(`(() => {
    document.body.insertAdjacentHTML('afterbegin', \`<div id="sheet" style="opacity: 0; transition: opacity 20ms">
      <input id="title"> <button id="up" onclick="say('up')">Up</button></div>\`);
    const [field, button] = sheet.children;
    field.oninput = () => button.remove();
    onmousemove = () => sheet.append(button);
  })()`);
  const press = await stage.record('«#up».click()');
  await stage.step('«#title».click()');
  await stage.value(`(() => {
    sheet.style.opacity = 1;
    setTimeout(() => { title.onkeydown = ({ key }) => key === 'Enter' && say('named ' + title.value) }, 300);
  })()`);
  await stage.step('«#title».enter_text("rye")');
  await stage.step('«#title».send_keys({"key":"Enter"})');
  expect((await stage.executor.executeSingleStep(press)).logInfo).toBe('Clicked the "Up" button.');
  expect(await stage.value('onmousemove = null, sheet.remove(), log')).toEqual(['named rye', 'up']);
});

test('A healed element is told as such, and found at once by the next replay', async () => {
  const click = await stage.record('«#save».click()');
  await stage.value('save.textContent = "Save all", save.id = "store"');
  const replay = async () => {
    const start = Date.now();
    const { find, logInfo } = await stage.executor.executeSingleStep(click);
    expect(logInfo).toContain('Save all');
    expect(find?.healedSelector).toMatchObject({ text: 'Save all' });
    return Date.now() - start;
  };
  const firstMs = await replay();
  expect(await replay()).toBeLessThan(firstMs / 2);
  stage.executor.shortCircuitStepRetries();
  const strict = click.replace(/\)(?=\.click)/, ', {"autoHealOptions":{"isAutoHealAuthorized":false}})');
  expect((await stage.executor.executeSingleStep(strict)).status).toBe('Failed');
  stage.executor.clearStepRetryShortCircuit();
  expect(await stage.value('log')).toEqual(['saved', 'saved']);
  await stage.value('store.textContent = "Save", store.id = "save"');
});

test('Who asks hears what the element of a step of an earlier version is known by now', async () => {
  await stage.step('«#eggs».hover()');
  const click = await stage.record('«#eggs button».click()');
  const [sign = '', name = ''] = /(?:own_row|stands_by): "([^"]*)", /.exec(click) ?? [];
  const earlier = click.replace(sign, '').replace(/page_language: "[^"]*", /, '');
  const learned: unknown[] = [];
  const tellLearned = (selector: object) => learned.push(JSON.stringify(selector));
  await stage.executor.executeSingleStep(earlier, { tellLearned });
  await stage.executor.executeSingleStep(click, { tellLearned });
  expect(learned).toEqual([expect.stringContaining(`"${name}"`)]);
});

test('Another name beside an element is told, until the step knows it', async () => {
  const greet = (name: string) => stage.value(`hello.firstChild.textContent = "Good morning, ${name}"`);
  await stage.value(`document.body.insertAdjacentHTML('beforeend',
    '<div id="hello" style="position: fixed; top: 9em; z-index: 9"><p></p><button onclick="say(1)">Start</button></div>')`);
  await greet('Kay');
  const click = await stage.record('«#hello button».click()');
  await greet('Hugo');
  let learned = '';
  const tellLearned = ({ lone_row }: { lone_row?: string }) => {
    learned = JSON.stringify(lone_row);
  };
  expect(await stage.executor.executeSingleStep(click, { tellLearned })).toMatchObject({
    logInfo: expect.stringContaining('"Good morning, Hugo", where "Good morning, Kay" stood'),
    find: { healedSelector: { text: 'Start' } },
  });
  const since = click.replace(/(?<=lone_row: )"[^"]*"/, () => learned);
  expect((await stage.executor.executeSingleStep(since)).find?.healedSelector).toBeUndefined();
  expect(await stage.value('hello.remove(), log')).toEqual([1, 1]);
});

test('What a long list does not hold until it is scrolled', async () => {
  await stage.value('rows.scrollTop = 2000');
  await stage.value('new Promise(requestAnimationFrame)');
  const click = await stage.record('«#rows p:nth-child(2)».click()');
  await stage.value('rows.scrollTop = 0');
  await stage.value('new Promise(requestAnimationFrame)');
  expect((await stage.executor.executeSingleStep(click)).status).toBe('Passed');
  expect(await stage.value('log')).toEqual(['Row 101']);
});

test('Frames of the same site and of others, scrolled into view', async () => {
  for (const frame of ['#inner', '#foreign']) {
    expect((await stage.step(`«${frame}».switch_context_to()`)).logInfo).toMatch(/^Went into/);
    expect((await stage.step('«#inside».click()')).logInfo).toBe('Clicked the "Inside" button.');
    expect(await stage.value('document.getElementById("inside").textContent')).toBe('Pressed');
    await stage.step('switch_context_to("root")');
  }
  expect((await stage.step('find_first({"primarySelectors":{"css_query":"#buy"}}).click()')).status).toBe(
    'Passed',
  );
  expect(await stage.value('log')).toEqual(['bought']);
});

test('Tabs, downloads and PDFs', async () => {
  await stage.step('«#tab».click()');
  expect((await stage.step('await_tab({selector_type: "tab", title: "Next", uuid: "second"})')).logInfo).toBe(
    'The tab "Next" is open.',
  );
  await stage.step('find_tab({selector_type: "tab", uuid: "second"}).switch_context_to()');
  expect(await stage.value('document.title')).toBe('Next');
  await stage.step('find_tab("initial").switch_context_to()');
  expect(await stage.value('document.title')).toBe('Workbench');

  await stage.step('«#csv».click()');
  const file = 'check_download({file_mime_type: "text/csv", file_name: "orders.csv", file_size_bytes: 14})';
  expect((await stage.step(`await_download().${file}`)).logInfo).toBe(
    'The file "orders.csv" was downloaded.',
  );

  await stage.step('«#pdf».click()');
  const shown = await stage.step('await_pdf({"uuid":"the-pdf"}).check_download({file_name: "invoice.pdf"})');
  expect(shown.logInfo).toBe('The file "invoice.pdf" was downloaded.');
  // Whoever else works on this machine finds the server, but not the file.
  const { viewerBaseUrl } = stage.executor.getExecutionContext().pdfServerContext;
  expect((await fetch(new URL('/invoice.pdf', viewerBaseUrl))).status).toBe(403);
  await stage.step('find_tab({selector_type: "tab", uuid: "the-pdf"}).switch_context_to()');
  const total =
    'find_first({"primarySelectors":{"css_query":".textLayer span"}}).extract_attribute("innerText")';
  expect(await stage.step(`${total}.evaluate_condition("equals", "Total 20 EUR").assert()`)).toMatchObject({
    status: 'Passed',
  });
  await stage.step('find_tab("initial").switch_context_to()');
});

test('A step after one that leaves the page acts on the new page', async () => {
  const save = await stage.record('«#save».click()');
  await stage.step('«#next».click()');
  const result = await stage.executor.executeSingleStep(save);
  expect(result.status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Saved on the next page');
  expect((await stage.step('navigate("back")')).logInfo).toBe('Went back.');
  expect((await stage.step('navigate("reload")')).logInfo).toBe('Loaded the page again.');
  expect(await stage.value('document.title')).toBe('Workbench');
});

test('A step comes after what the last one has asked the server for', async () => {
  await stage.value(`document.body.insertAdjacentHTML('afterbegin', '<button id="create">Create</button>'),
    create.onclick = () => fetch('/slow-upload').then(() => fetch('/echo')).then(() => log.push('created'))`);
  await stage.step('«#create».click()');
  await stage.step('«#save».click()');
  expect(await stage.value('log')).toEqual(['created', 'saved']);

  await stage.value(`create.onclick = () => setTimeout(async () => {
    await fetch('/slow-upload');
    sessionStorage.created = 'yes';
  }, 50)`);
  await stage.step('«#create».click()');
  await stage.step('navigate("reload")');
  expect(await stage.value('sessionStorage.created')).toBe('yes');
});

test('What a click fetches is waited for: rows, cookies and options', async () => {
  const choose = await stage.record('«#color».select({text: "Late"}, "exact")');
  await stage.value(`{
    setTimeout(() => { document.body.insertAdjacentHTML('beforeend', '<i class="late"></i>'); }, 300);
    setTimeout(() => { document.cookie = 'late=1'; }, 600);
    setTimeout(() => { color.add(new Option('Late')); }, 900);
  }`);
  for (const [step, answer] of [
    ['find_all({"primarySelectors":{"css_query":".late"}}).count().as("rows")', 'Kept "1"'],
    ['find_cookie({name: "late"}).extract_attribute("value").as("cookie")', 'Kept "1"'],
    [choose, 'Chose "Late"'],
  ] as const)
    expect((await stage.executor.executeSingleStep(step)).logInfo).toContain(answer);
});
