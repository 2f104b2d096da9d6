import { type Name, named, type Phrase, phraseOf, quoted, variableNamed } from '../../../model/page/index.ts';

/** What a step does, where it takes more than the first word to say it. */
const longVerbs = [
  'ELSE IF',
  'GenAI Assert',
  'Right click',
  'Simulate click and hold',
  'Perform long press',
  'Press back',
  'Set viewport size',
  'Set file input',
  'Set cookie',
  'Remove cookie',
  'Clear cookies',
  'Set orientation',
  'Testing PDF',
];
const verbPattern = new RegExp(
  `^(?:${longVerbs.join('|')}|(?:[A-Z][a-z]+\\+)+(?:right )?[\\p{L}-]+|[\\p{L}-]+)`,
  'u',
);

/** Quoted names of things on the page stand behind "the", or behind the attribute that has them. */
const beforeTarget = /(?:\bthe|\blink|\btab|\bwith (?!value\b)[\w-]+) $/;
/** A quoted text may hold another one, whose quotes have a backslash as a rule. */
const namePattern =
  /\bvariable "([^"]+)"|"((?:\\"[^"]*\\"|[^"]|(?<=[\s"])"(?=[^\s"])[^"]*")*)"|\{\{@?([^{}]+)\}\}/g;

/**
 * Stored tests hold the sentences of steps as texts alone, and the web application shows them. Takes one apart as well as
 * that can be done: a name with a quote in it may end too early.
 */
export function phraseOfText(sentence: string): Phrase {
  const names: Name[] = [];
  const words = sentence.replace(namePattern, (_, variable, text, reference, at) => {
    const isTarget = beforeTarget.test(sentence.slice(0, at));
    const name = text?.replaceAll('\\"', '"');
    names.push(
      name === undefined ? variableNamed(variable ?? reference) : isTarget ? named(name) : quoted(name),
    );
    return variable === undefined ? '{}' : 'variable {}';
  });
  return phraseOf(words.replace(verbPattern, '<b>$&</b>'), ...names);
}
