/*
 * Holds the state of a snippet being edited: the form's values, the way of saving and the question
 * before leaving. A snippet and the step's overrides are turned into form values, the body edits
 * them through the form's context, and submitting builds the result for `onSave`. When another
 * snippet is passed in, both the values and the save option start over from it.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { useForm } from 'react-hook-form';
import type { SnippetParameterOverride } from '../../model/page/index.ts';
import { codeOfSnippet } from '../../model/steps/index.ts';
import { isReusable } from '../../trainer/store/snippet-functions.ts';
import { Form } from '../kit/form.tsx';
import { useEscapeKey } from '../kit/use-escape-key.ts';
import { useLeaveQuestion } from '../trainer/forms/leave-question.tsx';
import { mapSnippetParameterToStepParameter, type SnippetRecord } from './parameters.ts';
import {
  buildSaveSnippetInfo,
  SaveOption,
  type SaveSnippetInfo,
  type SnippetFormValues,
} from './save-snippet.ts';
import styles from './snippet-editor.module.css';
import { SnippetEditorBody, type SnippetEditorBodyProps } from './snippet-editor-body.tsx';
import { snippetKind } from './snippet-types.ts';

type BodySettings = Omit<SnippetEditorBodyProps, 'saveOption' | 'setSaveOption' | 'snippet' | 'snippetType'>;

interface SnippetEditorFormProps extends BodySettings {
  snippet?: SnippetRecord | undefined;
  snippetParameterOverrides?: SnippetParameterOverride[] | undefined;
  snippetType?: string;
  onSave: (info: SaveSnippetInfo) => void;
  /** What leaves the form when its window is to close; usually the window has nothing else. */
  onWindowClosing?: () => void;
  /** Edits the form's values; usually a snippet editor does. */
  children?: (body: SnippetEditorBodyProps) => ReactNode;
  className?: string | undefined;
}

const usualSaveOption = (snippet: SnippetRecord | undefined) =>
  isReusable(snippet) ? SaveOption.ExistingReusable : SaveOption.OneTime;

export function SnippetEditorForm({
  snippet,
  snippetParameterOverrides,
  snippetType,
  onSave,
  onCancel,
  onWindowClosing = onCancel,
  children = body => <SnippetEditorBody {...body} />,
  className = styles.form,
  ...settings
}: SnippetEditorFormProps) {
  // The snippet's own type wins over the one asked for, which matters for a new snippet.
  const type = snippet?.snippet_type ?? snippetType ?? 'javascript';
  // These are also the starting point on submit, where their parameters give ids back to rows of
  // the same name. An empty script is replaced by the default body of the type.
  const values = useMemo((): SnippetFormValues => {
    const parameters = snippet?.parameters ?? [];
    return {
      name: snippet?.name ?? '',
      description: snippet?.description ?? '',
      parameters: parameters.map(entry =>
        mapSnippetParameterToStepParameter(entry, snippetParameterOverrides),
      ),
      script: codeOfSnippet(snippet) || snippetKind(type).defaultBody,
    };
  }, [snippet, snippetParameterOverrides, type]);

  const [saveOption, setSaveOption] = useState(() => usualSaveOption(snippet));
  const [shown, setShown] = useState(snippet);
  // Setting state while rendering makes React render again before anything is shown, so a one-time
  // snippet never appears with the option of the reusable one before it. The comparison is by
  // identity: an equal but new object also resets the choice.
  if (shown !== snippet) {
    setShown(snippet);
    setSaveOption(usualSaveOption(snippet));
  }
  // `values` makes the form follow its inputs: when their content changes, the form is reset to
  // them and edits are dropped.
  const form = useForm<SnippetFormValues>({ defaultValues: values, values });
  // Read during render on purpose: react-hook-form tracks `isDirty` only once it has been read
  // there.
  const { isDirty } = form.formState;
  const { leaveBy, question } = useLeaveQuestion({
    wouldLose: () => isDirty,
    closeWindow: onWindowClosing,
  });
  const leave = () => leaveBy(onCancel);
  useEscapeKey(leave);

  // The submit handler sees the save option of the latest render, which is why the save buttons
  // flush their choice before they click submit.
  return (
    <Form
      form={form}
      className={className ?? ''}
      onSubmit={edited => onSave(buildSaveSnippetInfo(snippet, edited, saveOption, values.parameters, type))}
    >
      {children({ ...settings, onCancel: leave, snippet, saveOption, setSaveOption, snippetType: type })}
      {question}
    </Form>
  );
}
