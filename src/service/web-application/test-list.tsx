import { useEffect, useRef } from 'react';
import { Link } from './link.tsx';
import { testKinds } from './new-test.tsx';
import { type FlowRecord, isApiTest, requestsOf, stepsOf, type TestRecord } from './records.ts';
import { testPath } from './routes.ts';
import { type Language, relativeTime, useText } from './texts.ts';

interface TestListProps {
  tests: TestRecord[];
  flows: FlowRecord[];
  selected: TestRecord | undefined;
  workspaceId: string;
  branch: string;
  language: Language;
  onChoose: () => void;
}

export function TestList({ tests, flows, selected, workspaceId, branch, language, onChoose }: TestListProps) {
  const text = useText();
  const list = useRef<HTMLElement>(null);
  const selectedId = selected?.invariant_id;

  // biome-ignore lint/correctness/useExhaustiveDependencies: another test has been selected
  useEffect(() => {
    void list.current?.querySelector('[aria-current]')?.scrollIntoView({ block: 'nearest' });
  }, [selectedId]);

  function factsOf(test: TestRecord): string {
    const isApi = isApiTest(test);
    const { length: count } = isApi ? requestsOf(test, flows) : stepsOf(test, flows);
    const [one, many] = isApi
      ? (['test.request', 'test.requests'] as const)
      : (['test.step', 'test.steps'] as const);
    const steps = count === 1 ? text(one) : text(many, { count });
    return `${steps} · ${text('test.saved', { time: relativeTime(test.last_updated_time, language) })}`;
  }

  return (
    <nav ref={list} aria-label={text('tests')}>
      {tests.map(test => (
        <Link
          key={test.invariant_id}
          className="row"
          to={testPath(workspaceId, test.invariant_id, branch)}
          isCurrent={test === selected}
          onFollow={onChoose}
        >
          <KindOf test={test} />
          <b title={test.name}>{test.name}</b>
          <span>{factsOf(test)}</span>
        </Link>
      ))}
    </nav>
  );
}

const kindTexts = { browser: 'test.type', mobile: 'test.type.mobile', api: 'test.type.api' } as const;

function KindOf({ test: { test_type: kind = 'browser' } }: { test: TestRecord }) {
  const text = useText();
  const Icon = testKinds[kind];
  return <Icon role="img" aria-label={text(kindTexts[kind])} size={16} />;
}
