import { FindType } from '../../../model/page/index.ts';
import {
  type FlowItem,
  findPhrase,
  humanizeStepDescription,
  translateToZerezuzezoStep,
} from '../../../model/steps/index.ts';
import { GAP } from '../steps/sentence-parts.ts';

/** In the item of a form whose element nobody has picked yet. */
export const missingElement = {
  type: FindType.FIND_ONE,
  selector: { selector_type: 'element', tag_name: GAP, uuid: 'missing' },
};
const missingPhrase = findPhrase({ findDescriptor: missingElement });

/** What the step list would say of the item; nothing where it makes no step yet. */
export function sentenceOfItem(item: FlowItem): string | undefined {
  try {
    const [step] = translateToZerezuzezoStep(undefined, item, 0, 'add').recordedSteps.steps;
    return step && humanizeStepDescription(step)?.replace(missingPhrase, GAP);
  } catch (error) {
    console.warn('A step has no sentence yet', error);
    return undefined;
  }
}
