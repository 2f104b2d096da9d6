/*
 * Shows both kinds of variable field in one form, with a fixed list of names to offer. Neither
 * gets an onChange, and submitting and restoring do nothing here.
 */
import { useForm } from 'react-hook-form';
import { Form } from '../kit/form.tsx';
import { Sample } from '../kit/gallery/gallery.tsx';
import { RestorableField } from './restorable-field.tsx';
import { VariableContext } from './variable-autocomplete.tsx';
import { VariableAutocompleteField } from './variable-autocomplete-field.tsx';

const names = ['user.email', 'user.name', 'order.total', 'order.items[0].price'];

export default function Variables() {
  // The city is empty in the form, yet its field starts with "Kyoto", because an initialValue goes
  // before the form's own value.
  const form = useForm({ defaultValues: { text: 'Hi {{@user.name}}', city: '' } as Record<string, string> });
  return (
    <VariableContext value={names}>
      <Form form={form} onSubmit={() => {}}>
        <Sample title="Text with variables">
          <VariableAutocompleteField name="text" label="Text" />
        </Sample>
        <Sample title="With a default">
          <RestorableField name="city" ariaLabel="City" initialValue="Kyoto" onRestore={() => {}} />
        </Sample>
      </Form>
    </VariableContext>
  );
}
