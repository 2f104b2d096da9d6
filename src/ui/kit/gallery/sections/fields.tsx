/*
 * Shows text fields, lists to choose from and a complete form with validation. The first two
 * samples work without a form; in the third, `useForm` holds the values, the zod schema judges
 * them, and `Form` passes the form down to its fields by context. Some names are used by two
 * controls, which therefore show and change the same value. Submitting does nothing beyond
 * validation, and cancelling brings the default values back.
 */
import { zodResolver } from '@hookform/resolvers/zod';
import { type UseFormReturn, useController, useForm } from 'react-hook-form';
import { z } from 'zod';
import { AutocompleteSelect } from '../../autocomplete-select.tsx';
import { AutocompleteSelectField } from '../../autocomplete-select-field.tsx';
import { IconButton } from '../../buttons.tsx';
import { ConversationalRow } from '../../conversational-row.tsx';
import { EditableTextField } from '../../editable-text-field.tsx';
import { Form, invalid } from '../../form.tsx';
import { FormField } from '../../form-field.tsx';
import { PairedSubmitButtons } from '../../paired-submit-buttons.tsx';
import { SuggestionInput } from '../../suggestions/suggestion-input.tsx';
import { TriggerMatcher } from '../../suggestions/trigger-matcher.ts';
import { TextField } from '../../text-field.tsx';
import { Sample } from '../gallery.tsx';

/**
 * Used by the select and by the sentence-like row, both on the field `comparator`. The form holds
 * one of these objects, so the default is the first entry itself and not 'equals'.
 */
const comparators = [
  { value: 'equals', label: 'is' },
  { value: 'contains', label: 'contains' },
];
const browsers = ['Chrome', 'Edge', 'Firefox', 'Safari'];
/**
 * The messages are keys with values, not finished text: `invalid('min', { min: 1 })` gives
 * 'common:form.validation.min?min=1', which `useErrorText` splits at the question mark and
 * translates. `coerce` is needed because an input delivers strings: '5' becomes 5, while ''
 * becomes 0 and fails the minimum.
 */
const schema = z.object({
  name: z.string().min(1, invalid('required')),
  seconds: z.coerce.number().min(1, invalid('min', { min: 1 })),
});
const names = ['user.email', 'user.name', 'order.total'];
/**
 * Made once for the module, so it stays the same object over all renders. The options are plain
 * strings, hence a label function that returns its argument.
 */
const matcher = new TriggerMatcher({
  triggerables: [
    { id: 'variable', trigger: '{{@', options: names, getOptionLabel: name => name, optionSuffix: '}}' },
  ],
});

export default function Fields() {
  // With 'onTouched' a field is first validated when it is left, and from then on at each change.
  // `seconds` starts at 0, below the minimum, and 0 does not count as empty, so its message
  // appears once the field was left. The empty `name` stays without a message until it is changed
  // or the form is submitted.
  const form = useForm({
    resolver: zodResolver(schema) as never,
    mode: 'onTouched',
    defaultValues: {
      name: '',
      seconds: 0,
      note: 'A note of a step\nwith two lines',
      comparator: comparators[0],
      heal: { checked: true, since: 3 },
      onFailure: 'stop',
      browser: 'Chrome',
    } as Record<string, unknown>,
  });
  // Both radio buttons have the name `onFailure` and differ in `value`, so choosing 'go' replaces
  // 'stop' in the form. `heal` starts as an object, and its checkbox changes `checked` while
  // `since` stays 3.
  return (
    <>
      <Sample title="Text">
        <div style={{ display: 'grid', gap: 12, width: 280 }}>
          <TextField label="Name" placeholder="Log in" />
          <TextField
            label="Address"
            defaultValue="https://shop.example"
            helperText="Where the test begins"
            endAdornment={<IconButton iconName="launch" size="sm" ariaLabel="Open address" />}
          />
          <TextField label="Seconds" defaultValue="-3" error helperText="At least 1" />
          <TextField label="Not now" defaultValue="fixed" disabled />
          <TextField label="Description" multiline minRows={3} defaultValue="Several lines" />
          <SuggestionInput
            label="With suggestions"
            matcher={matcher}
            renderInput={props => <TextField {...props} />}
          />
        </div>
      </Sample>
      <Sample title="Choice from a list">
        <div style={{ display: 'grid', gap: 12, width: 280 }}>
          <AutocompleteSelect options={browsers} label="Browser" initialValue="Chrome" />
          <AutocompleteSelect
            options={browsers}
            label="Browsers"
            multiple
            variant="primary"
            initialValue={['Chrome', 'Edge']}
            createOption={(_, label) => label}
          />
        </div>
      </Sample>
      <Sample title="Form">
        <div style={{ width: 320 }}>
          <Form form={form} onSubmit={() => {}}>
            <div style={{ display: 'grid', gap: 12 }}>
              <FormField name="name" label="Name" />
              <FormField name="comparator" label="Comparison" _component="select" data={comparators} />
              <FormField name="note" label="Note" _component="textarea" />
              <div>
                <FormField name="heal" _component="checkbox">
                  Find the element again when the page has changed
                </FormField>
                <FormField name="onFailure" value="stop" _component="radio">
                  Stop the test
                </FormField>
                <FormField name="onFailure" value="go" _component="radio">
                  Go on
                </FormField>
              </div>
              <ConversationalRow
                parts={[
                  { type: 'fixed', value: 'Wait up to' },
                  { type: 'input', name: 'seconds', ariaLabel: 'Seconds' },
                  { type: 'fixed', value: 'seconds until it' },
                  { type: 'select', name: 'comparator', options: comparators, ariaLabel: 'Comparison' },
                  { type: 'fixed', value: 'the text.' },
                ]}
              />
              <EditableTextField name="note" ariaLabel="Note, large" editInPopper fullWidth />
              <BrowserField form={form} />
              <PairedSubmitButtons handleCancel={() => form.reset()} />
            </div>
          </Form>
        </div>
      </Sample>
    </>
  );
}

/**
 * A component of its own because `useController` looks for the form in the context, which exists
 * below `Form` and not in `Fields`, where the form is made.
 */
function BrowserField({ form }: { form: UseFormReturn }) {
  const { field } = useController({ name: 'browser' });
  return <AutocompleteSelectField label="Browser" field={field} form={form} options={browsers} />;
}
