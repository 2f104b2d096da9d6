/*
 * Puts the two kinds of conditions, attribute and place, into translated sentences. Each component
 * picks a text key from the option's fields and hands the variable parts over as values. The
 * wording of a place is a plain function, so that a button label can use it as well as a sentence.
 */
import { humanizeOrdinal } from '../../../find/selectors/index.ts';
import { phraseOf, withPlainQuotes } from '../../../model/page/index.ts';
import { humanizeComparator } from '../../../model/steps/index.ts';
import type {
  RepeatedElementAttributeOption,
  RepeatedElementOrdinalOption,
} from '../../../trainer/store/find-configuration/options.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { type Text, useText } from '../../shell/texts/use-text.ts';
import { useStepWords } from '../steps/use-step-words.ts';

/** "Class Name" in the middle of a sentence; "ID" and "XPath" stay. */
export const withinSentence = (name: string): string =>
  name.replace(/\b[A-Z][a-z]+\b/g, word => word.toLowerCase());

/** A condition on an attribute, said of the element that is meant. */
export function AttributeOptionText({ option }: { option: RepeatedElementAttributeOption }) {
  const { selectorRole, selectorPropertyName: name, value, selectorPropertyValue } = option;
  const inWords = useStepWords();
  // An empty word leaves the comparator out of the key: role `target` gives
  // `find.attribute.target`, and with a comparator `contains` that has a word,
  // `find.attribute.target.contains`. A new comparator with a word therefore needs a text for each
  // role.
  const word = humanizeComparator(option);
  return (
    <RichText
      namespace="trainer"
      textKey={`find.attribute.${selectorRole}${word && `.${option.comparator}`}`}
      values={{
        property: withinSentence(inWords(phraseOf(name))),
        value: withPlainQuotes(value || selectorPropertyValue),
      }}
    />
  );
}

/** "first", "last", "second to last". */
export function ordinalText(
  text: Text,
  { position, ascending }: Pick<RepeatedElementOrdinalOption, 'position' | 'ascending'>,
): string {
  // Counted from the start, any position uses the `first` text, and the ordinal tells 1 from 3.
  // Counted from the end, 1 is `last` and 2 or more is `to.last`.
  const place = ascending ? 'first' : position === 1 ? 'last' : 'to.last';
  return text(`find.ordinal.${place}`, { position, ordinal: humanizeOrdinal(position, ascending) });
}

/**
 * Just the two fields that the wording needs, so a caller can pass them without a whole option.
 */
interface OrdinalOptionTextProps {
  option: Pick<RepeatedElementOrdinalOption, 'position' | 'ascending'>;
  /** No other condition comes with it. */
  absolute: boolean;
}

export function OrdinalOptionText({ option, absolute }: OrdinalOptionTextProps) {
  const text = useText('trainer');
  return (
    <RichText
      namespace="trainer"
      textKey={absolute ? 'find.position' : 'find.position.among'}
      values={{ ordinal: ordinalText(text, option) }}
    />
  );
}
