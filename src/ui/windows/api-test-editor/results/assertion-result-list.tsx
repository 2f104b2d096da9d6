/*
 * Lists the checks of a step, each with an icon and one masked line. Whether an answer came
 * decides how the whole list is drawn: as passed and failed checks, or as checks that never took
 * place.
 */
import type { AssertionResult } from '../../../../api-tests/document/types.ts';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useMasked } from './masking.tsx';
import { plainReason } from './plain-reason.ts';
import styles from './results.module.css';

interface AssertionResultListProps {
  assertions: readonly AssertionResult[];
  /** Without one, nothing has been checked. */
  hasAnswer: boolean;
}

export function AssertionResultList({ assertions, hasAnswer }: AssertionResultListProps) {
  const text = useText('apiTestEditor');
  if (!assertions.length) return <p className={styles.waiting}>{text('assertions.none')}</p>;
  return (
    <ul className={styles.list}>
      {assertions.map((result, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two checks can have the same name
        <li key={index}>{hasAnswer ? <Outcome {...result} /> : <Unchecked {...result} />}</li>
      ))}
    </ul>
  );
}

/**
 * The presence of an error alone makes a check failed. Its line is the test's name and a plain
 * reason, or the error's own message where no plain reason is found. Masking comes last, so it
 * covers name and reason alike.
 */
function Outcome({ assertion, error }: AssertionResult) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  return (
    <>
      <Icon
        size="xs"
        name={error ? 'close' : 'done'}
        ariaLabel={text(error ? 'step.status.failed' : 'step.status.completed')}
        iconClassName={(error ? styles.bad : styles.good) ?? ''}
      />
      {' \u00a0 '}
      {masked(error ? `${error.test}: ${plainReason(error, text) ?? error.message}` : assertion)}
    </>
  );
}

/**
 * Ignores whether an error is set, since without an answer it says nothing about the check; the
 * error only lends its test name. The icon has an empty label because the text already says it
 * all.
 */
function Unchecked({ assertion, error }: AssertionResult) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  return (
    <>
      <Icon size="xs" name="remove" ariaLabel="" />
      {' \u00a0 '}
      {masked(text('assertion.unchecked', { name: error?.test ?? assertion }))}
    </>
  );
}
