import { elementAtOwnPath } from '../../model/page/dom/index.ts';
import { type ElementSelector, type FindDescriptor, isChosenByUser } from '../../model/page/index.ts';
import { isExactlyAsExpected } from '../match/default-model.ts';
import { elementToSelector } from '../match/element-to-selector.ts';
import { isRowCalled, isRowToldIn } from '../recognition/rows/compare-rows.ts';
import { withSigns } from '../recognition/signs.ts';

/**
 * Steps recorded earlier do not know what their row is called. Where the element is as it was recorded, in its place and
 * with the same texts around it, this gives what would be recorded of it now; otherwise nothing.
 */
export function learnRow(descriptor: FindDescriptor, element: Element): ElementSelector | undefined {
  const { selector: recorded, auxiliaryDescriptors = [] } = descriptor;
  const { text_before: before = '', text_after: after = '', xpath = '' } = recorded;
  // Who has recorded the language has looked for a row, too: describing the element again would tell nothing new.
  if (recorded.page_language) return undefined;
  if (isRowCalled(recorded) || !(before || after) || !xpath || elementAtOwnPath(xpath) !== element)
    return undefined;
  const isChosen = recorded.row_of || [descriptor, ...auxiliaryDescriptors].some(isChosenByUser);
  if (isChosen || descriptor.overrides?.length || !isAsRecorded(descriptor, element)) return undefined;
  const present = withSigns(recorded, element);
  const isAmongTheSame = placeAmongNamesakes(present) === placeAmongNamesakes(recorded);
  const isBesideTheSame =
    present.text_before === recorded.text_before && present.text_after === recorded.text_after;
  return isAmongTheSame && isBesideTheSame && isRowToldIn(present, [before, after]) ? present : undefined;
}

function isAsRecorded({ selector: recorded }: FindDescriptor, element: Element): boolean {
  const present = elementToSelector(element, recorded.xpath, recorded.uuid, false);
  return recorded.tag_name === present.tag_name && isExactlyAsExpected(recorded, present);
}

/** "3/12" */
const placeAmongNamesakes = ({ namesakes = '' }: ElementSelector): string =>
  namesakes.split('/').slice(0, 2).join('/');
