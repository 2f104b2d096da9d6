import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Page } from '../execution/testing/stage.ts';
import { VORN_OVERLAY_ID } from '../model/page/dom/index.ts';
import { setIsOnRootPath } from '../trainer/store/slices/main-ui.ts';
import { resetReplayResponse } from '../trainer/store/slices/replay.ts';
import { activateSelection, cancelSelection } from '../trainer/store/slices/selections.ts';
import { startVisitor, type Visitor } from './testing/visitor.ts';

/** A tenth of a second of silence. */
const sound = Buffer.concat([
  Buffer.from(
    '524946462403000057415645666d74201000000001000100401f0000401f0000010008006461746100030000',
    'hex',
  ),
  Buffer.alloc(768, 128),
]).toString('base64');

const pages: Record<string, Page> = {
  '/unrecorded': `<button onclick="confirm('Cancel it?')">Cancel</button>
    <button id="save" onclick="showSaveFilePicker().catch(() => {})">Save</button>
    <canvas onwheel="event.preventDefault()"></canvas> <a href="#box">Box</a> <b draggable="true">Card</b>
    <my-share><template shadowrootmode="closed"><input type="range"></template></my-share>
    <audio controls src="data:audio/wav;base64,${sound}"></audio>
    <iframe srcdoc="<p style='height: 99px' ondragover='event.preventDefault()' ondrop='event.preventDefault()'>Sheet</p>"></iframe>
    <iframe id="far"></iframe><script>far.src = 'http://localhost:' + location.port + '/far'</script>`,
  '/far': '<button>Elsewhere</button>',
  '/desk': `<style>li:hover { background: #eee } #orders { height: 90px; overflow: auto }</style>
    <h1>Desk</h1> <b id="clock"></b> <output>3</output> <i id="old">Old</i> <b draggable="true" id="card">Card</b>
    <ul id="orders">${'<li>Order</li>'.repeat(40)}</ul><p style="height: 2000px">Below</p><script>
      setInterval(() => { clock.textContent = Date.now() }, 50);
      addEventListener('scroll', () => document.querySelector('h1').classList.toggle('small', scrollY > 0));
      orders.onmouseover = ({ target }) => { target.className = 'seen' };
      old.onauxclick = () => old.remove();
      card.ondragstart = () => setTimeout(() => { card.textContent = 'On its way' });
    </script>`,
  '/plan': `<svg width="300" height="200"><rect width="50" height="50"/></svg> <output onwheel="value = 4">3</output><script>
      const plan = document.querySelector('svg');
      plan.oncontextmenu = event => event.preventDefault();
      plan.onpointermove = ({ buttons, offsetX }) => buttons === 2 && plan.firstChild.setAttribute('x', offsetX);
    </script>`,
  '/invoices': '<a href="/invoice.pdf">Invoice</a>',
  // Nobody but the page gets it.
  '/invoice.pdf': ({ headers }, response) =>
    response
      .writeHead(headers['x-vorn-pdf-upload'] ? 403 : 200, { 'content-type': 'application/pdf' })
      .end('%PDF-1.4'),
};

let visitor: Visitor;
let training: Visitor['training'];
let page: Visitor['page'];
let point: Visitor['point'];
let click: Visitor['click'];

beforeAll(async () => {
  visitor = await startVisitor(pages);
  ({ training, page, point, click } = visitor);
});
afterAll(() => visitor?.end());

test.each([
  {
    deed: 'refuses a question of the page',
    act: async () => {
      page.once('dialog', dialog => dialog.dismiss());
      await click('button');
    },
  },
  {
    deed: 'zooms with the wheel',
    act: async () => {
      await page.mouse.move(...(await point('canvas')));
      await page.mouse.wheel({ deltaY: -100 });
    },
  },
  {
    deed: 'turns a number with the wheel, where nothing can be scrolled',
    path: '/plan',
    act: async () => {
      await page.mouse.move(...(await point('output')));
      await page.mouse.wheel({ deltaY: -100 });
    },
  },
  {
    deed: 'moves a plan with the right mouse button',
    path: '/plan',
    act: async () => {
      await page.mouse.move(...(await point('svg', 0.3)));
      await page.mouse.down({ button: 'right' });
      await page.mouse.move(...(await point('svg', 0.8)), { steps: 5 });
      await page.mouse.up({ button: 'right' });
    },
  },
  {
    deed: 'closes an entry with the middle mouse button',
    act: async () => {
      await page.evaluate(`document.querySelector('canvas').onauxclick = ({ target }) => target.remove()`);
      await page.click('canvas', { button: 'middle' });
    },
  },
  {
    deed: 'drags a link into a frame',
    act: async () => {
      const end = await point('iframe');
      await page.mouse.move(...(await point('a')));
      await page.mouse.down();
      await page.mouse.move(...end, { steps: 12 });
      await page.mouse.up();
    },
  },
  ...[
    ['in a frame where it may not lie', 'iframe'],
    ['in a frame of another server that takes none', '#far'],
  ].map(([where, frame]) => ({
    deed: `drops a card ${where}`,
    act: async () => {
      await vi.waitFor(() => expect(page.frames().some(each => each.url().endsWith('/far'))).toBe(true));
      const [x, y] = await point(frame!, 0.5, 0.95);
      await page.mouse.move(...(await point('b')));
      await page.mouse.down();
      await page.mouse.move(x, y, { steps: 12 });
      await page.mouse.up();
      await page.mouse.move(x + 9, y, { steps: 2 });
    },
  })),
  {
    deed: 'presses Escape while something is dragged in a drawing',
    act: async () => {
      await page.mouse.move(...(await point('canvas', 0.2)));
      await page.mouse.down();
      await page.mouse.move(...(await point('canvas', 0.8)), { steps: 5 });
      await page.keyboard.press('Escape');
      await page.mouse.up();
    },
  },
  {
    deed: 'is asked where to save a file',
    act: async () => {
      const session = await page.createCDPSession();
      await session.send('Page.setInterceptFileChooserDialog', { enabled: true });
      await click('#save');
    },
  },
  {
    deed: 'chooses something in a component that the page brings closed',
    act: () => click('my-share', { across: 0.2 }),
  },
  {
    deed: "plays a sound with the browser's own button",
    act: () => click('audio', { across: 0.08 }),
  },
  {
    deed: 'works in a frame while frames are ignored',
    act: async () => {
      const { setTrainerSettings } = await import('../shell/settings/settings.ts');
      setTrainerSettings({ ignoreIframes: true });
      const frame = await page.waitForFrame(each => each.url().endsWith('/far'));
      await (await frame.waitForSelector('button'))!.click();
      await vi.waitFor(() => expect(training.state().replay.replayResponse.level).toBe('warning'));
      setTrainerSettings({ ignoreIframes: false });
    },
  },
  {
    deed: 'works in the page while a form is open in the trainer',
    act: async () => {
      training.store.dispatch(setIsOnRootPath(false));
      await click('canvas');
    },
  },
])('whoever $deed is told that it is not recorded', async ({ act, path = '/unrecorded' }) => {
  training.store.dispatch(resetReplayResponse());
  await page.goto(visitor.url + path);
  await act();
  const said = () => training.state().replay.replayResponse;
  await vi.waitFor(() => expect(said()).toMatchObject({ level: 'warning', message: /not recorded/ }));
  // Also where they look.
  await page.waitForSelector('html > [popover]');
  expect(training.sentences().filter(sentence => /release/i.test(String(sentence)))).toEqual([]);
  training.store.dispatch(setIsOnRootPath(true));
});

test('whoever moves a plan with the space bar held is told that no step holds the key', async () => {
  await page.goto(`${visitor.url}/plan`);
  training.store.dispatch(resetReplayResponse());
  await page.keyboard.down('Space');
  await page.mouse.move(...(await point('svg', 0.3)));
  await page.mouse.down();
  await page.mouse.move(...(await point('svg', 0.8)), { steps: 5 });
  await page.mouse.up();
  await page.keyboard.up('Space');
  const said = () => training.state().replay.replayResponse.message;
  await vi.waitFor(() => expect(said()).toMatch(/the key that you held/));
});

test('nobody is told of what needs no step, nor of what a page does by itself', async () => {
  await page.goto(`${visitor.url}/desk`);
  training.store.dispatch(resetReplayResponse());
  const said = new Set<unknown>();
  const stop = training.store.subscribe(() => said.add(training.state().replay.replayResponse.message));
  const turn = async (selector: string, deltaY: number) => {
    await page.mouse.move(...(await point(selector, 0.2, 0.1)), { steps: 3 });
    await page.mouse.wheel({ deltaY });
  };
  await turn('#orders', 300);
  await turn('#orders', 9000);
  await turn('h1', -300);
  await click('li');
  await page.keyboard.press('Shift');
  await page.mouse.move(...(await point('#card')), { steps: 3 });
  await page.mouse.down();
  await page.mouse.move(...(await point('h1', 0.5)), { steps: 5 });
  // Longer than anything takes to be recorded.
  await new Promise(resolve => setTimeout(resolve, 1_300));
  await page.mouse.up();
  await turn('p', 500);
  await turn('p', -500);
  // The last one is told of, after all that was to say before it.
  await page.click('#old', { button: 'middle' });
  await vi.waitFor(() => expect([...said].filter(Boolean)).toEqual([expect.stringContaining('middle')]));
  stop();
});

test('what was not recorded is past with the next step, once there was time to read of it', async () => {
  await page.goto(`${visitor.url}/unrecorded`);
  const said = () => training.state().replay.replayResponse.message;
  const zoom = async () => {
    await page.mouse.move(...(await point('canvas')));
    await page.mouse.wheel({ deltaY: -100 });
    await vi.waitFor(() => expect(said()).toMatch(/not recorded/));
  };
  const step = async () => {
    const count = training.sentences().length;
    await click('a');
    await vi.waitFor(() => expect(training.sentences()).toHaveLength(count + 1));
  };
  training.store.dispatch(resetReplayResponse());
  await zoom();
  await step();
  expect(said()).toMatch(/not recorded/);
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 10_000);
  await step();
  expect(said()).toBeUndefined();
  clock.mockRestore();
});

test('a page that loads while an element is picked lets it be picked, and does nothing', async () => {
  await page.goto(`${visitor.url}/unrecorded`);
  training.store.dispatch(setIsOnRootPath(false));
  training.store.dispatch(activateSelection('browser', 'assert'));
  await page.waitForSelector(`#${VORN_OVERLAY_ID}`);
  await page.reload();
  await page.waitForSelector(`#${VORN_OVERLAY_ID}`);
  await page.mouse.click(...(await point('button')));
  const picked = () => training.state().selections.target.availableAttrProps;
  await vi.waitFor(() => expect(picked()).toMatchObject({ innerText: 'Cancel' }));
  training.store.dispatch(cancelSelection());
  training.store.dispatch(setIsOnRootPath(true));
});

test('a PDF can be tested in a tab of its own', async () => {
  const from = training.sentences().length;
  await page.goto(`${visitor.url}/invoices`);
  await click('a');
  const trainer = training.sessions.getTrainingWindow()!;
  await new training.Person(trainer).click('//button[normalize-space()="Yes"]', trainer.page);
  const steps = [
    `Visit URL "${visitor.url}/invoices"`,
    `Click on the link "Invoice" to ${visitor.url}/invoice.pdf`,
    'Testing PDF: Assert file name equals "invoice.pdf" for download "invoice.pdf"',
  ];
  await vi.waitFor(() => expect(training.sentences().slice(from)).toEqual(steps));
  expect(await training.replay(from)).toMatchObject({ at: [from + steps.length], status: 'Passed' });
});
