import { useRef } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { encodeSingleKey, humanizeKeys, type KeyPressStep } from '../../../model/steps/index.ts';
import type { KeyPress } from '../../../model/steps/script/index.ts';
import { cancelKeyPressStep, saveKeyPressStep } from '../../../trainer/store/actions/key-presses.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { invalid } from '../../kit/form.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { usePickedTargetIn } from '../forms/use-picked-target.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { keysOfString, toKeyString } from './key-strings.ts';

/** One key with its modifiers, or several keys one after the other. */
interface KeyPressValues extends Partial<KeyPress> {
  keyString?: string;
  target?: SelectionTarget;
}

const modifiers = ['altKey', 'ctrlKey', 'metaKey', 'shiftKey'] as const;

function KeypressForm() {
  const stepIndex = useFlowStepIndex()!;
  const step = useAppSelector(state => getStep(state, stepIndex)) as KeyPressStep | undefined;
  const edited = useRef(step).current;
  return edited ? <FormOfKeys step={edited} /> : null;
}

/** The keys as people know them: "[ENTER]". */
const withNames = (press: KeyPress, rename: (key: string) => string): KeyPress => {
  const { windows, ...others } = press;
  return {
    ...others,
    key: rename(press.key),
    ...(windows?.key && { windows: { ...windows, key: rename(windows.key) } }),
  };
};

function FormOfKeys({ step }: { step: KeyPressStep }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex()!;
  const recorded = step.keyInfoArray;
  const isSequence = recorded.length > 1;
  const form = useForm<KeyPressValues>({
    defaultValues: isSequence
      ? { keyString: toKeyString(recorded) }
      : withNames(recorded[0] ?? { key: '' }, key => humanizeKeys([key])[0]!),
    resolver: resolverOf<KeyPressValues>(values => {
      const name = isSequence ? 'keyString' : 'key';
      return values[name] ? {} : { [name]: invalid('required') };
    }),
    mode: 'onTouched',
  });
  usePickedTargetIn(form, 'target');
  const target = useWatch({ control: form.control, name: 'target' });

  const keysOf = ({ keyString = '', target: _, ...press }: KeyPressValues): KeyPress[] =>
    isSequence ? keysOfString(keyString, recorded) : [withNames(press as KeyPress, encodeSingleKey)];
  const find = ({ target: picked }: KeyPressValues) => {
    const { findDescriptor, findOptions, selectorSearchResult } = picked ?? { ...step! };
    return { findDescriptor, findOptions, selectorSearchResult };
  };
  return (
    <ElementStepForm
      form={form}
      title={text('find.one.action.keypress')}
      toItem={values => {
        const keys = keysOf(values).filter(({ key }) => key);
        return { listener: 'keypress', keyInfoArray: keys.length ? keys : [{ key: GAP }], ...find(values) };
      }}
      handleCancel={() => dispatch(cancelKeyPressStep())}
      onSubmit={values => dispatch(saveKeyPressStep(keysOf(values), find(values), stepIndex))}
    >
      <ElementField
        label={text('keypress.target')}
        findDescriptor={target?.findDescriptor ?? step.findDescriptor}
      />
      {isSequence ? (
        <div>
          <FormField name="keyString" label={text('keypress.keys')} placeholder="a[ENTER]" autoFocus />
          <p className={fields.note}>{text('keypress.keys.help')}</p>
        </div>
      ) : (
        <fieldset className={fields.group}>
          <legend className={fields.label}>{text('keypress.key')}</legend>
          <div className={fields.choices}>
            {modifiers.map(name => (
              <FormField key={name} _component="checkbox" name={name}>
                {text(`keypress.${name}`)}
              </FormField>
            ))}
          </div>
          <FormField name="key" ariaLabel={text('keypress.key')} placeholder="Enter" autoFocus />
        </fieldset>
      )}
    </ElementStepForm>
  );
}

export default formScreen(KeypressForm, cancelKeyPressStep, 'find.one.escape');
