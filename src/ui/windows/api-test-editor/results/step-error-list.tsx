/*
 * Lists what failed in a step, each failure with a plain reason where one is known and the
 * technical words in small print. Both go through masking, since messages can quote secret values.
 */
import type { StepFailure } from '../../../../api-tests/document/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useMasked } from './masking.tsx';
import { plainReason } from './plain-reason.ts';
import styles from './results.module.css';

export function StepErrorList({ failures }: { failures: readonly StepFailure[] }) {
  const text = useText('apiTestEditor');
  const masked = useMasked();
  return (
    <ul className={styles.list}>
      {failures.map(({ at, error }, index) => {
        const { name, message } = error;
        // The error's name is passed as the code, so a name listed there gets its sentence too.
        const reason = plainReason({ code: name, message }, text);
        const said = `${name}: ${message}`;
        // The place of the failure goes first. Otherwise the original message is added only if a
        // plain reason replaced it above; without one it is already the main text.
        const further = at ?? (reason && said);
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same can go wrong twice
          <li key={index}>
            {masked(reason ?? said)}
            {further && <small>{masked(further)}</small>}
          </li>
        );
      })}
    </ul>
  );
}
