import type { Slice } from '../slice.ts';

export interface CodeEditorState {
  /** Shown by the output preview window. */
  previewValue?: string;
}

export const codeEditor: Slice<CodeEditorState> = { initial: () => ({}), cases: {} };
