/*
 * Lays out fixed words and form fields as one sentence, with the errors of the fields beneath it.
 * Each part is drawn according to its `type`; inputs and selects join the form by `name` through
 * `useController`, so the row needs a form context around it and keeps no values of its own.
 */
import { useController } from 'react-hook-form';
import { classNames } from './attributes.ts';
import styles from './form.module.css';
import { FieldError, useErrorText } from './form.tsx';
import { SelectInput } from './select-input.tsx';
import { TextField } from './text-field.tsx';
import type { ConversationalPart } from './types.ts';

/** A sentence some of whose words are fields: "Wait up to [15] seconds". */
export function ConversationalRow({ parts }: { parts?: ConversationalPart[] }) {
  if (!parts?.length) return null;
  return (
    <div>
      <div className={classNames('conversational-row', styles.sentence)}>
        {parts.map((part, at) => {
          // A single part is start and end at once and gets both classes, but not the middle one.
          const isStart = at === 0;
          const isEnd = at === parts.length - 1;
          return (
            <div
              // biome-ignore lint/suspicious/noArrayIndexKey: the words of a sentence stay in their places
              key={at}
              className={classNames(
                'conversational',
                'classes' in part && part.classes,
                isStart && 'conversational-start',
                isEnd && 'conversational-end',
                !isStart && !isEnd && 'conversational-middle',
              )}
            >
              <Part {...part} />
            </div>
          );
        })}
      </div>
      {parts.map(part => 'name' in part && <FieldError key={part.name} name={part.name} />)}
    </div>
  );
}

function Part(part: ConversationalPart) {
  // A part of any other type brings a finished `component`, which is drawn as it is.
  switch (part.type) {
    case 'fixed':
      return part.value;
    case 'input':
      return <InputPart {...part} />;
    case 'select':
      return <SelectPart {...part} />;
    default:
      return part.component;
  }
}

function InputPart({ name, ariaLabel, inputType }: Extract<ConversationalPart, { type: 'input' }>) {
  // A value the form does not have yet is passed on as an empty string, since React takes an input
  // with `undefined` for an uncontrolled one.
  const { field } = useController({ name });
  // Only marks the field; the message itself stands below the sentence.
  const isInvalid = useErrorText(name) !== undefined;
  return (
    <TextField
      {...field}
      value={field.value ?? ''}
      ariaLabel={ariaLabel ?? name}
      type={inputType}
      error={isInvalid}
      className={styles.input}
    />
  );
}

function SelectPart({
  name,
  options,
  ariaLabel,
  handleChange,
}: Extract<ConversationalPart, { type: 'select' }>) {
  const { field } = useController({ name });
  return (
    <SelectInput
      autosize
      name={name}
      options={options}
      value={field.value}
      ariaLabel={ariaLabel ?? name}
      onBlur={field.onBlur}
      onChange={option => {
        // The form takes the option before `handleChange` runs, so the handler already finds the
        // new value there and can set other fields by it.
        field.onChange(option);
        handleChange?.(name, option);
      }}
    />
  );
}
