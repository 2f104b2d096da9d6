import {
  addUseVariableStep,
  selectTargetElementForVariable,
  selectTargetUrlForVariable,
} from '../../../trainer/store/actions/use-variables.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const picked = (tag: string, text: string) =>
  setSelectionTarget({
    listener: 'mouse-select',
    findDescriptor: {
      type: 'find_one',
      selector: { selector_type: 'element', tag_name: tag, text, uuid: tag },
    },
  });

export default {
  created: {
    'What for': () => [addUseVariableStep()],
    'Element to pick': () => [addUseVariableStep(), selectTargetElementForVariable()],
    'No text field': () => [addUseVariableStep(), selectTargetElementForVariable(), picked('h1', 'Invoices')],
    'Into a field': () => [
      addUseVariableStep(),
      selectTargetElementForVariable(),
      picked('textarea', 'Notes'),
    ],
    Address: () => [addUseVariableStep(), selectTargetUrlForVariable()],
  },
} satisfies FormSamples;
