import {
  countedPhrase,
  elementPhrase,
  getAncestorFindDescriptor,
  getAncestorOrdinalPreference,
  getTargetOrdinalPreference,
  listOf,
  quotedText,
} from '../../find/selectors/index.ts';
import {
  type ElementSelector,
  type FindDescriptor,
  getValueFromSelector,
  type Phrase,
  phraseOf,
  say,
  withoutArticle,
} from '../page/index.ts';
import {
  ADDITIONAL_DETAIL_SELECTORS_HUMANIZED,
  MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS,
} from './selector-labels.ts';

const labels = { ...MOBILE_FULL_ATTRIBUTE_OPTION_SELECTOR_KEYS, ...ADDITIONAL_DETAIL_SELECTORS_HUMANIZED };

export function criteriaIn({ configuration, selector }: FindDescriptor): Phrase[] {
  const wanted = Object.entries(configuration?.propertyPreferences ?? {}).filter(
    ([, { intended }]) => intended,
  );
  return wanted.map(([key, { comparator = 'equals', value = getValueFromSelector(selector, key) }]) => {
    const property = key === 'text' ? say`text` : phraseOf(labels[key] ?? key);
    return phraseOf(`{} ${comparator} {}`, property, quotedText(String(value ?? '')));
  });
}

/** In a row that the user has described, the recorded one does not count, nor what only that one says. */
function withoutRow({ spoken_row, spoken_owner, text_before, text_after, ...own }: ElementSelector) {
  const { tag_name, inputElementType } = own;
  return own.place_in_row ? { tag_name, inputElementType } : own;
}

/** An element of which the user has said more than its position: the "Ship" button in the container whose text contains "Ann". */
export function chosenElementPhrase(descriptor: FindDescriptor): Phrase | undefined {
  const container = getAncestorFindDescriptor(descriptor);
  const own = criteriaIn(descriptor);
  const around = container ? criteriaIn(container) : [];
  if (!own.length && !around.length) return undefined;
  const { tag_name, inputElementType } = descriptor.selector;
  const selector = own.length ? { tag_name, inputElementType } : withoutRow(descriptor.selector);
  const ordinal = getTargetOrdinalPreference(descriptor) ?? getAncestorOrdinalPreference(descriptor);
  const one = withoutArticle(elementPhrase({ selector } as FindDescriptor));
  const counted = ordinal ? countedPhrase(ordinal.position ?? 1, Boolean(ordinal.ascending), one) : one;
  const element = own.length ? say`the ${counted} whose ${listOf(own)}` : say`the ${counted}`;
  return around.length ? say`${element} in the container whose ${listOf(around)}` : element;
}
