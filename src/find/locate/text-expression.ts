import { COMPARED_TEXT_LENGTH } from '../match/matching.ts';

const upperCase = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ';
const noBreakSpace = '\u00a0';

/** XPath knows no lower case; only A to Z are translated, in the page's text as in the recorded one. */
export function asciiOnlyToLowerCase(text: string): string {
  return text.replace(/[A-Z]/g, letter => letter.toLowerCase());
}

/** The XPath condition that an element shows the text, case and kind of white space aside. */
export function getInnerTextExpression(text: string, isContained = false, withoutSpaces = false): string {
  const compared = (value: string) => {
    const start = `substring(normalize-space(${value}),1,${COMPARED_TEXT_LENGTH})`;
    return withoutSpaces ? `translate(${start}, ' ', '')` : start;
  };
  const shown = compared(`translate(., '${upperCase}${noBreakSpace}', '${upperCase.toLowerCase()} ')`);
  const expected = compared(toLiteral(asciiOnlyToLowerCase(unescapeQuotes(text))));
  return isContained ? `contains(${shown}, ${expected})` : `${shown}=${expected}`;
}

/** Recorded texts carry a backslash before each double quote; the page's texts do not. */
function unescapeQuotes(text: string): string {
  return text.replaceAll('\\"', '"');
}

/** XPath literals cannot escape their own quotes. */
function toLiteral(text: string): string {
  return text.includes("'") ? `concat('${text.replaceAll("'", `', "'", '`)}')` : `'${text}'`;
}
