import {
  compactWhitespace,
  type ElementSelector,
  type FindDescriptor,
  inEnglish,
  isMobileElementSelector,
  type MobileElementSelector,
  named,
  normalizeText,
  type Phrase,
  phraseOf,
  quoted,
  say,
} from '../../model/page/index.ts';
import {
  getAncestorOrdinalPreference,
  getFoundTargetSelector,
  getTargetOrdinalPreference,
  isConfigured,
} from './found-selectors.ts';
import { countedPhrase, humanizeUrl, ordinalPhrase } from './phrases.ts';
import { tellingName } from './telling-names.ts';
import type { OtherName } from './types.ts';

const pdfViewerIdStart = '__vorn_pdf_viewer';

/** Phrases that name no particular element. */
const genericPhrase = /^(?:button|checkbox|file field|frame|link|list|radio input|text field|<\w+> element)$/;

const unknownTag = 'unknown';

/** What names an element of any tag, the most telling first. */
const tagDetails = [
  ['text', 'text'],
  ['slot_text', 'a slot with text'],
  ['aria_label', 'ARIA label'],
  ['name', 'name'],
  ['data_testid', 'data-testid'],
  ['class_name', 'class name'],
  ['id', 'id'],
] as const;

/** An element as a step's sentence names it: the "Save" button. */
export const humanizeFindOneDescriptor = (descriptor: FindDescriptor): string =>
  inEnglish(elementPhrase(descriptor));

/** `isForValue`: for a step that takes or compares what the element says, which may be something else by now. */
export function elementPhrase(descriptor: FindDescriptor, isForValue = false): Phrase {
  const target = withTellingWords(getFoundTargetSelector(descriptor) ?? {});
  const ordinal = getTargetOrdinalPreference(descriptor) ?? getAncestorOrdinalPreference(descriptor);
  const configured = isConfigured(descriptor);
  const plain = selectorPhrase(
    configured ? pick(target, ['tag_name', 'inputElementType']) : withName(target, descriptor),
  );
  const counted = ordinal ? countedPhrase(ordinal.position ?? 1, Boolean(ordinal.ascending), plain) : plain;
  if (configured) return say`the ${counted} that meets the selected criteria`;
  const value = isForValue && target.spoken_value;
  const found = value ? phraseOf('{}', named(value)) : (spokenPhrase(target) ?? foundPhrase(target, counted));
  const spoken = target.spoken_owner ? say`${found} of ${named(target.spoken_owner)}` : found;
  return target.spoken_row ? say`${spoken} in the row ${quoted(target.spoken_row)}` : spoken;
}

const fields = ['input', 'select', 'textarea'];
const tagsWithWordsOfTheirOwn = ['a', 'button', ...fields];

/** What people take for one although the page has another element there. */
export const spokenKinds = [
  ...[
    'cell',
    'checkbox',
    'checkbox for all rows',
    'divider',
    'frame',
    'handle',
    'heading',
    'icon',
    'line',
    'list',
    'paragraph',
  ],
  ...['search field', 'shape', 'slider', 'star', 'switch', 'tab', 'text field'],
];

/** What somebody pulls to make a thing larger. */
const edges = [
  ...['left edge', 'right edge', 'top edge', 'bottom edge'],
  ...['top left corner', 'top right corner', 'bottom left corner', 'bottom right corner'],
];

/** Large parts of the page, in which things lie. */
const wholes: Record<string, Phrase> = {
  page: say`the page`,
  map: say`the map`,
  picture: say`the picture`,
  drawing: say`the drawing`,
};

export const isWholePage = ({ tag_name, spoken_kind = '' }: ElementSelector): boolean =>
  tag_name === 'body' || Object.hasOwn(wholes, spoken_kind);

const isRepeated = ({ namesakes = '' }: ElementSelector): boolean => Number(namesakes.split('/')[1]) > 1;

/** People know it by what the page calls it, and not by what it is made of. */
function spokenPhrase(target: ElementSelector): Phrase | undefined {
  const { tag_name = '', spoken_kind: kind = '', spoken_name: name, spoken_place: place } = target;
  if (tag_name === 'body') return wholes.page;
  if (!name && Object.hasOwn(wholes, kind)) return wholes[kind];
  const { spoken_row: row, spoken_owner: owner } = target;
  if (place && kind) {
    const one = say`the ${ordinalPhrase(Number(place))} ${phraseOf(kind)}`;
    return name ? say`${one} of ${named(name)}` : one;
  }
  if (place && name && !fields.includes(tag_name))
    return say`the ${ordinalPhrase(Number(place))} of ${named(name)}`;
  // What is written in one of several editors tells which.
  if (spokenKinds.includes(kind) && (name || !target.text)) {
    const thing = name ? phraseOf(`{} ${kind}`, named(name)) : phraseOf(kind);
    const isClear =
      row || owner || /field|divider|rows/.test(kind) || (name && !(kind === 'icon' && isRepeated(target)));
    const beside = isClear ? undefined : textBeside(target);
    if (beside) return say`the ${thing} beside ${quoted(beside)}`;
    if (name || row || owner || kind.endsWith('rows')) return say`the ${thing}`;
    return kind === 'icon' ? say`an ${thing}` : say`a ${thing}`;
  }
  if (kind === 'text field' && target.text) return phraseOf('{}', nameIn(target.text));
  if (!name) return undefined;
  if (edges.includes(kind)) return phraseOf(`the ${kind} of {}`, named(name));
  return tagsWithWordsOfTheirOwn.includes(tag_name) ? undefined : phraseOf('{}', named(name));
}

function foundPhrase(target: ElementSelector, counted: Phrase): Phrase {
  // In a row without a name.
  if (target.spoken_place) return say`the ${ordinalPhrase(Number(target.spoken_place))} ${counted}`;
  if (target.spoken_row || target.spoken_owner || !genericPhrase.test(inEnglish(counted)))
    return say`the ${counted}`;
  const beside = textBeside(target);
  return beside ? say`the ${counted} beside ${quoted(beside)}` : say`a ${counted}`;
}

/** Nobody reads a longer one. */
const longestTextBeside = 60;

/** Around them is what else is drawn. */
const shapes = ['circle', 'ellipse', 'g', 'line', 'path', 'polygon', 'polyline', 'rect'];

/** The text that stands with the element, or that of the row or the entry that it belongs to. */
function textBeside(target: ElementSelector): string | undefined {
  const { caption, tag_name = '', text_before = '', text_after = '' } = target;
  if (caption || shapes.includes(tag_name)) return caption;
  const text = normalizeText(`${text_before} ${text_after}`);
  return text.length <= longestTextBeside ? text : undefined;
}

/** As frameworks number their elements, or draw an id at each load: ":r1:", "_r_2_", "tab-«r3»", "id-96-13", "input-x7k2m9qwe". */
const drawnId =
  /(?:^|-)[_:«]r_?[\da-z]+[_:»]$|:r\w+:$|[\da-f]{8}-[\da-f]{4}-|-\d+-\d+$|[a-z][-_](?=[a-z]*\d)(?=\d*[a-z])[a-z\d]{8,12}$/;

/** A style that a tool has named: "css-9o949r", "list_19gcf_9". */
const drawnClass = /(?:^|[-_])(?=[a-z]*\d)(?=\d*[a-z])[a-z\d]{5,}(?=$|[-_])/i;

/** Typefaces draw icons where no alphabet has its letters. */
const drawnLetters = /[\p{Co}\s]+/gu;

/** Of these some are there for machines, or tell how to use the element. */
const given = [
  ...(['aria_label', 'label', 'placeholder', 'title_attr'] as const),
  ...(['spoken_name', 'spoken_owner', 'spoken_row', 'spoken_value'] as const),
];

/** The row, or what stands beside an element, says more to people than an id, if anything does. */
function withTellingWords(target: ElementSelector): ElementSelector {
  const { class_name = '', data_testid, id, name: ownName, text, ...others } = target;
  for (const key of given) {
    const name = tellingName(others[key] ?? '');
    if (name) others[key] = name;
    else delete others[key];
  }
  const isTold = target.spoken_row || target.spoken_owner;
  const classes = class_name.split(' ').filter(name => !drawnClass.test(name));
  const isNumbered = id && (isTold || drawnId.test(id));
  const isDrawn = text && !text.replace(drawnLetters, '');
  return {
    ...others,
    ...(classes.length > 0 && !isTold && { class_name: classes.join(' ') }),
    ...(id && !isNumbered && { id }),
    ...(data_testid && !isTold && { data_testid }),
    ...(ownName && !isTold && { name: ownName }),
    ...(text && !isDrawn && { text: tellingName(text) || text }),
  };
}

/** Icons have no text: their title says what they are for, or the component that has the icon for its button. */
function withName(target: ElementSelector, { shadowParents }: FindDescriptor): ElementSelector {
  // In each row a field says the same of itself, if anything: its column tells what it is for.
  if (target.spoken_name && ['input', 'select', 'textarea'].includes(target.tag_name ?? ''))
    return { ...target, label: target.spoken_name };
  if (target.spoken_name && ['a', 'button'].includes(target.tag_name ?? '')) {
    const { href, ...others } = target;
    return { ...others, text: target.spoken_name, ...(href && !leadsNowhere(target) && { href }) };
  }
  const isNameless =
    target.tag_name === 'a' ? !target.text : humanizeBrowserElementSelector(target) === 'button';
  if (!isNameless) return target;
  const component = shadowParents?.at(-1);
  const text =
    target.aria_label ||
    target.title_attr ||
    (component?.tag_name?.includes('button') && (component.text || component.aria_label));
  return text ? { ...target, text } : target;
}

export const humanizeBrowserElementSelector = (selector: ElementSelector): string =>
  normalizeText(inEnglish(selectorPhrase(selector)));

/** An element alone, without an article: "Save" button. */
/** What a step has taken for its element. */
export const healedPhrase = (healed: ElementSelector, otherName?: OtherName): Phrase =>
  besidePhrase(selectorPhrase(healed), otherName);

export const besidePhrase = (element: Phrase, otherName?: OtherName): Phrase =>
  otherName
    ? say`${element} beside ${quoted(otherName.now)}, where ${quoted(otherName.before)} stood`
    : element;

/** The sentence of a step, and what its element stands by now. */
export const withOtherName = (said: Phrase, { before, now }: OtherName): Phrase =>
  say`${said} Beside it stands ${quoted(now)}, where ${quoted(before)} stood when the step was recorded.`;

export function selectorPhrase(selector: ElementSelector): Phrase {
  if (selector.id?.startsWith(pdfViewerIdStart)) return say`vorn PDF viewer`;
  switch (selector.tag_name?.toLowerCase()) {
    case 'a':
      return describeLink(selector);
    case 'button':
      return describeButton(selector);
    case 'input':
    case 'textarea':
      return isTextInput(selector.tag_name, selector.inputElementType)
        ? describeField(selector)
        : describeButton(selector);
    case 'select':
      return describeLabelled('list', selector.label || selector.aria_label || selector.name, selector);
    case 'frame':
    case 'iframe':
      return describeFrame(selector);
    default:
      return tagPhrase(selector);
  }
}

/** Pages lay out their texts with line breaks and blanks. */
const nameIn = (text: string) => named(compactWhitespace(text));

/** Scripts hear of a press on such a link: its address is that of the page itself. */
export function leadsNowhere({ tag_name, href, url }: ElementSelector): boolean {
  if (tag_name !== 'a' || !href) return false;
  if (href.startsWith('javascript:')) return true;
  const [page, place] = href.split('#');
  return place !== undefined && (!page || page === url?.split('#')[0]);
}

function describeLink({ text, href }: ElementSelector): Phrase {
  const address = href && humanizeUrl(href);
  if (!text) return address ? say`link to ${address}` : say`link`;
  return address ? say`link ${nameIn(text)}<small> to ${address}</small>` : say`link ${nameIn(text)}`;
}

/** People see what is in it, and its makers have called it something. */
function describeFrame(selector: ElementSelector): Phrase {
  const { title_attr, aria_label, name, id } = selector;
  return describeLabelled('frame', title_attr || aria_label || name || id, selector);
}

/** An input shows its value. That of a button is for the server, whatever its words are. */
function describeButton(selector: ElementSelector): Phrase {
  const { tag_name, value, text, aria_label, slot_text, label: ownLabel } = selector;
  const shown = tag_name?.toLowerCase() === 'button' ? undefined : value;
  const label = shown || text || aria_label || slot_text || ownLabel;
  return describeLabelled('button', label, selector);
}

const fieldKinds: Record<string, string> = {
  radio: 'radio input',
  checkbox: 'checkbox',
  file: 'file field',
};

function describeField(selector: ElementSelector): Phrase {
  const kind = fieldKinds[selector.inputElementType ?? ''] ?? 'text field';
  return describeLabelled(kind, selector.label || selector.aria_label || selector.placeholder, selector);
}

function describeLabelled(kind: string, label: string | undefined, selector: ElementSelector): Phrase {
  if (label) return phraseOf(`{} ${kind}`, nameIn(label));
  const { data_testid, id } = selector;
  if (data_testid) return say`${phraseOf(kind)} with data-testid ${nameIn(data_testid)}`;
  return id ? say`${phraseOf(kind)} with ID ${nameIn(id)}` : phraseOf(kind);
}

/** Radio inputs and checkboxes count as well: only buttons are no fields. */
export function isTextInput(tagName: string | undefined, inputType: string | undefined): boolean {
  return (
    ['input', 'textarea'].includes(tagName?.toLowerCase() ?? '') &&
    !['button', 'submit', 'reset'].includes(inputType ?? '')
  );
}

export const humanizeTag = (selector: ElementSelector | MobileElementSelector): string =>
  inEnglish(tagPhrase(selector));

export function tagPhrase(selector: ElementSelector | MobileElementSelector): Phrase {
  if (isMobileElementSelector(selector)) return mobileTagPhrase(selector);
  const element = say`<${selector.tag_name?.toLowerCase() || unknownTag}> element`;
  for (const [key, word] of tagDetails) {
    const text = selector[key];
    if (text) return phraseOf(`{} with ${word} {}`, element, nameIn(text));
  }
  return element;
}

export const humanizeMobileTag = (selector: MobileElementSelector): string =>
  inEnglish(mobileTagPhrase(selector));

export const mobileTagPhrase = ({ android, iOS }: MobileElementSelector): Phrase =>
  say`<${String(android?.class || iOS?.type || unknownTag)}> element`;

function pick(selector: ElementSelector, keys: (keyof ElementSelector)[]): ElementSelector {
  return Object.fromEntries(keys.flatMap(key => (selector[key] ? [[key, selector[key]]] : [])));
}
