/*
 * Edits the place condition in a form of its own, worded as a sentence with a button in the
 * middle. The button shows the current place and opens a popover with two radio choices. The parts
 * share their state through the form: the popover writes `position` and `ascending`, the button
 * watches both, and submitting hands them to the caller. Nothing reaches the caller before that,
 * so cancelling needs no undoing here.
 */
import { useRef, useState } from 'react';
import { useForm, useFormContext, useWatch } from 'react-hook-form';
import { elementPhrase } from '../../../find/selectors/index.ts';
import type { FindDescriptor } from '../../../model/page/index.ts';
import type { RepeatedElementOrdinalOption } from '../../../trainer/store/find-configuration/options.ts';
import { BaseButton } from '../../kit/buttons.tsx';
import { ConversationalRow } from '../../kit/conversational-row.tsx';
import { Floating } from '../../kit/floating.tsx';
import { Form } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { PairedSubmitButtons } from '../../kit/paired-submit-buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useStepWords } from '../steps/use-step-words.ts';
import styles from './find.module.css';
import { ordinalText } from './option-texts.tsx';

interface OrdinalOptionFormProps {
  initialValues: RepeatedElementOrdinalOption;
  /**
   * Without it the sentence leaves out the part that names the element.
   */
  findDescriptor?: FindDescriptor | undefined;
  /** Another condition is chosen, too. */
  hasAttributes: boolean;
  onSubmit: (option: RepeatedElementOrdinalOption) => void;
  onCancel: () => void;
}

/** Which of the elements like the picked one is meant, by its place. */
export function OrdinalOptionForm({
  initialValues,
  findDescriptor,
  hasAttributes,
  onSubmit,
  onCancel,
}: OrdinalOptionFormProps) {
  const text = useText('trainer');
  const inWords = useStepWords();
  // `ordinal` exists for the radio buttons alone and records just the direction; the place itself
  // stays in `position` and `ascending`. FIRST and LAST are declared further down, which works
  // because they are read on rendering, after the module has loaded.
  const form = useForm({
    defaultValues: { ordinal: initialValues.ascending ? FIRST : LAST, ...initialValues },
  });
  // `as const` keeps `type` the literal 'fixed', where it would otherwise widen to string.
  const words = (key: string) => ({ type: 'fixed', value: text(key) }) as const;
  // On submit `ordinal` is taken out again, so the caller gets an option of the same shape as
  // `initialValues`, with its key and role unchanged.
  return (
    <Form
      form={form}
      className={`repeated-element-form flex-form ${styles.form}`}
      onSubmit={({ ordinal: _, ...option }) => onSubmit(option)}
    >
      <div id="customize-ordinal-option-form" className={styles.form}>
        <p>{text('find.attribute.description')}</p>
        <ConversationalRow
          parts={[
            words('find.pick.the'),
            { type: 'custom', component: <OrdinalSelect /> },
            words('find.pick.element'),
            ...(findDescriptor
              ? [
                  words('find.pick.aligned'),
                  {
                    type: 'fixed',
                    value: <b>{inWords(elementPhrase(findDescriptor))}</b>,
                  } as const,
                ]
              : []),
            ...(hasAttributes ? [words('find.pick.matching')] : []),
          ]}
        />
        <PairedSubmitButtons handleCancel={onCancel} />
      </div>
    </Form>
  );
}

const FIRST = 'first';
const LAST = 'last';

/**
 * Takes its values from the form around it, not from props, so it works only inside the form
 * above.
 */
function OrdinalSelect() {
  const text = useText('trainer');
  // Anchor of the popover; it sits on the span that holds both the button and the popover.
  const place = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { control } = useFormContext<RepeatedElementOrdinalOption>();
  // Watched rather than read once, so the label follows a choice while the popover is still open;
  // choosing does not call `setOpen`.
  const [position, ascending] = useWatch({ control, name: ['position', 'ascending'] });
  return (
    <span ref={place}>
      <BaseButton
        color="neutral"
        label={ordinalText(text, { position, ascending })}
        endIcon={isOpen ? 'keyboard_arrow_up' : 'keyboard_arrow_down'}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Floating
          anchor={place}
          role="dialog"
          aria-label={text('find.ordinal')}
          onClose={() => setOpen(false)}
          className={styles.popover}
        >
          <OrdinalPopover />
        </Floating>
      )}
    </span>
  );
}

/** Only both ends are offered: other places change too easily. */
function OrdinalPopover() {
  const text = useText('trainer');
  const { setValue } = useFormContext<RepeatedElementOrdinalOption>();
  // The value serves both as the radio's value and as the end of its text key, so a further choice
  // needs a text under `find.ordinal.choice`.
  const choice = (value: string, ascending: boolean) => (
    <FormField
      _component="radio"
      name="ordinal"
      value={value}
      _handleChange={() => {
        // The radio field stands for `ordinal` only, so the two real fields are set by hand.
        // Position goes back to 1, as the choices mean the very ends: from position 3 ascending,
        // choosing the last gives position 1 descending.
        setValue('position', 1);
        setValue('ascending', ascending);
      }}
    >
      {text(`find.ordinal.choice.${value}`)}
    </FormField>
  );
  return (
    <>
      {choice(FIRST, true)}
      {choice(LAST, false)}
    </>
  );
}
