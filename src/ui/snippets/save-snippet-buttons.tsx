import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { SecondaryButton } from '../kit/buttons.tsx';
import { SplitButton } from '../kit/split-button.tsx';
import { useText } from '../shell/texts/use-text.ts';
import type { SnippetRecord } from './parameters.ts';
import { buildSaveButtonOptions, type SaveOption } from './save-snippet.ts';
import styles from './snippet-editor.module.css';

interface SaveSnippetButtonsProps {
  snippet: SnippetRecord | undefined;
  setSaveOption: (option: SaveOption) => void;
  /** What people call it. */
  entity: string;
  disabled?: boolean;
  className?: string | undefined;
  onCancel: () => void;
}

/** The end of a form that edits a snippet: each choice sets how the snippet is saved, and then saves it. */
export function SaveSnippetButtons({
  snippet,
  setSaveOption,
  entity,
  disabled = false,
  className = styles.actions,
  onCancel,
}: SaveSnippetButtonsProps) {
  const text = useText('common');
  const submit = useRef<HTMLButtonElement>(null);
  const choose = (option: SaveOption) => {
    // The form has to know the choice before it is submitted.
    flushSync(() => setSaveOption(option));
    submit.current?.click();
  };
  const [first, ...more] = buildSaveButtonOptions(snippet, choose, entity, text);
  return (
    <footer className={className}>
      <SecondaryButton label={text('button.cancel')} disabled={disabled} onClick={onCancel} />
      <SplitButton
        label={first?.label}
        disabled={disabled}
        defaultOnClick={() => first?.onClick()}
        options={more.map(option => ({ ...option, key: option.key! }))}
        popperPlacement="top-end"
      />
      <button ref={submit} type="submit" hidden />
    </footer>
  );
}
