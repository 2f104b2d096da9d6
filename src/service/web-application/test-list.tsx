/*
 * Lists the tests of a branch as links, drawing only the rows near the visible part. The search
 * words narrow the tests to one array, which feeds both the list and the position of the selected
 * test. An effect scrolls to that position when another test is selected. Rows wait until the
 * scrolling element is known.
 */
import { useEffect, useRef, useState } from 'react';
import { Virtuoso, type VirtuosoHandle } from 'react-virtuoso';
import { Link } from './link.tsx';
import { testKinds } from './new-test.tsx';
import { isApiTest, type TestSummary } from './records.ts';
import { testPath } from './routes.ts';
import { type Language, relativeTime, useText } from './texts.ts';

interface TestListProps {
  tests: TestSummary[];
  /**
   * Must be one of the objects in `tests`, since position and highlight compare by identity; a
   * copy with the same id would not be found.
   */
  selected: TestSummary | undefined;
  workspaceId: string;
  branch: string;
  language: Language;
  /** What scrolls the list. */
  scroller: HTMLElement | null;
  onChoose: () => void;
}

const oneMinuteMs = 60_000;

/** "1 minute ago" is true for a minute. */
function useEachMinute(): void {
  // The count itself is not read. It changes so that React draws again, and the times in the rows
  // are worked out anew.
  const [, draw] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => draw(count => count + 1), oneMinuteMs);
    return () => clearInterval(timer);
  }, []);
}

/** A shorter list is seen at a glance. */
const longestSeenAtOnce = 12;
/** How far a test that is scrolled to stays clear of the heading and the edge. */
const clearancePx = 64;

export function TestList(props: TestListProps) {
  const { tests, selected, workspaceId, branch, language, scroller, onChoose } = props;
  const text = useText();
  useEachMinute();
  const list = useRef<VirtuosoHandle>(null);
  const [wanted, setWanted] = useState('');
  // Blank input gives an empty string, which leaves the list whole; ' Log ' becomes 'log' and
  // finds 'Login'.
  const words = wanted.trim().toLocaleLowerCase(language);
  const found = words ? tests.filter(({ name }) => name.toLocaleLowerCase(language).includes(words)) : tests;
  // The position counts within the rows shown, because the list scrolls by those. It is -1 when
  // nothing is selected or the search hides the selected test.
  const index = selected ? found.indexOf(selected) : -1;

  // The effect depends on the id, so neither typing in the search nor a new object for the same
  // test moves the list. It depends on the scroller because there is no list to scroll before
  // that.
  const selectedId = selected?.invariant_id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another test has been selected
  useEffect(() => {
    if (index < 0) return;
    list.current?.scrollIntoView({
      index,
      // Null leaves the view where it is. With the viewport starting at 500, a row at 540 lies
      // above 564, so it is moved to 64 pixels below the top edge.
      calculateViewLocation: ({ itemTop, itemBottom, viewportTop, viewportBottom, locationParams }) => {
        const { behavior, align, ...place } = locationParams;
        // At the beginning of the list, what stands above it stays in sight, too.
        const isHidden = viewportTop > 0 && itemTop < viewportTop + clearancePx;
        if (isHidden) return { ...place, align: 'start', offset: -clearancePx };
        return itemBottom > viewportBottom ? { ...place, align: 'end' } : null;
      },
    });
  }, [selectedId, scroller]);

  // `steps` is a number here, not a list. One step gives '1 step', while 0 and 3 give '0 steps'
  // and '3 steps'.
  function factsOf({ steps: count, last_updated_time, ...test }: TestSummary): string {
    const [one, many] = isApiTest(test)
      ? (['test.request', 'test.requests'] as const)
      : (['test.step', 'test.steps'] as const);
    const steps = count === 1 ? text(one) : text(many, { count });
    return `${steps} · ${text('test.saved', { time: relativeTime(last_updated_time, language) })}`;
  }

  return (
    <nav aria-label={text('tests')}>
      {tests.length > longestSeenAtOnce && (
        <input
          type="search"
          className="search"
          aria-label={text('tests.search')}
          placeholder={text('tests.search')}
          value={wanted}
          onChange={({ target }) => setWanted(target.value)}
        />
      )}
      {found.length === 0 && words && <p className="empty">{text('tests.notFound')}</p>}
      {scroller && (
        <Virtuoso
          ref={list}
          customScrollParent={scroller}
          data={found}
          increaseViewportBy={400}
          // Enough for a first sight, before the browser has measured anything.
          initialItemCount={Math.min(found.length, longestSeenAtOnce)}
          computeItemKey={(_, test) => test.invariant_id}
          itemContent={(_, test) => (
            <Link
              className="row"
              to={testPath(workspaceId, test.invariant_id, branch)}
              isCurrent={test === selected}
              onFollow={onChoose}
            >
              <KindOf test={test} />
              <b title={test.name}>{test.name}</b>
              <span>{factsOf(test)}</span>
            </Link>
          )}
        />
      )}
    </nav>
  );
}

const kindTexts = { browser: 'test.type', mobile: 'test.type.mobile', api: 'test.type.api' } as const;

function KindOf({ test: { test_type } }: { test: TestSummary }) {
  const text = useText();
  // A summary without a type counts as a browser test.
  const kind = test_type ?? 'browser';
  const Icon = testKinds[kind];
  return <Icon role="img" aria-label={text(kindTexts[kind])} size={16} />;
}
