import { getFoundTargetSelector } from '../../../find/selectors/index.ts';
import { MOBILE_TEXT_FIELD_TYPES } from '../../../mobile/shared/vocabulary.ts';
import { isMobileElementSelector } from '../../../model/page/index.ts';
import type { AnyFind } from '../../../model/steps/index.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';

const buttons: readonly unknown[] = ['submit', 'button'];

export const isFileField = ({ findDescriptor }: SelectionTarget): boolean => {
  const selector: AnyFind = findDescriptor && getFoundTargetSelector(findDescriptor);
  return selector?.inputElementType?.toLowerCase() === 'file';
};

/** Whether a text can go into the picked element. */
export function isTextFieldTarget({ findDescriptor, availableAttrProps }: SelectionTarget): boolean {
  const selector: AnyFind = findDescriptor && getFoundTargetSelector(findDescriptor);
  if (isMobileElementSelector(selector)) {
    const { iOS, android } = selector;
    return MOBILE_TEXT_FIELD_TYPES.includes(String(iOS?.type ?? android?.class));
  }
  const tag = selector?.tag_name?.toLowerCase();
  const isField = tag === 'input' && !buttons.includes(selector.inputElementType?.toLowerCase());
  return tag === 'textarea' || isField || availableAttrProps?.contentEditable === 'true';
}
