import { useState } from 'react';
import type { Snippet } from '../../../model/steps/index.ts';
import { isReusable } from '../../../trainer/store/snippet-functions.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { TextButton } from '../../kit/buttons.tsx';
import { TagChip } from '../../kit/chips.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import type { StepParameter } from '../../snippets/parameters.ts';
import { SnippetParametersPanel } from '../../snippets/snippet-parameters-panel.tsx';
import { SnippetRunPanel } from '../../snippets/snippet-run-panel.tsx';
import styles from './javascript.module.css';

interface SnippetChooserProps {
  snippets: readonly Snippet[];
  /** The step's own. */
  stepSnippet: Snippet | undefined;
  stepParameters: readonly StepParameter[];
  /** False where there is no page in which the snippet could run. */
  displayResults: boolean;
  running: boolean;
  result: string | undefined;
  staleResult: boolean;
  onSnippetSelected: (snippet: Snippet) => void;
  onNewSnippet: () => void;
  onEditCode: (snippet: Snippet) => void;
  onParametersUpdated: (parameters: StepParameter[]) => void;
  onRun: () => void;
}

/** Which snippet the step runs, with which values, and what it gives now. */
export function SnippetChooser({
  snippets,
  stepSnippet,
  stepParameters,
  displayResults,
  running,
  result,
  staleResult,
  onSnippetSelected,
  onNewSnippet,
  onEditCode,
  onParametersUpdated,
  onRun,
}: SnippetChooserProps) {
  const text = useText('snippets');
  const [chosen, setChosen] = useState(stepSnippet);
  const [given, setGiven] = useState(stepSnippet);
  if (given !== stepSnippet) {
    setGiven(stepSnippet);
    setChosen(stepSnippet);
  }
  const nameOf = ({ name }: Snippet) => name || text('snippet.unnamed');
  return (
    <>
      <div>
        <div className={styles.heading}>
          <h3>{text('snippet.configure.title')}</h3>
          <TextButton
            size="small"
            endIcon="launch"
            marginRight={-8}
            label={text('snippet.configure.new.button')}
            onClick={onNewSnippet}
          />
        </div>
        {snippets.length > 0 && (
          <AutocompleteSelect<Snippet>
            disableClearable
            ariaLabel={text('snippet.configure.select.label')}
            placeholder={text('snippet.configure.select.label')}
            options={snippets}
            getOptionLabel={nameOf}
            getOptionSelected={(option, value) => isSameSnippet(option, value)}
            initialValue={chosen ?? null}
            renderOption={({ key, ...row }, snippet) => (
              <li key={key} {...row}>
                <span className={styles.name}>{nameOf(snippet)}</span>
                {!isReusable(snippet) && (
                  <TagChip size="small" variant="outlined" label={text('trainer:one.time.use.badge')} />
                )}
              </li>
            )}
            onChange={next => {
              setChosen(next as Snippet);
              onSnippetSelected(next as Snippet);
            }}
          />
        )}
        {chosen && (
          <div className={styles.about}>
            {chosen.description && <p>{chosen.description}</p>}
            <TextButton
              size="small"
              endIcon="launch"
              marginLeft={-8}
              label={text('snippet.configure.edit.button')}
              onClick={() => onEditCode(chosen)}
            />
          </div>
        )}
      </div>
      {chosen && stepParameters.length > 0 && (
        <SnippetParametersPanel stepParameters={stepParameters} onParametersUpdated={onParametersUpdated} />
      )}
      {displayResults && (
        <SnippetRunPanel
          result={result}
          staleResult={staleResult}
          disabled={running || !chosen}
          onRun={onRun}
        />
      )}
    </>
  );
}

/** A reusable snippet stays the same in each of its versions; a one-time snippet is its code. */
const isSameSnippet = (a: Snippet, b: Snippet): boolean =>
  a === b || (a.invariant_id ? a.invariant_id === b.invariant_id : !b.invariant_id && a.body === b.body);
