/*
 * Holds the value of the output preview, replaced by each update and dropped when a session
 * starts.
 */
import { type ActionOf, INITIALIZE_TRAINING_SESSION } from '../action.ts';
import type { Slice } from '../slice.ts';

export interface CodeEditorState {
  /** Shown by the output preview window. */
  previewValue?: string;
}

const UPDATE_PREVIEW_VALUE = 'UPDATE_PREVIEW_VALUE';

export const updatePreviewValue = (previewValue: string) => ({
  type: UPDATE_PREVIEW_VALUE,
  previewValue,
});

export const codeEditor: Slice<CodeEditorState> = {
  // No key at all, which tells "nothing to preview yet" apart from an empty text.
  initial: () => ({}),
  cases: {
    [UPDATE_PREVIEW_VALUE]: (_, { previewValue }: ActionOf<typeof updatePreviewValue>) => ({ previewValue }),
    [INITIALIZE_TRAINING_SESSION]: () => ({}),
  },
};
