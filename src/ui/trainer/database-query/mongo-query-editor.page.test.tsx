/*
 * Checks that a form around the MongoDB editor cannot be submitted while one of its fields holds
 * broken JSON, and that it can again once the text is repaired.
 */
import { useForm } from 'react-hook-form';
import { expect, test, vi } from 'vitest';
import { click, press, type } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { Form } from '../../kit/form.tsx';
import { MongoQueryEditor } from './mongo-query-editor.tsx';

const save = vi.fn();

function Editor() {
  // The text never changes, as onChange ignores edits; what is typed lives in the section itself.
  const text = '{"method": "find", "collection": "orders", "filter": {}}';
  return (
    <Form form={useForm()} onSubmit={save}>
      <MongoQueryEditor text={text} disabled={false} onChange={() => {}} />
      <button type="submit">Save</button>
    </Form>
  );
}

test('a query is not saved without what is typed, which has to be JSON', async () => {
  const place = await show(<Editor />);
  const editor = await vi.waitUntil(() => place.querySelector('.ace_content'));
  await click(editor);
  // At the very end the x follows the closing brace, so '{}' becomes '{}x'.
  await press('Control+End');
  await type('x');
  await click('Save');
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).not.toBeNull());
  await click('Save');
  await click(editor);
  await press('Control+End');
  // Covers both clicks on Save, before and after the error appeared.
  expect(save).not.toHaveBeenCalled();
  await press('Backspace');
  await vi.waitFor(() => expect(place.querySelector('[role=alert]')).toBeNull());
  await click('Save');
  await vi.waitFor(() => expect(save).toHaveBeenCalled());
});
