import { timePasses } from '../page-host/time-passes.ts';

/** Nobody waits for less, and pages take two presses that are farther apart for two clicks. */
const shortestMs = 100;
const longestMs = 500;
/** What is left when somebody looks at the clock; pages that ask again and again at once are left to do so. */
const shortestRestMs = 10;

/**
 * After a press many pages wait a moment before they go on, as another one would make it a double click, or as it may become a
 * drag; what was drawn is finished like that, too, and what was written is taken over. People take longer than that. For a
 * replay, the time passes at once.
 */
function keepTimers(timePasses: string, shortestMs: number, longestMs: number, shortestRestMs: number): void {
  type Timers = Record<'setTimeout' | 'clearTimeout' | 'clearInterval', (...given: unknown[]) => unknown>;
  const page = window as unknown as Timers;
  const waiting = new Map<unknown, { dueAt: number; finish(): void }>();
  let isTelling = false;
  let isPassing = false;
  /** How much later it is for the page by then. */
  let aheadMs = 0;
  let giveBack: (() => void) | undefined;

  function take(): () => void {
    const { setTimeout: set, clearTimeout: clear, clearInterval: clearRepeated } = page;
    const over = (key: unknown) => {
      waiting.delete(key);
      endWhenOver();
    };
    const own: Timers = {
      setTimeout(todo, ms, ...given) {
        const leastMs = isPassing ? shortestRestMs : shortestMs;
        const isNoted =
          isTelling && typeof todo === 'function' && Number(ms) >= leastMs && Number(ms) <= longestMs;
        if (!isNoted) return set.call(window, todo, ms, ...given);
        const run = () => {
          over(key);
          todo(...given);
        };
        const key = set.call(window, run, ms);
        const finish = () => {
          clear.call(window, key);
          run();
        };
        waiting.set(key, { dueAt: performance.now() + aheadMs + Number(ms), finish });
        return key;
      },
      clearTimeout(key) {
        clear.call(window, key);
        over(key);
      },
      clearInterval(key) {
        clearRepeated.call(window, key);
        over(key);
      },
    };
    const before: Timers = { setTimeout: set, clearTimeout: clear, clearInterval: clearRepeated };
    const names = Object.keys(own) as (keyof Timers)[];
    Object.assign(page, own);
    return () => {
      // The page may have put in its own meanwhile.
      for (const name of names) if (page[name] === own[name]) page[name] = before[name];
    };
  }

  function endWhenOver(): void {
    if (isTelling || waiting.size) return;
    giveBack?.();
    giveBack = undefined;
  }

  const tell = ({ isTrusted }: Event) => {
    if (!isTrusted || isTelling) return;
    giveBack ??= take();
    const later = page.setTimeout;
    later(() => {
      isTelling = false;
      endWhenOver();
    }, 0);
    isTelling = true;
  };
  for (const type of ['pointerdown', 'pointerup', 'keydown', 'input']) addEventListener(type, tell, true);
  addEventListener(timePasses, () => {
    const endsAt = performance.now() + longestMs;
    const clock = Date.now;
    const later = () => clock() + Math.ceil(aheadMs);
    const next = () => [...waiting.values()].toSorted((one, other) => one.dueAt - other.dueAt)[0];
    // Some look at the clock whether it is time already, and wait on for the rest.
    const wasTelling = isTelling;
    isTelling = isPassing = true;
    Date.now = later;
    for (let timer = next(); timer && timer.dueAt <= endsAt; timer = next()) {
      aheadMs = Math.max(timer.dueAt - performance.now(), 0);
      try {
        timer.finish();
      } catch (error) {
        reportError(error);
      }
    }
    if (Date.now === later) Date.now = clock;
    isTelling = wasTelling;
    isPassing = false;
    aheadMs = 0;
    endWhenOver();
  });
}

export const pressTimersSource = `(${keepTimers})(${JSON.stringify(timePasses)}, ${shortestMs}, ${longestMs}, ${shortestRestMs});`;
