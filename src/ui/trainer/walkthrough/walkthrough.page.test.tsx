import { expect, test, vi } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control, press } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { named, openTrainer } from '../../../../test/page/trainer-window.tsx';
import {
  ActiveWalkthroughContext as Context,
  setWalkthroughCompleted,
  startWalkthroughExperience,
  updateActiveWalkthroughContext,
  updateWalkthroughIsReplaying,
  updateWalkthroughIsTransitioning,
} from '../../../trainer/store/slices/walkthrough.ts';
import WalkthroughFailureScreen from './walkthrough-failure-screen.tsx';

async function openTour(options: Parameters<typeof openTrainer>[0] = {}) {
  const trainer = await openTrainer({ test: [named('a')], ...options });
  trainer.main.dispatch(startWalkthroughExperience({ pendoGuideId: 'first-test' }));
  trainer.main.dispatch(updateWalkthroughIsTransitioning(false));
  await control(options.language === 'ja' ? 'ツアーを終了' : 'End tour');
  return trainer;
}

test('keys that lead away rest, and everything else reaches the trainer', async () => {
  await openTour();
  const heard: string[] = [];
  document.body.addEventListener('keydown', ({ key }) => void heard.push(key));
  for (const keys of ['Control+z', 'Meta+s', 'Tab', 'ArrowDown']) await press(keys);
  expect(heard.filter(key => !['Control', 'Meta'].includes(key))).toEqual(['ArrowDown']);
});

test('the trainer is covered while the tour goes on elsewhere', async () => {
  const { main, place } = await openTour();
  const shows = (text: string) => vi.waitFor(() => expect(place.textContent).toContain(text));
  main.dispatch(updateActiveWalkthroughContext(Context.BROWSER));
  await shows('Go on in the browser');
  main.dispatch(updateActiveWalkthroughContext(Context.UNDEFINED));
  await shows('Back to the tour');
  expect(await faults()).toEqual([]);
  main.dispatch(updateActiveWalkthroughContext(Context.TRAINER));
  main.dispatch(updateWalkthroughIsReplaying(true));
  await shows('Your test runs by itself');
});

test.each(['en', 'ja'])(
  'whoever ends the tour is asked once, and told once that it is saved (%s)',
  async language => {
    const { main, sent } = await openTour({ language });
    const [end, resume] = language === 'ja' ? ['ツアーを終了', '続ける'] : ['End tour', 'Resume'];
    await click(end);
    expect(await faults()).toEqual([]);
    await click(resume);
    await vi.waitFor(() => expect(document.querySelector('[role=dialog]')).toBeNull());
    await click(end);
    await control(resume);
    await click(end);
    await vi.waitFor(() =>
      expect(document.querySelectorAll('[role=dialog] button:disabled')).toHaveLength(2),
    );
    expect(sent.mock.calls.filter(([channel]) => channel === 'cancel-walkthrough')).toHaveLength(1);
    main.dispatch(setWalkthroughCompleted());
  },
);

test.each([
  ['', 'Something went wrong.'],
  ['?variant=pendo-agent', 'The guides could not be loaded.'],
])('the window of a failed tour says why (%s)', async (query, reason) => {
  const own = location.href;
  history.replaceState(null, '', query || location.pathname);
  const send = vi.fn();
  window.desktopApi = { send } as never;
  const place = await show(<WalkthroughFailureScreen />);
  expect(place.textContent).toContain(reason);
  await click('Try again');
  await click('Cancel');
  expect(send.mock.calls).toEqual([['restart-walkthrough'], ['close-walkthrough-failed']]);
  history.replaceState(null, '', own);
});
