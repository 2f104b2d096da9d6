import { type ElementSelector, type Phrase, say } from '../page/index.ts';

const texts = ['innerText', 'textContent', 'slotText'];
const equality = ['equals', 'does_not_equal'];

/**
 * What is to be said of a check that compares something of a field which stays the same, whatever people do with the
 * field: the form once proposed that.
 */
export function explainUnchangingCheck(
  selector: Partial<ElementSelector> | undefined,
  attribute: string | undefined,
  comparator: string | undefined,
): Phrase | undefined {
  const { tag_name, inputElementType = '' } = selector ?? {};
  const tag = tag_name?.toLowerCase();
  const isText = texts.includes(attribute ?? '');
  if (tag === 'select' && isText && equality.includes(comparator ?? ''))
    return say`The check compares all options of the list, whatever is chosen. Pick the element again.`;
  if (tag === 'textarea' && isText)
    return say`The check compares what the field began with, whatever stands there now. Pick the element again.`;
  const isTicked = tag === 'input' && ['checkbox', 'radio'].includes(inputElementType);
  return isTicked && attribute === 'value'
    ? say`The check compares the value of the box, whether it is ticked or not. Pick the element again.`
    : undefined;
}
