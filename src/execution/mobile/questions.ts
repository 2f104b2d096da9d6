import { isAboutOther, isDoneBy } from '../../find/recognition/words/questions.ts';
import { once } from '../../find/selectors/once.ts';
import type { MobileElementAttributes } from '../../model/page/index.ts';
import {
  ancestorsOf,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';
import type { RowReader } from './rows.ts';

/** Whoever has more to say is a page. */
const mostTexts = 8;
/** Who fills in a form is asked for something else. */
const fields = /(EditText|CompleteTextView|TextField|SearchField)$/;
const overlays = /(Alert|Sheet|Popover)$/;
/** "bottom_sheet" and "deleteDialog", but not "timesheet" */
const overlayIds =
  /(?<![a-zA-Z])(?:dialog|alert|sheet|popup|modal|snackbar|toast)|Dialog|Alert|Sheet|Popup|Modal|Snackbar|Toast/;
const buttonOfSystem = /^android:id\/button\d/;

const isBehind = (
  { x, y, width, height }: PageSourceElement,
  { width: w, height: h, ...front }: PageSourceElement,
): boolean => x <= front.x && y <= front.y && x + width >= front.x + w && y + height >= front.y + h;

export type QuestionReader = ReturnType<typeof createQuestionReader>;

/** What the boxes say that lie over a screen: they are about whatever was pressed last. */
export function createQuestionReader(elements: PageSourceElementsMap, rows: RowReader) {
  const around = (element: PageSourceElement) => ancestorsOf(element, elements);

  /** It has a window of its own, or lies over what else is on the screen. */
  const isOver = once((part: PageSourceElement): boolean => {
    const [holder] = around(part);
    // Without the name of the app in front.
    const id = String(part['resource-id'] ?? '').replace(/.*\//, '');
    if (overlays.test(part.type) || overlayIds.test(id)) return true;
    if (!holder) return part.x > 0 && part.y > 0;
    const siblings = holder.vornMetadata.childrenIds.flatMap(id => elements[id] ?? []);
    const before = siblings.slice(0, siblings.indexOf(part));
    const isPage = ({ vornMetadata, clickable }: PageSourceElement) =>
      vornMetadata.childrenIds.length > 0 || clickable === 'true';
    return before.some(each => isPage(each) && each.height > part.height && isBehind(each, part));
  });

  /** What the rows of a list say is about none but them. */
  const labelsIn = (box: PageSourceElement, element: PageSourceElement): string[] => {
    const own = rows.listedAround(element).map(({ parts }) => parts);
    return rows
      .labelsOf([box])
      .filter(({ element: label }) => rows.listedAround(label).every(({ parts }) => own.includes(parts)))
      .map(({ text }) => text);
  };

  const boxAround = once((element: PageSourceElement): PageSourceElement | undefined => {
    const over = around(element).find(part => isOver(part) && labelsIn(part, element).length > 0);
    const card = over ?? rows.cardAround(element);
    if (!card || rows.partsIn(card).some(({ type }) => fields.test(type))) return undefined;
    const texts = labelsIn(card, element);
    const isAsked =
      over ||
      buttonOfSystem.test(String(element['resource-id'] ?? '')) ||
      texts.some(text => /[?？]$/.test(text));
    return isAsked && texts.length <= mostTexts ? card : undefined;
  });

  const saidOn = (element: PageSourceElement) =>
    rows.buttonAround(element) || rows.textsIn([element]).join(' ');

  return {
    /** What the element does is asked there, or told. */
    askedAbove(element: PageSourceElement): string[] | undefined {
      const box = boxAround(element);
      const texts = box ? labelsIn(box, element) : [];
      return texts.length && isDoneBy(saidOn(element), texts.join(' | '), false) ? texts : undefined;
    },
    /** Whether the same is asked of somebody else now. Earlier steps know no more than what stood around the element. */
    compare(
      { asked }: MobileElementAttributes,
      stoodAround: readonly string[],
      element: PageSourceElement,
    ): 'same' | 'other' | undefined {
      const box = asked || stoodAround.length ? boxAround(element) : undefined;
      if (!box) return undefined;
      const [before, now] = asked
        ? [asked as string[], labelsIn(box, element)]
        : [stoodAround, rows.textsIn([box])];
      if (!isDoneBy(saidOn(element), before.join(' | '), false)) return undefined;
      return isAboutOther(before.join(' | '), now.join(' | ')) ? 'other' : 'same';
    },
  };
}
