/*
 * Sample states of the form for setting files: two steps to edit and a new one.
 */
import { addSetFilesStep } from '../../../trainer/store/actions/set-files.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const field =
  'find_one({selector_type: "element", tag_name: "input", label: "Receipt", inputElementType: "file", uuid: "receipt"})';

/**
 * With several files the form shows only f1, yet f2 stays unless another file is chosen.
 */
export default {
  edited: {
    'One file': `${field}.set_files({id: "f1", name: "receipt.pdf", size: 5120, type: "application/pdf"})`,
    'Several files': `${field}.set_files({id: "f1", name: "receipt.pdf"}, {id: "f2", name: "note.txt"})`,
  },
  created: { New: () => [addSetFilesStep()] },
} satisfies FormSamples;
