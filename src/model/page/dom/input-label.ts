import { formatText } from '../index.ts';
import { isInputField, isSelect, maybeGetRootNode, parentElementOf } from './element-kinds.ts';
import { getTextFromElement } from './element-text.ts';
import { membersOf } from './members.ts';

export function getInputLabelFromElement(element: Element): string | undefined {
  if (isSelect(element)) return getLabelOfList(element);
  const label = getLabelForInput(element) ?? getElementThatLabels(element);
  return label && getTextFromElement(label);
}

/** A label around a list holds the list's options, too, and they are no part of its name. */
function getLabelOfList(list: HTMLSelectElement): string | undefined {
  const free = freeLabelBefore(list);
  const label = list.labels[0] ?? getElementThatLabels(list) ?? (free?.control ? undefined : free);
  if (!label?.contains(list)) return label && getTextFromElement(label);
  const texts = document.createTreeWalker(label, NodeFilter.SHOW_TEXT);
  const words: string[] = [];
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (!list.contains(text)) words.push((text as Text).data);
  }
  return formatText(words.join(' '));
}

/** Components often name their field, or a button that shows only an icon, by an element that is no label. */
function getElementThatLabels(element: Element): Element | undefined {
  const isNamed =
    isInputField(element) || isSelect(element) || membersOf(element).matches('button, [role=combobox]');
  const id = isNamed && element.getAttribute('aria-labelledby')?.trim().split(/\s+/)[0];
  if (!id) return undefined;
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  return root.querySelector(`[id="${CSS.escape(id)}"]`) ?? undefined;
}

/** The label around the field, the one that names it, or a free one just before it or before its parent. */
export function getLabelForInput(element: Element): HTMLLabelElement | undefined {
  if (!isInputField(element)) return undefined;
  return (
    element.closest('label') ??
    getLabelUsingForAttribute(element) ??
    freeLabelBefore(element) ??
    freeLabelBefore(parentElementOf(element))
  );
}

function getLabelUsingForAttribute(element: Element): HTMLLabelElement | undefined {
  const { id } = element;
  if (!id || id.includes('\n')) return undefined;
  const root = membersOf(maybeGetRootNode(element) as ParentNode);
  const labels = Array.from(root.querySelectorAll<HTMLLabelElement>(`label[for="${CSS.escape(id)}"]`));
  if (labels.length < 2) return labels[0];
  // A label that floats may be written twice, one of them out of sight.
  const shown = labels.filter(getTextFromElement);
  return nearestOf(shown.length ? shown : labels, element);
}

/** Rows that were copied with their ids all have a label for it. */
function nearestOf(labels: readonly HTMLLabelElement[], element: Element): HTMLLabelElement | undefined {
  let around = parentElementOf(element);
  const isInside = (label: Element) => around !== null && membersOf(around).contains(label);
  while (around && !labels.some(isInside)) around = parentElementOf(around);
  return labels.find(isInside) ?? labels[0];
}

/** The nearest field or label among the earlier siblings and all they hold, when it is a label for no other. */
function freeLabelBefore(element: Element | null): HTMLLabelElement | undefined {
  for (let before = elementBefore(element); before; before = elementBefore(before)) {
    const nearest = [...membersOf(before).querySelectorAll('input, label')].at(-1) ?? before;
    if (nearest === before && !membersOf(before).matches('input, label')) continue;
    const isFree = nearest instanceof HTMLLabelElement && !nearest.control;
    return isFree ? nearest : undefined;
  }
  return undefined;
}

const elementBefore = (element: Element | null): Element | null =>
  element && membersOf(element).previousElementSibling;
