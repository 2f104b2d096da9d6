/*
 * Shows and edits the intent kept in the editor context, so that the text outlives the switch
 * between the loading and error views, which each mount their own field.
 */
import { Icon } from '../../../kit/icon.tsx';
import { TextField } from '../../../kit/text-field.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor } from '../document/contexts.ts';

export function TestIntentField({ disabled = false }: { disabled?: boolean }) {
  const text = useText('apiTestEditor');
  const { intent, setIntent, generateTestMutation } = useApiTestEditor();
  // Changes the icon only; locking the field is up to the caller through disabled.
  const isLoading = generateTestMutation?.status === 'loading';
  return (
    <TextField
      multiline
      id="test-intent"
      maxRows={4}
      label={text('generation.test.intent.label')}
      value={intent}
      disabled={disabled}
      startAdornment={<Icon name={isLoading ? 'ai_loading' : 'ai_stars_backfill'} ariaLabel="" />}
      onChange={event => setIntent(event.target.value)}
    />
  );
}
