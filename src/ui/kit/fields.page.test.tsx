/*
 * Mounts the kit's input controls in a page, works them with simulated clicks and keys, and checks
 * what reaches the form or the callbacks. Tests that need a form go through `showForm`, which
 * renders the fields inside `Around` and returns a spy for submissions and a reader for the
 * current values; the others render their control directly. Expectations in `vi.waitFor` concern
 * work that ends some time after the key press, such as submitting or drawing. Those without it
 * state what must hold at that very moment.
 */
import type { ReactNode } from 'react';
import { type UseFormReturn, useForm } from 'react-hook-form';
import { expect, test, vi } from 'vitest';
import { click, compose, confirmComposition, control, press, type } from '../../../test/page/person.ts';
import { show } from '../../../test/page/show.tsx';
import { AutocompleteSelect } from './autocomplete-select.tsx';
import { SourceCodeEditor } from './code-editor/source-code-editor.tsx';
import { EditableTextField } from './editable-text-field.tsx';
import { Form } from './form.tsx';
import { FormField } from './form-field.tsx';
import { tabNavigatablePropertiesForDiv } from './keyboard.ts';

type Values = Record<string, unknown>;

interface AroundProps {
  defaultValues: Values;
  onForm: (form: UseFormReturn<Values>) => void;
  onSubmit: (values: Values) => void;
  children: ReactNode;
}

function Around({ defaultValues, onForm, onSubmit, children }: AroundProps) {
  const form = useForm<Values>({ defaultValues });
  onForm(form);
  return (
    <Form form={form} onSubmit={onSubmit}>
      {children}
    </Form>
  );
}

/** Fields in a form; gives what it was submitted with, and the values that it has now. */
async function showForm(defaultValues: Values, fields: ReactNode) {
  // `onSubmit` below gives it a clone, so a later change in the form cannot alter a recorded call.
  // What the spy returns goes back to `Form`, which lets a test hold a submission open with a
  // promise.
  const submitted = vi.fn<(values: Values) => void>();
  // Set by `onForm` while `Around` renders. `values` reads it at the time of each call, so a test
  // sees the state after its own key presses, not the defaults.
  let form: UseFormReturn<Values>;
  await show(
    <Around
      defaultValues={defaultValues}
      onForm={made => {
        form = made;
      }}
      onSubmit={values => submitted(structuredClone(values))}
    >
      {fields}
    </Around>,
  );
  return { submitted, values: () => form.getValues() };
}

test('what was typed last is submitted by Enter, and a Japanese word is not cut off by it', async () => {
  const { submitted, values } = await showForm(
    { name: '' },
    <EditableTextField name="name" ariaLabel="Name" />,
  );
  await click('Name');
  await compose('にほん');
  await confirmComposition('日本');
  // Confirming the word leaves it in the field alone: nothing is submitted and the form still has
  // ''. Enter must therefore hand over the text first and submit second, or '' would be sent.
  expect(submitted).not.toHaveBeenCalled();
  expect(values()).toEqual({ name: '' });
  await press('Enter');
  await vi.waitFor(() => expect(submitted).toHaveBeenCalledWith({ name: '日本' }));
});

test('while a form is being submitted, Enter does not submit it again', async () => {
  const { submitted } = await showForm({ name: '' }, <EditableTextField name="name" ariaLabel="Name" />);
  const saved = Promise.withResolvers<void>();
  // The promise passes through `onSubmit` to `handleSubmit`, so `isUnderWay` in `Form` stays set
  // until it is resolved, and the second Enter is dropped. It is returned once; the later
  // submission ends without waiting.
  submitted.mockReturnValueOnce(saved.promise as never);
  await click('Name');
  await press('Enter');
  await press('Enter');
  expect(submitted).toHaveBeenCalledOnce();
  // Lets the `finally` in `Form` lift the lock, after which Enter makes the second call.
  saved.resolve();
  await press('Enter');
  await vi.waitFor(() => expect(submitted).toHaveBeenCalledTimes(2));
});

test('a field without line breaks takes a pasted text as one line', async () => {
  const { values } = await showForm(
    { text: '' },
    <EditableTextField name="text" ariaLabel="Text" multiline allowLineBreaks={false} />,
  );
  await click('Text');
  await press('Enter');
  // The three break characters in a row become a single space, which gives 'one two'.
  await type('one\r\n\ntwo');
  await press('Tab');
  expect(values()).toEqual({ text: 'one two' });
});

test('a long text opens in a larger editor, with the cursor at its end', async () => {
  const { values } = await showForm(
    { text: 'one\ntwo' },
    <>
      <EditableTextField name="text" ariaLabel="Text" editInPopper />
      <button type="button">After</button>
    </>,
  );
  await click('Text');
  // The larger editor has a name of its own, the field's label with '.editor'. There is no click
  // before the typing, so the editor must have taken the focus and put the cursor behind 'two'.
  await control('Text.editor');
  await type(' and a half');
  await press('Tab');
  expect(values()).toEqual({ text: 'one\ntwo and a half' });
  // Tab goes on to what follows the field, although the text was edited in another surface.
  expect(document.activeElement?.textContent).toBe('After');
});

test('controls give the form the whole of what was chosen', async () => {
  // The extra `unit` shows that the select hands over the whole option: with `value` alone, or a
  // rebuilt pair of value and label, the comparison at the end would fail.
  const options = [
    { value: 1, label: 'One' },
    { value: 2, label: 'Two', unit: 's' },
  ];
  const changed = vi.fn();
  const validated = vi.fn();
  const { values } = await showForm(
    { heal: { checked: false, since: 3 }, plain: false, count: options[0], empty: '' },
    <>
      <FormField name="heal" _component="checkbox" _handleChange={changed}>
        Heal
      </FormField>
      <FormField name="plain" _component="checkbox">
        Plain
      </FormField>
      <FormField name="count" _component="select" data={options} ariaLabel="Count" />
      <FormField name="empty" ariaLabel="Empty" _handleValidateForm={validated} />
    </>,
  );
  // `empty` starts as '', and a field that is empty at the start is not validated until its value
  // changes.
  expect(validated).not.toHaveBeenCalled();
  await click('Heal');
  await click('Plain');
  await click('Count');
  await press('ArrowDown');
  await press('Enter');
  await click('Empty');
  await type('x');
  // The validation runs from a timer set after the change, hence the wait.
  await vi.waitFor(() => expect(validated).toHaveBeenCalledWith('empty', 'x'));
  expect(values()).toEqual({ heal: { checked: true, since: 3 }, plain: true, count: options[1], empty: 'x' });
  expect(changed).toHaveBeenCalledWith('heal', { checked: true, since: 3 });
});

test('a new entry can be added to a list, but none that is there', async () => {
  const chosen = vi.fn();
  const labels = () => [...document.querySelectorAll('[role=option]')].map(option => option.textContent);
  await show(
    <AutocompleteSelect
      ariaLabel="Label"
      options={['smoke', 'nightly']}
      createOption={(_, label) => label}
      onChange={chosen}
    />,
  );
  await click('Label');
  await type('smoke');
  await vi.waitFor(() => expect(labels()).toEqual(['smoke']));
  // 'smoke' is in the list already, so no entry for adding it was offered. One more letter makes
  // 'smokes', which matches no option, and the entry for adding is all that is left.
  await type('s');
  await vi.waitFor(() => expect(labels()).toEqual(['Add "smokes"']));
  await press('Enter');
  expect(chosen).toHaveBeenCalledWith('smokes');
});

test('of ten thousand options only those in sight are drawn, and the keyboard goes on behind them', async () => {
  const chosen = vi.fn();
  const options = Array.from({ length: 10_000 }, (_, at) => `Row ${at}`);
  await show(
    <AutocompleteSelect ariaLabel="Rows" options={options} initialValue="Row 5000" onChange={chosen} />,
  );
  const drawn = () => [...document.querySelectorAll('[role=option]')].map(option => option.textContent);
  await click('Rows');
  await vi.waitFor(() => expect(drawn()).toContain('Row 5000'));
  // A loose bound: it tells a window of rows from the full list without depending on the exact
  // height.
  expect(drawn().length).toBeLessThan(100);
  await press('ArrowDown');
  const reached = () => document.querySelector('.Mui-focused[role=option]')?.textContent;
  await vi.waitFor(() => expect(reached()).toBe('Row 5001'));
  // Read before End is pressed, because reaching the last drawn row makes the list draw more. End
  // goes to this row, not to 'Row 9999'.
  const lastDrawn = drawn().at(-1)!;
  await press('End');
  await vi.waitFor(() => expect(reached()).toBe(lastDrawn));
  // The list goes on behind it.
  await vi.waitFor(() => expect(drawn().at(-1)).not.toBe(lastDrawn));
  // Pressed after the wait above, when there are further rows to go to.
  await press('ArrowDown');
  await press('Enter');
  // 'Row ' has four characters: if the last drawn row was 'Row 5020', `slice(4)` gives '5020' and
  // the choice must be 'Row 5021'.
  expect(chosen).toHaveBeenCalledWith(`Row ${Number(lastDrawn.slice(4)) + 1}`);
});

test('the code editor tells what was typed last before its form is submitted', async () => {
  const changed = vi.fn();
  // A period of one minute outlasts the test, so the change can be told because of the submission,
  // not because the time is up.
  const { submitted } = await showForm(
    {},
    <>
      <SourceCodeEditor text="1" onChange={changed} debounceChangePeriod={60_000} ariaLabel="Code" />
      <button type="submit">Save</button>
    </>,
  );
  // Throwing makes `waitFor` try again until the editor has put its input into the page.
  const input = await vi.waitFor(() => {
    const found = document.querySelector<HTMLElement>('.ace_text-input');
    if (!found) throw new Error('The editor is not there yet');
    return found;
  });
  input.focus();
  await type('2');
  expect(changed).not.toHaveBeenCalled();
  document.querySelector('form')!.requestSubmit();
  // Checked without waiting: `requestSubmit` fires the submit event before it returns, and the
  // change must be told by then. The '2' was typed in front of the '1', which gives '21'.
  expect(changed.mock.lastCall?.[0]).toBe('21');
  await vi.waitFor(() => expect(submitted).toHaveBeenCalled());
});

test('a plain container is reached and used by keyboard', async () => {
  const used: string[] = [];
  await show(
    <div
      {...tabNavigatablePropertiesForDiv(
        () => used.push('enter'),
        () => used.push('space'),
      )}
    >
      Row
    </div>,
  );
  (await control('Row')).focus();
  await press('Enter');
  await press(' ');
  // A key other than Enter and Space calls neither handler.
  await press('a');
  expect(used).toEqual(['enter', 'space']);
});
