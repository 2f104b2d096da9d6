import { FindType, type MobileFindDescriptor, type Part, type Phrase } from '../../../model/page/index.ts';
import {
  type FlowItem,
  findPhrase,
  mobileElementPhrase,
  sentenceOfStep,
  type TrainerStep,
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
const missingPhrases = [findPhrase({ findDescriptor: missingElement }), mobileElementPhrase(missingFind)].map(
  phrase => JSON.stringify(phrase),
);

function withGaps(part: Part): Part {
  if (typeof part !== 'object' || 'text' in part) return part;
  return missingPhrases.includes(JSON.stringify(part)) ? GAP : { ...part, parts: part.parts.map(withGaps) };
}

const stepOf = (item: FlowItem): TrainerStep | undefined =>
  item.vornStep
    ? translateToVornStepV2(item as never)
    : translateToZerezuzezoStep(undefined, item, 0, 'add').recordedSteps.steps[0];

/** What the step list would say of the item; nothing where it makes no step yet. */
export function sentenceOfItem(item: FlowItem): Phrase | undefined {
  try {
    const step = stepOf(item);
    const sentence = step && sentenceOfStep(step);
    return sentence && (withGaps(sentence) as Phrase);
  } catch (error) {
    console.warn('A step has no sentence yet', error);
    return undefined;
  }
}
