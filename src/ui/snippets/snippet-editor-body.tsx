/*
 * Lays out the fields of the snippet editor and connects them to the form found in context. Script
 * and parameters are watched, so an edit in the parameter table reaches the code editor, which
 * rewrites the signature line and sends the script back through `setScript`. Generated code takes
 * the same way in. The save buttons at the end submit the form, so this has to stand inside its
 * form element.
 */
import { useCallback } from 'react';
import { useFormContext, useWatch } from 'react-hook-form';
import { AutocompleteSelect } from '../kit/autocomplete-select.tsx';
import { EditableTextField } from '../kit/editable-text-field.tsx';
import { useText } from '../shell/texts/use-text.ts';
import { CodeGenerationPrompt } from './ai/code-generation-prompt.tsx';
import { ParameterTable } from './parameter-table.tsx';
import type { SnippetRecord, StepParameter } from './parameters.ts';
import type { SaveOption, SnippetFormValues } from './save-snippet.ts';
import { SaveSnippetButtons } from './save-snippet-buttons.tsx';
import { SnippetCodeEditor } from './snippet-code-editor.tsx';
import styles from './snippet-editor.module.css';
import { SnippetEditorHeading } from './snippet-editor-heading.tsx';
import { SnippetRunPanel } from './snippet-run-panel.tsx';

export interface SnippetEditorBodyProps {
  snippet?: SnippetRecord | undefined;
  snippetType: string;
  saveOption: SaveOption;
  setSaveOption: (option: SaveOption) => void;
  /** Can be opened here in place of a new one. */
  existingSnippets?: SnippetRecord[];
  /**
   * The list of existing snippets appears when this is given and no snippet is open yet.
   */
  onSnippetSelected?: (snippet: SnippetRecord) => void;
  /**
   * `SnippetEditorForm` passes its own `leave` here, so the cancel button goes through the
   * question about unsaved changes.
   */
  onCancel: () => void;
  /** Runs the code as it stands. */
  onRun?: (code: string, parameters: StepParameter[]) => void;
  result?: string | undefined;
  staleResult?: boolean;
  isRunning?: boolean;
  /**
   * Without it there is no run panel, and `onRun`, `result`, `staleResult` and `isRunning` have no
   * effect.
   */
  displayResults?: boolean;
  isCodeGenerationEnabled?: boolean;
  promptContext?: string;
  testType?: string;
  workspaceId?: string | undefined;
}

/** Name, code, parameters and a trial run of a snippet. */
export function SnippetEditorBody({
  snippet,
  snippetType,
  setSaveOption,
  existingSnippets = [],
  onSnippetSelected,
  onCancel,
  onRun,
  result,
  staleResult = false,
  isRunning = false,
  displayResults = false,
  isCodeGenerationEnabled = false,
  promptContext,
  testType,
  workspaceId,
}: SnippetEditorBodyProps) {
  const text = useText('snippets');
  const { setValue, getValues } = useFormContext<SnippetFormValues>();
  // Watching renders this component again on each change of the two fields; reading them once
  // would leave the code editor and the prompt with old parameters.
  const [script, parameters] = useWatch<SnippetFormValues, ['script', 'parameters']>({
    name: ['script', 'parameters'],
  });
  // Has to keep its identity between renders, because the code editor's effect depends on it.
  // `shouldDirty` makes a script set from code count as an edit, as typing in a field does;
  // otherwise the form could be left without a question.
  const setScript = useCallback(
    (next: string) => setValue('script', next, { shouldDirty: true }),
    [setValue],
  );

  // A run reads script and parameters with `getValues` at the click, so it takes what the form
  // holds at that moment and not what was last rendered. Clearing the list of existing snippets
  // gives no choice and is ignored.
  return (
    <>
      <SnippetEditorHeading snippet={snippet} snippetType={snippetType} />
      {/* The list has its place from the start: nothing moves under the pointer when the snippets have come. */}
      {onSnippetSelected && !snippet && (
        <AutocompleteSelect
          label={text('snippet.open.existing')}
          options={existingSnippets}
          disabled={!existingSnippets.length}
          getOptionLabel={option => option.name ?? ''}
          onChange={chosen => chosen && onSnippetSelected(chosen as SnippetRecord)}
        />
      )}
      <div className={styles.names}>
        <EditableTextField fullWidth name="name" label={text('snippet.name')} />
        <EditableTextField fullWidth name="description" label={text('snippet.description')} />
      </div>
      {isCodeGenerationEnabled && (
        <CodeGenerationPrompt
          currentParameters={parameters}
          currentSnippetText={script}
          onCodeGenerated={setScript}
          promptContext={promptContext}
          snippetType={snippetType}
          testType={testType}
          workspaceId={workspaceId}
        />
      )}
      <div className={styles.code}>
        <SnippetCodeEditor
          text={script}
          onChange={setScript}
          parameters={parameters}
          snippetType={snippetType}
          ariaLabel={text('snippet.code')}
        />
      </div>
      <section>
        <h3>{text('snippet.parameters.title')}</h3>
        <ParameterTable />
      </section>
      {displayResults && (
        <SnippetRunPanel
          result={result}
          staleResult={staleResult}
          disabled={isRunning}
          onRun={() => onRun?.(getValues('script'), getValues('parameters'))}
        />
      )}
      <SaveSnippetButtons
        snippet={snippet}
        setSaveOption={setSaveOption}
        entity={text('snippet.entity')}
        onCancel={onCancel}
      />
    </>
  );
}
