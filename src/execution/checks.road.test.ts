import type { AxeResults } from 'axe-core';
import { beforeEach, expect, test } from 'vitest';
import { inEnglish } from '../model/page/index.ts';
import { pages } from './testing/pages.ts';
import { sharedStage } from './testing/shared-stage.ts';

const stage = sharedStage(pages);
beforeEach(() => stage.open(''));

const all = (css: string) => `find_all({"primarySelectors":{"css_query":"${css}"}})`;
const text = (css: string) => `«${css}».extract_attribute("innerText")`;

test.each([
  [`${text('#heading')}.evaluate_condition("equals", "Order 12").assert()`, 'is "Order 12".'],
  [`${text('#heading')}.evaluate_condition("contains", "ORDER", {caseInsensitive: true}).assert()`, 'Order'],
  [`${text('#heading')}.evaluate_condition("matches_regex", "/\\\\d+$/").assert()`, 'Order'],
  ['«#heading».extract_attribute("data-kind").evaluate_condition("equals", "title").assert()', 'data-kind'],
  [
    '«#heading».extract_attribute("color", {extraction_type: "css"}).evaluate_condition("equals", "rgb(1, 2, 3)").assert()',
    'color',
  ],
  ['«#asleep».extract_attribute("disabled").evaluate_condition("equals", "true").assert()', 'disabled'],
  ['«#color».extract_attribute("chosenText").evaluate_condition("equals", "Red").assert()', 'is "Red"'],
  [`${all('li')}.count().evaluate_condition("greater_than", "2").assert()`, 'is "3"'],
  ['«#heading».evaluate_presence("present").assert()', 'is there'],
  [
    'get_current_location().extract_attribute("pathname").evaluate_condition("equals", "/").assert()',
    'pathname',
  ],
  ['find_cookie({name: "nothing"}).evaluate_presence("not_present").assert()', 'is not there'],
  ['«#heading».evaluate_presence("present").conditional_if()', 'is there'],
  ['evaluate_js("1 + 1").conditional_if()', 'gave "2"'],
  ['conditional_end()', 'ends here'],
])('%s holds', async (line, because) => {
  const result = await stage.step(line);
  expect(result).toMatchObject({ status: 'Passed', logInfo: expect.stringContaining(because) });
});

test('There are none only after the page has had a moment to draw them', async () => {
  const late = 'document.body.insertAdjacentHTML("beforeend", "<i class=late>Late</i>")';
  await stage.value(`void setTimeout(() => { ${late} }, 150)`);
  const none = `${all('.late')}.count().evaluate_condition("equals", "0").assert()`;
  expect((await stage.step(none)).status).toBe('Failed');
});

const laterThere = `document.body.insertAdjacentHTML("beforeend", "<p class=late>Refused</p>")`;
test.each([
  [
    'shows that it is loading',
    `document.body.insertAdjacentHTML("beforeend", "<p id=wait>Loading…</p>"), setTimeout(() => { wait.remove(); ${laterThere} }, 900)`,
  ],
  [
    'has no answer of its server yet',
    `(async () => { for (let at = 0; at < 4; at++) await fetch("/slow-upload"); ${laterThere} })()`,
  ],
])('Nothing is absent as long as the page %s', async (_name, change) => {
  await stage.value(`${laterThere}, 0`);
  const lines = await Promise.all(
    ['evaluate_presence("not_present").assert()', 'evaluate_presence("present").conditional_if()'].map(
      check => stage.record(`«.late».${check}`),
    ),
  );
  const outcomes = [];
  for (const line of lines) {
    await stage.value(`document.querySelector(".late").remove(), void ${change}`);
    outcomes.push((await stage.executor.executeSingleStep(line)).status);
  }
  expect(outcomes).toEqual(['Failed', 'Passed']);
});

test.each([
  ['<button aria-disabled="true">Pay</button>', 'button', 'disabled'],
  ['<fieldset disabled><input></fieldset>', 'input', 'disabled'],
  ['<div role="checkbox" aria-checked="true">News</div>', 'div', 'checked'],
])('%s is what people see that it is', async (html, css, state) => {
  await stage.value(`document.body.innerHTML = ${JSON.stringify(html)}`);
  const check = (is: string) =>
    stage.step(`«${css}».extract_attribute("${state}").evaluate_condition("equals", "${is}").assert()`);
  expect([(await check('true')).status, (await check('false')).status]).toEqual(['Passed', 'Failed']);
});

test('A check from before that passes whatever is chosen says so', async () => {
  const whole = `${text('#color')}.evaluate_condition("equals", "Red Blue Green").assert()`;
  expect(await stage.step(whole)).toMatchObject({
    status: 'Passed',
    remark: { words: expect.stringContaining('Pick the element again') },
  });
});

test.each([
  ['checked', 'so the check compares nothing'],
  ['aria-invalid', undefined],
])('An empty %s of a heading', async (attribute, remark) => {
  const empty = `«#heading».extract_attribute("${attribute}").evaluate_condition("equals", "").assert()`;
  const result = await stage.step(empty);
  expect(result.status).toBe('Passed');
  expect(result.remark?.words).toEqual(remark && expect.stringContaining(remark));
});

test('A text by which its element is looked for says only that it is there', async () => {
  const chosen = (comparator: string, value: string) =>
    `find_one({selector: {selector_type: "element", tag_name: "h1", text: "Order 12", uuid: "h"}, configuration: {propertyPreferences: {text: {comparator: "${comparator}", intended: true, value: "${value}"}}}}).extract_attribute("innerText").evaluate_condition("equals", "Order 12").assert()`;
  const [whole, part] = [
    await stage.step(chosen('equals', 'Order 12')),
    await stage.step(chosen('contains', 'Order')),
  ];
  expect([whole.status, part.status]).toEqual(['Passed', 'Passed']);
  expect(whole.remark?.words).toContain('only says that it is there');
  expect(part.remark?.words ?? '').not.toContain('only says');
});

test('A property of style that there is none of', async () => {
  const line =
    '«#heading».extract_css_properties("colour").evaluate_condition("does_not_equal", "red").assert()';
  expect((await stage.step(line)).remark?.words).toContain('so the check compares nothing');
});

test('Whoever looks for a text that has turned out empty has checked nothing', async () => {
  await stage.value('heading.title = "", 0');
  const { remark: isEmpty } = await stage.step('«#heading».extract_attribute("title").as("gone")');
  expect(isEmpty?.words).toContain('is empty');
  const holds = (expected: string) =>
    stage.step(`${text('#heading')}.evaluate_condition("contains", "${expected}").assert()`);
  expect(await holds('{{@gone}}')).toMatchObject({
    status: 'Failed',
    logInfo: expect.stringContaining('is empty'),
  });
  const remark = { words: expect.stringContaining('compares nothing') };
  expect(await holds('')).toMatchObject({ status: 'Passed', remark });
  const differs = (expected: string) =>
    stage.step(`${text('#heading')}.evaluate_condition("does_not_equal", "${expected}").assert()`);
  expect((await differs('{{@gone}}')).status).toBe('Failed');
  expect((await differs('')).status).toBe('Passed');
});

test('An assertion waits for its value, and says what it found in its place', async () => {
  await stage.value('setTimeout(() => { heading.textContent = "Paid"; }, 300), 0');
  const paid = `${text('#heading')}.evaluate_condition("equals", "Paid")`;
  expect((await stage.step(`${paid}.assert()`)).status).toBe('Passed');
  await stage.value('heading.textContent = "Open"');
  const failed = await stage.step(`${paid}.assert({onFailure: "FailTestAtEnd"})`);
  const shortReason = expect.stringContaining('is "Open", but the test expects that it equals "Paid"');
  expect(failed).toMatchObject({ status: 'Failed', assertResult: { success: false, shortReason } });
  expect(failed.onFailure).toBe('FailTestAtEnd');
});

test.each([
  ['evaluate_js("none.such")', undefined],
  ['«#heading».extract_attribute("id").evaluate_condition("equals", "other")', undefined],
  ['«#heading».extract_attribute("id").evaluate_condition("less_than", "5")', undefined],
  ['«#heading».extract_attribute("id").evaluate_condition("less_than", "five")', true],
  ['«#heading».extract_attribute("id").evaluate_condition("matches_regex", "(")', true],
  ['«#heading».extract_attribute("id").evaluate_condition("equals", "{{@typo}}")', true],
  ['evaluate_js("1 +")', true],
  ['find_first({"primarySelectors":{"css_query":"p["}}).evaluate_presence("present")', true],
  ['evaluate_ai_prompt("Is it red?", {})', true],
])('Whether %s could be judged is another question than whether it holds', async (value, isOpen) => {
  const { status, isConditionalFailure } = await stage.step(`${value}.conditional_if()`);
  expect([status, isConditionalFailure]).toEqual(['Failed', isOpen]);
});

test('A flow as a step fails as its steps do; a condition in it that does not hold is no failure', async () => {
  const address = (is: string) =>
    `get_current_location().extract_attribute("pathname").evaluate_condition("equals", "${is}")`;
  const script = (...lines: string[]) => ({ id: 'inner', script: lines.join('\n') });
  const { flows } = (stage.executor as any).session.context;
  const run = (flow: object) => {
    flows.splice(0, flows.length, flow);
    return stage.step('evaluate_flow({"id":"inner"}, {})');
  };
  const block = [`${address('/b')}.conditional_if()`, 'echo("never")', 'conditional_end()', 'echo("last")'];
  expect(await run(script(...block))).toMatchObject({
    status: 'Passed',
    logInfo: 'Ran the flow with 2 steps.',
  });
  for (const idle of [script(), script(...block.slice(0, 3))])
    expect((await run(idle)).remark?.words).toBe('None of its steps ran.');
  const lasting = `${address('/b')}.assert({onFailure: "FailTestAtEnd"})`;
  expect(await run(script(lasting, 'echo("last")'))).toMatchObject({
    status: 'Failed',
    onFailure: 'FailTestAtEnd',
  });
});

test('An element that has gone is absent, whatever resembles it', async () => {
  const absent = await stage.record('«#save».evaluate_presence("not_present").assert()');
  const present = await stage.record('«#save».evaluate_presence("present").conditional_if()');
  expect((await stage.executor.executeSingleStep(absent)).status).toBe('Failed');
  await stage.value('save.remove()');
  expect((await stage.executor.executeSingleStep(absent)).status).toBe('Passed');
  expect((await stage.executor.executeSingleStep(present)).status).toBe('Failed');
});

test('What the user has described is absent as soon as nothing fits, however long it would be waited for', async () => {
  const line = await stage.record('«#heading».evaluate_presence("not_present").assert()');
  const text = '{"comparator":"equals","intended":true,"value":"None"}';
  const described = `{selector: $1, configuration: {"propertyPreferences":{"text":${text}}}}`;
  const options = '{"waitUntil":{"timeoutSeconds":900}}';
  const step = line.replace(/(\{.*\})(?=\)\.evaluate)/, `${described}, ${options}`);
  expect((await stage.executor.executeSingleStep(step)).status).toBe('Passed');
});

test('Who has described several elements is told which one was taken', async () => {
  await stage.value('heading.insertAdjacentHTML("afterend", "<p id=parcels><button>Ship 1</button></p>")');
  const line = await stage.record('«#parcels button».click()');
  const text = '{"comparator":"contains","intended":true,"value":"Ship"}';
  const described = `{selector: $1, configuration: {"propertyPreferences":{"text":${text}}}}`;
  const step = line.replace(/(\{.*\})(?=\)\.click)/, described);
  await stage.value('parcels.innerHTML += "<button>Ship 2</button>"');
  expect(await stage.executor.executeSingleStep(step)).not.toHaveProperty('remark');
  await stage.value('parcels.innerHTML = "<button>Ship 3</button><button>Ship 4</button>"');
  const { remark } = await stage.executor.executeSingleStep(step);
  expect(remark && inEnglish(remark)).toBe(
    '2 elements meet the selected criteria, and the first of them was taken.',
  );
});

test('What nobody sees is not there, and a message with other words is told as changed', async () => {
  await stage.value(
    'heading.insertAdjacentHTML("afterend", `<div id="fold"><p id="told">Order saved</p></div>`)',
  );
  const present = await stage.record('«#told».evaluate_presence("present").assert()');
  const absent = await stage.record('«#told».evaluate_presence("not_present").assert()');
  const folded = 'fold.style = "height: 0; overflow: hidden"';
  for (const style of [
    'told.style.visibility = "hidden"',
    'document.body.style.opacity = 0',
    folded,
    'told.style = "position: fixed; top: -9em"',
    'told.style.transform = "scale(0)"',
  ]) {
    await stage.value(style);
    expect((await stage.executor.executeSingleStep(present)).status).toBe('Failed');
    expect((await stage.executor.executeSingleStep(absent)).status).toBe('Passed');
    await stage.value('told.style = fold.style = document.body.style = ""');
  }
  await stage.value('told.textContent = "Order failed"');
  expect(await stage.executor.executeSingleStep(present)).toMatchObject({
    status: 'Passed',
    logInfo: 'The <p> element with text "Order failed" is there. It has changed since the step was recorded.',
    find: { healedSelector: { text: 'Order failed' } },
  });
});

test('Nothing is absent only because its frame has been drawn anew', async () => {
  await stage.step('«#inner».switch_context_to()');
  const absent = await stage.record('«#inside».evaluate_presence("not_present").assert()');
  const page = stage.executor.getPageFrameContext().getCurrentPage();
  await page.evaluate(() => {
    const frame = document.querySelector('#inner')!;
    setTimeout(() => frame.replaceWith(frame.cloneNode()), 0);
  });
  await expect.poll(() => page.frames().length).toBe(3);
  expect((await stage.executor.executeSingleStep(absent)).status).toBe('Failed');
});

test('Nothing is absent from a page that has never come', async () => {
  const absent = await stage.record('«#save».evaluate_presence("not_present").assert()');
  await stage.value('location.href = "http://localhost:59999/"');
  const { status, logInfo } = await stage.executor.executeSingleStep(absent);
  expect([status, logInfo]).toEqual([
    'Failed',
    'Could not open http://localhost:59999/: the server refuses connections.',
  ]);
});

test('A wait for an element takes no longer than it was given', async () => {
  const present = await stage.record('«#heading».evaluate_presence("present").assert()');
  const awaited = present.replace(/\)(?=\.evaluate)/, ', {"waitUntil":{"timeoutSeconds":2}})');
  await stage.value(
    '(title => { title.remove(); setTimeout(() => document.body.prepend(title), 500); })(heading)',
  );
  expect((await stage.executor.executeSingleStep(awaited)).status).toBe('Passed');
  await stage.value('document.querySelector("#heading").remove()');
  const begun = performance.now();
  expect((await stage.executor.executeSingleStep(awaited)).status).toBe('Failed');
  // By itself, a find goes on for ten seconds more.
  expect(performance.now() - begun).toBeLessThan(10_000);
});

test('Where only the recorded path counts, another element can be there', async () => {
  const line = await stage.record(
    '«#heading».extract_attribute("id").evaluate_condition("equals", "other").assert()',
  );
  const byPath = line.replace(/\)(?=\.extract)/, ', {"onlyFindByXPath":true})');
  await stage.value('heading.outerHTML = "<h1 id=other>Something else</h1>"');
  expect((await stage.executor.executeSingleStep(byPath)).status).toBe('Passed');
});

test('What showed a value of the recording is found with that of the run', async () => {
  const shown = [{ variable: '{{@user.number}}', value: 'Order 12' }];
  const line = await stage.record(`${text('#heading')}.as("seen")`);
  const read = line.replace(/\)(?=\.extract)/, `, ${JSON.stringify({ shownValues: shown })})`);
  await stage.step('generate_random_string("Bill {{digit:5}}").as("number")');
  const { variables } = stage.executor.getExecutionContext();
  const number = variables['user.number']!.value;
  await stage.value(`heading.outerHTML = "<h1>Order 12</h1><h1>${number}</h1><h1>Bill</h1>"`);
  await stage.executor.executeSingleStep(read);
  expect(variables['user.seen']?.value).toBe(number);
});

test('The row of a number that is another one in each run is that of the present one', async () => {
  const rowOf = ([number, ...others]: string[]) =>
    `<tr><td>${[number, ...others].join('<td>')}<td><button onclick="document.title = '${number}'">Cancel</button>`;
  const show = (...rows: string[][]) => {
    const table = `<table>${[['Order', 'Name', 'State'], ...rows].map(rowOf).join('')}</table>`;
    return stage.value(`document.body.innerHTML = ${JSON.stringify(table)}, 0`);
  };
  await show(['HB-12', 'Ida Berg', 'Paid'], ['HB-11', 'Tom Ray', 'Open']);
  const options = JSON.stringify({ shownValues: [{ variable: '{{@user.order}}', value: 'HB-12' }] });
  const [read, press] = await Promise.all(
    [`${text('tr:nth-child(2) td:nth-child(3)')}.as("state")`, '«tr:nth-child(2) button».click()'].map(
      async step =>
        (await stage.record(step))
          .replace('tag_name:', 'spoken_row: "HB-12", tag_name:')
          .replace(/\)(?=\.(?:extract|click))/, `, ${options})`),
    ),
  );
  await stage.step('generate_random_string("HB-77").as("order")');
  await show(['HB-78', 'Ida Berg', 'Open'], ['HB-77', 'Mia Long', 'Sent'], ['HB-12', 'Ida Berg', 'Paid']);
  await stage.executor.executeSingleStep(read!);
  expect(stage.executor.getExecutionContext().variables['user.state']?.value).toBe('Sent');
  await stage.executor.executeSingleStep(press!);
  expect(await stage.value('document.title')).toBe('HB-77');

  await show(['HB-78', 'Ida Berg', 'Open'], ['HB-12', 'Ida Berg', 'Paid']);
  stage.executor.shortCircuitStepRetries();
  const { status } = await stage.executor.executeSingleStep(press!);
  stage.executor.clearStepRetryShortCircuit();
  expect([status, await stage.value('document.title')]).toEqual(['Failed', 'HB-77']);
});

test('Variables are made, used and kept from view', async () => {
  const { variables } = stage.executor.getExecutionContext();
  for (const line of [
    `${text('#heading')}.as("title")`,
    `${all('li')}.count().as("rows")`,
    'generate_random_string("{{digit:4}}-{{@rows}}").as("code")',
    'evaluate_js("({items: [{id: 7}]})").as("order")',
    'evaluate_js({"inlineSnippet":{"snippet_type":"javascript","body":"function f(input, callback, by = 1) { callback(input.variables.rows * by); }","parameters":[{"name":"by","default_value":"2"}]},"parameterOverrides":[{"name":"by","value":"{{@order.items[0].id}}"}]}).as("product")',
  ]) {
    expect((await stage.step(line)).status, line).toBe('Passed');
  }
  expect(variables['user.title']!.value).toBe('Order 12');
  expect(variables['user.code']!.value).toMatch(/^\d{4}-3$/);
  expect(variables['user.product']!.value).toBe(21);
  Object.assign(variables['user.code']!, { maskDisplay: true });
  for (const line of [
    'generate_random_string("{{@code}}").as("copy")',
    'evaluate_js("x => x.variables.code").as("copy")',
  ])
    expect((await stage.step(line)).logInfo).toBe('Kept "************" in the variable "copy".');
  expect(variables['user.copy']!.maskDisplay).toBe(true);
  await stage.step('«#name».enter_text("{{@title}} {{@order.items[0].id}}")');
  expect(await stage.value('document.getElementById("name").value')).toBe('Order 12 7');
  expect((await stage.step('«#name».enter_text("{{@unknown}}")')).logInfo).toBe(
    'Cannot resolve variable "unknown".',
  );

  await stage.step('«#secret».enter_text("hunter2")');
  const kept = await stage.step('«#secret».extract_attribute("value").as("password")');
  const compared = await stage.step(
    'get_variable_value(password).evaluate_condition("equals", "x").assert()',
  );
  const against = await stage.step(
    'get_variable_value(title).evaluate_condition("equals", "{{@password}}").assert()',
  );
  const echoed = await stage.step('echo("It is {{@password}}")');
  expect(variables['user.password']!.value).toBe('hunter2');
  expect(against.status).toBe('Failed');
  expect(JSON.stringify([kept, compared, against, echoed])).not.toContain('hunter2');
});

test('Requests: the answer is judged and kept, its cookies go into the browser', async () => {
  const request = (assertions: string) =>
    `send_http_request({"url":"${stage.url}/echo","method":"POST","body":"{{@n}}","authorization":{"type":"bearer","properties":{"token":"t"}},"assertions":[${assertions}],"variables":[{"name":"login","source":"json","target":"login"}],"options":{"loadResponseCookies":true}})`;
  await stage.step('generate_random_string("5").as("n")');
  const passed = await stage.step(
    request(
      '{"source":"status","assertion":"equals","value":201},{"source":"json","target":"body","assertion":"equals","value":"5"}',
    ),
  );
  expect(passed).toMatchObject({ status: 'Passed', data: { response: { status: 201 } } });
  expect(stage.executor.getExecutionContext().variables['user.login']!.value).toBe('Bearer t');
  expect(await stage.value('document.cookie')).toContain('session=abc');
  const failed = await stage.step(request('{"source":"status","assertion":"less_than","value":200}'));
  expect(failed.logInfo).toBe(
    'Assertion failed: The status of the response is "201", but the test expects that it is less than "200".',
  );
  const type = '{"source":"header","target":"content-type","assertion":"contains","value":"html"}';
  const refused = await stage.step(`send_http_request({"url":"${stage.url}/none","assertions":[${type}]})`);
  expect(refused).toMatchObject({ status: 'Passed', remark: { words: expect.stringContaining('error') } });
});

test('Uploads are waited for', async () => {
  await stage.value(`{
    const form = new FormData();
    form.set('file', new Blob(['content']), 'a.txt');
    fetch('/slow-upload', { method: 'POST', body: form }).then(() => { document.title = 'Uploaded'; });
  }`);
  expect((await stage.step('await_uploads()')).status).toBe('Passed');
  expect(await stage.value('document.title')).toBe('Uploaded');
});

test('Accessibility is checked in all frames, and fails from the severity that the step names', async () => {
  await stage.value('document.body.insertAdjacentHTML("beforeend", "<img src=x>")');
  const found = await stage.step('accessibility_check({"runInMainFrame":true})');
  expect(found).toMatchObject({
    status: 'Passed',
    remark: { words: 'The accessibility check found {} kinds of problems.' },
  });
  expect(JSON.stringify((found.data!.axeCoreResults as AxeResults).violations)).toContain('image-alt');
  const failed = await stage.step(
    'accessibility_check({"rules":["image-alt"],"failOn":{"severity":"serious"}})',
  );
  expect(failed.logInfo).toMatch(/^The accessibility check failed: .+ \(critical, 1 element\)/);
  // The page has two frames, one of another site.
  const pagesWithoutLanguage = async (more: string) => {
    const { data } = await stage.step(`accessibility_check({"rules":["html-has-lang"]${more}})`);
    return (data!.axeCoreResults as AxeResults).violations[0]!.nodes.length;
  };
  expect(await pagesWithoutLanguage('')).toBe(2);
  expect(await pagesWithoutLanguage(',"bypassCors":true')).toBe(3);
});
