import type { ReactNode } from 'react';
import { useFormContext } from 'react-hook-form';
import { literalText } from '../../../model/page/template/index.ts';
import { type Option, RESPONSE_ASSERTION_TYPES } from '../../../trainer/store/http-step-options.ts';
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import { maybeStringify } from '../../kit/values.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { PatternField } from '../forms/pattern-field.tsx';
import styles from './answers.module.css';
import { SourceField } from './source-field.tsx';
import { useOptions } from './use-options.ts';

/** How a check would end with the last answer. */
export interface Verdict {
  state: 'passed' | 'failed' | 'unknown';
  /** In a few words. */
  label: string;
  /** What the answer has instead. */
  reason?: string | undefined;
}

const signs = { passed: 'check_circle', failed: 'cancel', unknown: 'error_outline' } as const;

interface CheckFieldsProps {
  /** The row in the form. */
  name: string;
  sources: readonly Option[];
  /** Where the source is more than one thing: the field for the place in it. */
  target?: ReactNode;
  verdict: Verdict;
  /** What the last answer has at this place. */
  actual: unknown;
}

/** A place in the answer, how it is compared, and with what; beside it whether the last answer passes. */
export function CheckFields({ name, sources, target, verdict, actual }: CheckFieldsProps) {
  const text = useText('trainer');
  const { setValue } = useFormContext();
  const isMissing = actual === undefined || actual === null;
  const said = maybeStringify(actual);
  const expected = typeof said === 'string' ? literalText(said) : said;
  return (
    <>
      <span className={classNames(styles.verdict, styles[verdict.state])}>
        <Icon
          name={signs[verdict.state]}
          ariaLabel={verdict.label}
          tooltip={verdict.label}
          tooltipPlacement="top"
        />
      </span>
      <div className={classNames(styles.cells, !target && styles.three)}>
        <SourceField name={name} sources={sources} />
        {target}
        <FormField
          _component="select"
          name={`${name}.assertion`}
          ariaLabel={text('answer.assertion')}
          data={useOptions(RESPONSE_ASSERTION_TYPES, 'assertion.type')}
        />
        <PatternField
          name={`${name}.value`}
          ariaLabel={text('answer.value')}
          placeholder={text('answer.value')}
          endAdornment={
            <IconButton
              iconName="assignment_returned"
              size="sm"
              tooltip={text('answer.take')}
              tooltipPlacement="top"
              className={styles.take ?? ''}
              disabled={isMissing}
              onClick={() => setValue(`${name}.value`, expected, { shouldDirty: true, shouldValidate: true })}
            />
          }
        />
        {verdict.reason && <p className={styles.reason}>{verdict.reason}</p>}
      </div>
    </>
  );
}
