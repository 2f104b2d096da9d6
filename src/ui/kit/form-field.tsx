/*
 * Connects a named value of the enclosing form to a checkbox, a radio button, a select or a text
 * input. `FormField` sends arrays to `ArrayField` and the rest to `SingleField`, which picks a
 * control and hands it the shared `ControlProps`. On input a control writes to the form through
 * `field.onChange` and then calls `onChanged`, so that the caller's handler comes after the form.
 * The hooks find the form through context, so a field must be rendered inside a provider such as
 * `Form`.
 */
import { type ChangeEvent, type ReactNode, useEffect, useId, useRef } from 'react';
import { type ControllerRenderProps, useController, useFieldArray, useFormContext } from 'react-hook-form';
import { classNames } from './attributes.ts';
import styles from './form.module.css';
import { FieldError, useErrorText } from './form.tsx';
import { SelectInput } from './select-input.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { CheckboxInput } from './toggles.tsx';
import type { FormFieldProps, SelectOption } from './types.ts';

/** One field of the enclosing form. */
export function FormField({ _component, _render, ...field }: FormFieldProps) {
  // The two branches are components of their own because they call different hooks, and hooks must
  // not depend on a condition within one component.
  if (_component === 'array') return <ArrayField name={field.name} render={_render} />;
  return <SingleField _component={_component} {...field} />;
}

/**
 * Leaves the drawing to `render`, which gets the rows and operations of `useFieldArray` together
 * with the form. Without `render` nothing is drawn.
 */
function ArrayField({ name, render }: { name: string; render: FormFieldProps['_render'] }) {
  const form = useFormContext();
  const rows = useFieldArray({ control: form.control, name });
  return render?.({ ...rows, form });
}

interface ControlProps {
  field: ControllerRenderProps;
  id: string;
  isInvalid: boolean;
  /** After the form has taken the value. */
  onChanged: (value: unknown) => void;
  onBlur: () => void;
  label?: ReactNode;
  children?: ReactNode;
  options: SelectOption<unknown>[];
  /**
   * The `value` prop of the form field, renamed to keep it apart from `field.value`, which is what
   * the form has now. A radio button writes it to the form; a checkbox uses it for its DOM `value`
   * alone.
   */
  standsFor: unknown;
  autosize: boolean;
  type?: string | undefined;
  isMultiline: boolean;
  /** What the form field does not know itself: placeholder, disabled, test id. */
  others: Record<string, unknown>;
}

function SingleField({
  name,
  label,
  _component,
  type,
  value: standsFor,
  data = [],
  children,
  _handleChange,
  _handleBlur,
  _handleValidateForm,
  _className,
  _controlId,
  _hideErrorMessage = false,
  _autosize = false,
  ...others
}: FormFieldProps) {
  const { field } = useController({ name });
  const ownId = useId();
  const id = _controlId ?? ownId;
  // Follows the message and not the raw error: as long as `useErrorText` holds back the message of
  // an empty field, the control is not marked either.
  const isInvalid = useErrorText(name) !== undefined;
  useValidationOfChanges(name, field.value, _handleValidateForm);

  // 'textarea' has no entry in `controls` and ends up at `TextControl`, like a missing name;
  // `isMultiline` then makes the difference.
  const Control = controls[_component ?? ''] ?? TextControl;
  // Checkbox and radio button draw the children inside their label. For the other controls they
  // are added below, so they do not appear twice.
  const isChoice = Control === CheckboxControl || Control === RadioControl;
  return (
    <div id={_controlId && `${_controlId}-group`} className={classNames(styles.group, _className)}>
      <Control
        {...{ field, id, isInvalid, label, standsFor, type, others }}
        options={data}
        autosize={_autosize}
        isMultiline={_component === 'textarea'}
        onChanged={value => _handleChange?.(name, value as never)}
        onBlur={() => {
          field.onBlur();
          _handleBlur?.(name);
        }}
      >
        {children}
      </Control>
      {!isChoice && children}
      {!_hideErrorMessage && <FieldError name={name} id={`${id}-error`} />}
    </div>
  );
}

const controls: Record<string, (props: ControlProps) => ReactNode> = {
  select: SelectControl,
  checkbox: CheckboxControl,
  radio: RadioControl,
};

/**
 * The id must match the one given to `FieldError`. A valid field gets no attribute, as there is no
 * message to point to.
 */
const describedBy = (id: string, isInvalid: boolean) =>
  isInvalid ? { 'aria-describedby': `${id}-error` } : {};

function TextControl({
  field,
  id,
  isInvalid,
  onChanged,
  onBlur,
  label,
  type,
  isMultiline,
  others,
}: ControlProps) {
  // What is not picked out here goes to the input through `inputProps`. The caller's own
  // `inputProps` are spread last and win.
  const { placeholder, disabled, autoFocus, rows, ariaLabel, inputProps, ...attributes } =
    others as TextFieldProps;
  return (
    <TextField
      {...{ id, label, placeholder, disabled, autoFocus, rows, ariaLabel, type }}
      name={field.name}
      ref={field.ref}
      value={field.value ?? ''}
      error={isInvalid}
      multiline={isMultiline}
      inputProps={{ ...describedBy(id, isInvalid), ...attributes, ...inputProps }}
      onChange={event => {
        // The form reads the value out of the event, while the handler gets the plain string, also
        // for a numeric `type`.
        field.onChange(event);
        onChanged(event.target.value);
      }}
      onBlur={onBlur}
    />
  );
}

function SelectControl({
  field,
  id,
  isInvalid,
  onChanged,
  onBlur,
  label,
  options,
  autosize,
  others,
}: ControlProps) {
  return (
    <SelectInput
      {...others}
      {...{ id, label, options, autosize }}
      name={field.name}
      ref={field.ref}
      value={field.value}
      error={isInvalid}
      onChange={option => {
        // The form keeps the whole option, not its `value`.
        field.onChange(option);
        onChanged(option);
      }}
      onBlur={onBlur}
    />
  );
}

/**
 * `typeof null` is 'object' too, hence the second test.
 */
const isRecord = (value: unknown): value is { checked?: boolean } =>
  typeof value === 'object' && value !== null;

function CheckboxControl({
  field,
  id,
  isInvalid,
  onChanged,
  onBlur,
  children,
  standsFor,
  label,
  others,
}: ControlProps) {
  const { value } = field;
  return (
    <label className={styles.choice} htmlFor={id}>
      <CheckboxInput
        {...others}
        {...describedBy(id, isInvalid)}
        id={id}
        ref={field.ref}
        name={field.name}
        value={String(standsFor ?? 'on')}
        checked={isRecord(value) ? value.checked === true : !!value}
        onChange={checked => {
          // Keeps the shape that the form has: `{ checked: true, since: 3 }` becomes `{ checked:
          // false, since: 3 }` when unticked, while a plain or missing value becomes a boolean.
          const next = isRecord(value) ? { ...value, checked } : checked;
          field.onChange(next);
          onChanged(next);
        }}
        onBlur={onBlur}
      />
      <span>{children ?? label}</span>
    </label>
  );
}

function RadioControl({ field, id, onChanged, onBlur, children, standsFor, label, others }: ControlProps) {
  return (
    <label className={styles.choice} htmlFor={id}>
      <input
        {...others}
        type="radio"
        id={id}
        ref={field.ref}
        name={field.name}
        className={styles.radio}
        value={String(standsFor)}
        checked={field.value === standsFor}
        onChange={(_: ChangeEvent) => {
          // Writes the value itself, not its DOM string: for 3 the input has '3', but the form
          // gets 3, and the `===` that decides on `checked` holds.
          field.onChange(standsFor);
          onChanged(standsFor);
        }}
        onBlur={onBlur}
      />
      <span>{children ?? label}</span>
    </label>
  );
}

/** Has the form look at the field again whenever its value has changed, and once at the start if there is one. */
function useValidationOfChanges(
  name: string,
  value: unknown,
  validate: FormFieldProps['_handleValidateForm'],
): void {
  const { getValues, setValue } = useFormContext();
  const isFirst = useRef(true);
  // Lets the timer call the newest callback, although a new callback alone does not run the effect
  // again.
  const latest = useRef(validate);
  latest.current = validate;
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of the value asks for it
  useEffect(() => {
    // A first value of '' is passed over, but 0 or `false` is not. Clearing the field later counts
    // as a change, since `isFirst` is false by then.
    const isEmptyAtStart = isFirst.current && (value === undefined || value === null || value === '');
    isFirst.current = false;
    if (!latest.current || isEmptyAtStart) return;
    // In the next turn: by then the form has taken the value.
    const timer = setTimeout(() => {
      // Sets the value that is already there in order to mark the field as touched. The form's own
      // validation stays off, and the callback decides what to check.
      setValue(name, getValues(name), { shouldTouch: true, shouldValidate: false });
      latest.current?.(name, value as never);
    });
    // A further change before the timer has run cancels it, as does removing the field, so a value
    // that is out of date is not validated.
    return () => clearTimeout(timer);
  }, [value, name]);
}
