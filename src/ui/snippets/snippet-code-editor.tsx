/*
 * Wraps the source editor so that a script's signature line follows the parameter list. Changes of
 * text or parameters from outside are handled by an effect, typing by the change handler; both
 * report the adjusted text through `onChange`, and the parent hands it back as `text`.
 */
import { useEffect } from 'react';
import {
  CODE_EDITOR_DARK_THEME,
  type EditorLanguage,
  SourceCodeEditor,
  type SourceCodeEditorProps,
} from '../kit/code-editor/source-code-editor.tsx';
import type { StepParameter } from './parameters.ts';
import { getUpdatedParameterizedSnippet } from './script-text.ts';
import { getCompletersForSnippetType, snippetKind } from './snippet-types.ts';

interface SnippetCodeEditorProps extends Omit<SourceCodeEditorProps, 'onChange' | 'format'> {
  onChange: (text: string) => void;
  parameters?: StepParameter[];
  snippetType?: string;
  defaultSnippetBody?: string;
  languageFlavor?: EditorLanguage;
}

const changePeriodMs = 1000;

/** Edits a snippet and keeps its first line in step with its parameters. */
export function SnippetCodeEditor({
  text,
  onChange,
  parameters,
  snippetType = 'javascript',
  defaultSnippetBody = snippetKind(snippetType).defaultBody,
  languageFlavor = snippetKind(snippetType).language,
  ...editor
}: SnippetCodeEditorProps) {
  // Empty text is replaced by the default body. The comparison ends the cycle: rewriting a line
  // that is already up to date gives the same text, so the next run reports nothing.
  useEffect(() => {
    const updated = getUpdatedParameterizedSnippet(text || defaultSnippetBody, parameters);
    if (updated !== text) onChange(updated);
  }, [text, defaultSnippetBody, parameters, onChange]);

  // Settings from the caller may replace those above the spread, but not the ones below it, which
  // keep the signature right.
  return (
    <SourceCodeEditor
      debounceChangePeriod={changePeriodMs}
      extraCompleters={getCompletersForSnippetType(snippetType)}
      theme={CODE_EDITOR_DARK_THEME}
      height="100%"
      {...editor}
      text={text}
      format={languageFlavor}
      onChange={next => onChange(getUpdatedParameterizedSnippet(next, parameters))}
    />
  );
}
