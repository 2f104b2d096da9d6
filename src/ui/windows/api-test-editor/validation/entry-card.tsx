/*
 * Renders one assertion or variable as a row with a status sign, a sentence that opens and closes
 * it, and its fields while open. The card keeps no copy of the entry: each field reports its
 * change through onChange, and the new entry comes back as a prop. Target fields are common to
 * both kinds, while the comparison fields appear for assertions and a name field for variables.
 * Leaving a variable's field also stores the value found in the last answer, so that it can be
 * used straight away.
 */
import { useEffect, useRef } from 'react';
import {
  assertionHasTest,
  assertionRequiresValue,
  getAssertTypesForTarget,
  wrongValueOf,
} from '../../../../api-tests/document/assertions.ts';
import { variableValueIn } from '../../../../api-tests/document/responses.ts';
import type {
  Assertion,
  AssertionResult,
  StepExecutionResult,
  VariableAssignment,
} from '../../../../api-tests/document/types.ts';
import { AssertionTarget } from '../../../../api-tests/document/vocabulary.ts';
import { classNames } from '../../../kit/attributes.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import type { DragHandleProps } from '../../../kit/draggable-list.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { SelectInput } from '../../../kit/select-input.tsx';
import { CheckboxInput } from '../../../kit/toggles.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ReferenceInput } from '../../../variables/reference-input.tsx';
import { useApiTestVariables } from '../document/contexts.ts';
import { useMasked } from '../results/masking.tsx';
import { plainReason } from '../results/plain-reason.ts';
import { useFlowInstanceVariableValues } from '../variables/use-variable-values.ts';
import { describeAssertionOrVariable, describeFound } from './describe-entry.tsx';
import type { Entry } from './entry-list.tsx';
import styles from './validation.module.css';

interface EntryCardProps {
  entry: Entry;
  /** How the check went the last time, if it was the same then. */
  outcome: AssertionResult | undefined;
  apiStepExecutionResult: StepExecutionResult | undefined;
  flowIndex: number;
  /**
   * Spread onto the sentence button, which is therefore both the drag handle and the toggle. The
   * button's own onClick comes after the spread and wins over one in the handle.
   */
  handle: DragHandleProps;
  isOpen: boolean;
  setOpen: (isOpen: boolean) => void;
  readOnly: boolean;
  /**
   * Takes just the fields that changed; the list merges them over the entry, so fields left out
   * keep their values.
   */
  onChange: (fields: Partial<Assertion & VariableAssignment>) => void;
  onDelete: () => void;
}

/** One assertion or variable: a sentence, and the fields that it is made of while it is open. */
export function EntryCard({
  entry,
  outcome,
  apiStepExecutionResult,
  flowIndex,
  handle,
  isOpen,
  setOpen,
  readOnly,
  onChange,
  onDelete,
}: EntryCardProps) {
  const text = useText('apiTestEditor');
  // Applied to the found text right before it is rendered, since that text can quote values from
  // the answer.
  const masked = useMasked();
  // Set while the fields are rendered. The effect below runs once after mounting, so a card that
  // mounts closed finds null here and leaves the focus alone, as does one that is opened later.
  const fields = useRef<HTMLDivElement>(null);
  // Only what was just added is open from the start.
  useEffect(() => fields.current?.querySelector<HTMLElement>('[role=combobox]')?.focus(), []);
  const variables = useFlowInstanceVariableValues()(flowIndex);
  const { updateVariable } = useApiTestVariables();
  // The kind is told by the presence of the key, not by its value: an assertion whose assertType
  // is still undefined counts as an assertion as long as the key is there. A variable must never
  // be given that key.
  const isAssertion = 'assertType' in entry;
  /** From the answer that is there already: later requests see it without this one being sent again. */
  const keepFound = () => {
    // React's onBlur bubbles, so this runs on leaving any field of the variable, also when moving
    // from one to the next. An unnamed variable or one that finds nothing stores nothing, which
    // leaves an earlier value in place.
    const value = variableValueIn(entry, apiStepExecutionResult, variables);
    if ('variableName' in entry && entry.variableName && value !== undefined)
      updateVariable(entry.variableName, value);
  };
  const sentence =
    describeAssertionOrVariable(entry, text) ??
    text(isAssertion ? 'assertion.unfinished' : 'variable.unfinished');
  // An outcome without an error means that the check passed; no outcome at all means that nothing
  // is known about it.
  const error = outcome?.error;
  // Shown while the card is open, and also while it is closed if the check failed. What the answer
  // holds comes first, then a plain reason, then the raw message. A failed TextBody check, for
  // example, gets nothing from describeFound and so shows the reason.
  const found =
    (isOpen || error) &&
    (describeFound(entry, apiStepExecutionResult, variables, text) ??
      (error && (plainReason(error, text) ?? error.message)));
  // The error is looked at first because a failed check has an outcome too. Variables get no
  // outcome from the list, so they end at their own sign.
  const sign = error ? 'close' : outcome ? 'check' : isAssertion ? 'remove' : 'variable';
  return (
    <div className={classNames(styles.entry, error && styles.failed, isOpen && styles.open)}>
      <Icon
        size="xs"
        name={sign}
        ariaLabel={outcome ? text(`step.status.${error ? 'failed' : 'completed'}`) : ''}
        iconClassName={classNames(styles.sign, error ? styles.bad : outcome && styles.good) ?? ''}
      />
      <div>
        <button
          type="button"
          className={styles.sentence}
          disabled={readOnly}
          aria-expanded={isOpen}
          {...handle}
          onClick={() => setOpen(!isOpen)}
        >
          {sentence}
        </button>
        {found && <p className={styles.found}>{masked(found)}</p>}
        {isOpen && (
          // biome-ignore lint/a11y/noStaticElementInteractions: it hears its fields
          <div ref={fields} className={styles.fields} onBlur={isAssertion ? undefined : keepFound}>
            <TargetFields entry={entry} onChange={onChange} />
            {isAssertion ? (
              <ComparisonFields assertion={entry} onChange={onChange} />
            ) : (
              <ReferenceInput
                label={text('variable.name')}
                offersVariables={false}
                value={(entry as VariableAssignment).variableName ?? ''}
                onChange={variableName => onChange({ variableName })}
              />
            )}
            <ReferenceInput
              className={styles.wide}
              label={text('entry.description')}
              offersVariables={false}
              value={entry.description ?? ''}
              onChange={description => onChange({ description })}
            />
          </div>
        )}
      </div>
      {!readOnly && (
        <IconButton
          size="sm"
          iconName="delete"
          className={styles.delete ?? ''}
          ariaLabel={text(isAssertion ? 'assertion.delete' : 'variable.delete')}
          onClick={onDelete}
        />
      )}
    </div>
  );
}

type FieldsProps<Of> = { onChange: EntryCardProps['onChange'] } & Of;

/**
 * The order here is the order of the options in the target select.
 */
const targets = ['Status', 'JSONBody', 'TextBody', 'Header', 'Size'] as const;

function TargetFields({ entry, onChange }: FieldsProps<{ entry: Entry }>) {
  const text = useText('apiTestEditor');
  const { assertTarget, headerName = '', bodyPath = '' } = entry;
  // Builds both the list of options and the selected one, so the two carry the same value and
  // label.
  const toOption = (value: AssertionTarget) => ({ value, label: text(`assert.target.${value}`) });
  // Changing the target can leave a comparison that the new target does not offer. It is kept if
  // offered, and otherwise replaced by the first one on offer, in the same change, so the entry is
  // not stored with a pair that does not fit.
  const choose = (target: AssertionTarget) => {
    const type = (entry as Assertion).assertType;
    const types = getAssertTypesForTarget(target);
    // Without a type there is nothing to replace. This also covers variables: the assertType key
    // is then left out of the change, which keeps them from being taken for assertions.
    const isOffered = !type || types.some(({ value }) => value === type);
    // Relies on each target offering at least one type whenever a replacement is needed.
    onChange({ assertTarget: target, ...(!isOffered && { assertType: types[0]!.value }) });
  };
  return (
    <>
      <SelectInput
        label={text('entry.target')}
        options={targets.map(toOption)}
        value={assertTarget && toOption(assertTarget)}
        onChange={({ value }) => choose(value)}
      />
      {assertTarget === AssertionTarget.Header && (
        <ReferenceInput
          label={text('entry.header')}
          placeholder="Content-Type"
          value={headerName}
          onChange={value => onChange({ headerName: value })}
        />
      )}
      {assertTarget === AssertionTarget.JSONBody && (
        <ReferenceInput
          label={text('entry.path')}
          placeholder="items[0].id"
          value={bodyPath}
          onChange={value => onChange({ bodyPath: value })}
        />
      )}
    </>
  );
}

/**
 * Edits how an assertion compares: its type, the value to compare with where the type needs one,
 * and the case flag. Hints for an incomplete test or a wrong value are worked out anew on each
 * render, so they follow the typing.
 */
function ComparisonFields({ assertion, onChange }: FieldsProps<{ assertion: Assertion }>) {
  const text = useText('apiTestEditor');
  // A missing caseSensitive counts as true, so the box is ticked until someone unticks it and
  // false gets stored.
  const { assertTarget, assertType, value = '', caseSensitive = true } = assertion;
  const toOption = (type: NonNullable<Assertion['assertType']>) => ({
    value: type,
    label: text(`assert.type.${type}`),
  });
  const needsValue = assertionRequiresValue(assertion);
  // Names the kind of mistake and is used as the last part of the text key; a falsy result shows
  // no alert.
  const wrong = wrongValueOf(assertion);
  // Status and Size get no case checkbox. An assertion without a target still counts as text here.
  const isText = assertTarget !== AssertionTarget.Status && assertTarget !== AssertionTarget.Size;
  return (
    <>
      <SelectInput
        label={text('entry.comparison')}
        options={getAssertTypesForTarget(assertTarget).map(type => toOption(type.value))}
        value={assertType && toOption(assertType)}
        onChange={option => onChange({ assertType: option.value })}
      />
      {needsValue && (
        <ReferenceInput
          label={text('entry.value')}
          placeholder={assertType === 'MatchesRegExp' ? '/^[a-z]+$/i' : ''}
          value={value}
          onChange={typed => onChange({ value: typed })}
        />
      )}
      {needsValue && isText && (
        // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is inside
        <label className={styles.flag}>
          <CheckboxInput checked={caseSensitive} onChange={checked => onChange({ caseSensitive: checked })} />
          <span>{text('entry.case')}</span>
        </label>
      )}
      {!assertionHasTest(assertion) && <p className={styles.hint}>{text('assertion.incomplete')}</p>}
      {wrong && (
        <p role="alert" className={classNames(styles.hint, styles.bad)}>
          {text(`assertion.wrong.${wrong}`)}
        </p>
      )}
    </>
  );
}
