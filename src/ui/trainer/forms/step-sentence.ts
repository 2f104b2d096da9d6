import { FindType, type MobileFindDescriptor } from '../../../model/page/index.ts';
import {
  type FlowItem,
  findPhrase,
  getElementDescriptionFromMobileFindDescriptor,
  humanizeStepDescription,
  translateToVornStepV2,
  translateToZerezuzezoStep,
} from '../../../model/steps/index.ts';
import { GAP } from '../steps/sentence-parts.ts';

/** In the item of a form whose element nobody has picked yet. */
export const missingElement = {
  type: FindType.FIND_ONE,
  selector: { selector_type: 'element', tag_name: GAP, uuid: 'missing' },
};
/** The same for a step of a mobile test. */
export const missingFind: MobileFindDescriptor = {
  findType: FindType.FIND_ONE,
  findTarget: { selector: { android: { text: GAP } } },
};
const missingPhrases = [
  findPhrase({ findDescriptor: missingElement }),
  getElementDescriptionFromMobileFindDescriptor(missingFind),
];

const describe = (item: FlowItem): string | undefined => {
  if (item.vornStep) return translateToVornStepV2(item as never).description;
  const [step] = translateToZerezuzezoStep(undefined, item, 0, 'add').recordedSteps.steps;
  return step && humanizeStepDescription(step);
};

/** What the step list would say of the item; nothing where it makes no step yet. */
export function sentenceOfItem(item: FlowItem): string | undefined {
  try {
    return missingPhrases.reduce((sentence, phrase) => sentence?.replace(phrase, GAP), describe(item));
  } catch (error) {
    console.warn('A step has no sentence yet', error);
    return undefined;
  }
}
