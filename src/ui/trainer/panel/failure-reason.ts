import type { Text } from '../../shell/texts/use-text.ts';
import { wordsIn } from '../steps/sentence-language.ts';

const problems: [RegExp, key: string][] = [
  [/^it is not visible$/, 'hidden'],
  [/^it does not stop moving$/, 'moving'],
  [/^it is disabled$/, 'disabled'],
  [/^it cannot be changed$/, 'readonly'],
  [/^it cannot be scrolled into view$/, 'outside'],
  [/^(?<by>.+) covers it$/s, 'covered'],
  [/^the field does not take it$/, 'refused'],
];

/** What the step execution says. Texts of pages stay as they are. */
const reasons: [RegExp, key: string][] = [
  [
    /^Could not find (?<element>.+?)\. The most similar element, (?<other>.+), differs too much from it\.$/s,
    'similar',
  ],
  [/^Could not find (?<element>.+)\.$/s, 'missing'],
  [/^Assertion failed: (?<reason>.+)$/s, 'assertion'],
  [/^The condition does not hold: (?<reason>.+)$/s, 'condition'],
  [/^The accessibility check failed: (?<reason>.+)$/s, 'accessibility'],
  [/^The accessibility check found (?<number>\d+) kinds? of problems\.$/, 'accessibility.found'],
  [/^The script failed: (?<reason>.+)$/s, 'script'],
  [/^The database query failed: (?<reason>.+)$/s, 'query'],
  [/^The database query takes too long\.$/, 'query.slow'],
  [/^How often the flow is to run cannot be told from "(?<value>.*)"\.$/s, 'count'],
  [/^Could not open the page: (?<reason>.+)$/s, 'page'],
  [/^Could not open (?<address>\S+): (?<reason>.+)\.$/s, 'unopened'],
  [/^the browser says (?<code>.+)$/s, 'unopened.other'],
  [/^the server answers with the error (?<status>\d+)$/, 'unopened.error'],
  [/^The server answers with the error (?<status>\d+)\.$/, 'answered.error'],
  [/^The next page has not come: (?<address>\S+) gives no answer\.$/, 'unanswered'],
  [/^Could not choose "(?<wanted>.*)" in (?<element>.+): (?<reason>.+)\.$/s, 'choice'],
  [/^its option "(?<option>.*)" is disabled$/s, 'choice.disabled'],
  [/^Could not give files to (?<element>.+): it takes none\.$/s, 'files.refused'],
  [/^The file "(?<name>.*)" could not be loaded from the service\.$/s, 'files.missing'],
  [/^The download of "(?<name>.*)" was broken off\.$/s, 'download.broken'],
  [/^The download of "(?<name>.*)" takes too long\.$/s, 'download.slow'],
  [/^The tab(?<name>.*) did not open\.$/s, 'tab'],
  [/^Validation errors on line\(s\) (?<lines>.+)$/, 'lines'],
  [/^No file was downloaded\.$/, 'download'],
  [/^The uploads of the page take too long\.$/, 'uploads'],
  [/^The reusable snippet of this step could not be loaded; it may have been deleted\.$/, 'snippet'],
  [/^The flow of this step could not be loaded; it may have been deleted\.$/, 'flow'],
  [/^The credentials of this session have no secret for authentication codes\.$/, 'code'],
  [
    /^(?<subject>.+?) is "(?<actual>.*)", but the test expects that it (?<words>.+?) "(?<expected>.*)"\.$/s,
    'verdict.differs',
  ],
  [
    /^(?<subject>.+?) is "(?<actual>.*)", which can't be compared by size with "(?<expected>.*)"\.$/s,
    'verdict.incomparable',
  ],
  [
    /^(?<subject>.+?) is "(?<actual>.*)", and the test expects "(?<expected>.*)": one of them is a number that can be read in two ways\.$/s,
    'verdict.ambiguous',
  ],
  [
    /^(?<subject>.+?) is "(?<actual>.*)", but what the test expects is no pattern: "(?<expected>.*)"\.$/s,
    'verdict.pattern',
  ],
  [/^The script gave "(?<actual>.*)"\.$/s, 'verdict.script'],
  [/^(?<subject>.+?) is "(?<actual>.*)"\.$/s, 'verdict.is'],
  [/^(?<subject>.+) is not there\.$/s, 'verdict.missing'],
  [/^(?<subject>.+) is there\.$/s, 'verdict.there'],
  [/^The element disappeared from the page before it could be used\.$/, 'gone'],
  [/^The page crashed while the step ran\. Load it again to go on\.$/, 'crashed'],
  [/^The test browser (?:has been closed|was closed while the step ran)\.$/, 'closed'],
  [/^Looking for (?<element>.+) with an exact match to the model vorn has learned$/s, 'looking.exact'],
  [/^Looking for (?<element>.+) with a strong match to the model vorn has learned$/s, 'looking.strong'],
  [
    /^Looking for (?<element>.+) as a potential auto-heal with the closest match to model vorn has learned$/s,
    'looking.heal',
  ],
  [/^Looking for (?<element>.+) with the closest match to model vorn has learned$/s, 'looking.closest'],
  [/^Looking for (?<element>.+) matching the follow properties: (?<properties>.+)$/s, 'looking.properties'],
  [
    /^Waiting up to (?<seconds>[\d.]+) seconds for (?<element>.+) matching the follow properties: (?<properties>.+)$/s,
    'looking.until',
  ],
  [/^Unable to find element using the shadow parent\.$/, 'looking.shadow'],
  [/^The PDF "(?<name>.*)" could not be prepared\.$/s, 'pdf.failed'],
  [/^The test run could not be started in the cloud\. (?<reason>.+)$/s, 'cloud.refused.because'],
];

/** Japanese sentences say in Japanese, too, which element they mean, and what a test expects of a value. */
function inOwnWords(parts: Record<string, string>, language: string): Record<string, string> {
  if (language !== 'ja') return parts;
  const own = { ...parts };
  for (const name of ['element', 'other', 'by', 'subject']) {
    if (own[name])
      own[name] = wordsIn(
        language,
        own[name]
          .replace(/^(?:The|An?)\b/, article => article.toLowerCase())
          // While it is looked for, its text stands behind it.
          .replace(/^an? (.+) \("(.+)"\)$/s, 'the "$2" $1'),
      );
  }
  return own.words ? { ...own, claim: wordsIn(language, `value ${own.words} "${own.expected}"`) } : own;
}

/** What saves, branches, uploads and requests say, word for word. */
const notices: Readonly<Record<string, string>> = {
  'Error saving branch before switch': 'branch.save',
  'Error loading flows on branch': 'branch.load',
  'Error creating branch': 'branch.create',
  'Started test run in cloud': 'cloud.started',
  'The test run could not be started in the cloud.': 'cloud.refused',
  'The local service has no machines to run tests on.': 'cloud.none',
  'Uploading the chosen file. What you do in the meantime is recorded after it.': 'upload.running',
  'The test has no step that runs.': 'empty',
  'Multi-file inputs not supported': 'upload.several',
  'Error uploading file(s) to vorn': 'upload.failed',
  'Failed to upload file': 'upload.input',
  'Failed to replay upload step': 'upload.replay',
  'Response assertion failed': 'response.refused',
  'Timeout executing API request': 'response.slow',
  'Request failed': 'response.none',
  'Aborted preparing the PDF': 'pdf.stopped',
  'Saving flows and test...': 'saving',
  'Save the test before you run it in the cloud.': 'cloud.unsaved',
  'There is no test browser in which the step could run.': 'browser.none',
  'This flow does not exist any more.': 'flow.missing',
  'Variable assignment failed': 'response.variable',
  'The page has crashed. Load it again to go on.': 'crashed.before',
  'The page changed while the step ran.': 'page.changed',
  'The tab was closed while the step ran.': 'tab.closed',
  'The test browser did not say how the step went.': 'browser.silent',
  'there is no server of this name': 'unopened.name',
  'the server refuses connections': 'unopened.refused',
  'the server breaks off without an answer': 'unopened.broken',
  'it leads in a circle from one address to the next': 'unopened.circle',
  'there is no connection to the internet': 'unopened.offline',
  "the server's certificate is not valid": 'unopened.certificate',
  "the server's certificate has run out, or the clock of this computer is wrong": 'unopened.expired',
  "the server's certificate was made for another address": 'unopened.foreign',
  "this computer has to trust the server's certificate first": 'unopened.untrusted',
  'it asks for a login': 'unopened.login',
  'the proxy does not pass the request on': 'unopened.proxy',
  'it takes too long to load': 'unopened.slow',
  'the server gives no page': 'unopened.empty',
  'The page does not respond.': 'silent',
  'The tab of the test has been closed.': 'tab.gone',
  'Could not go back: there is no page before this one.': 'history.first',
  'Could not go forward: there is no page after this one.': 'history.last',
  'it has no such option': 'choice.missing',
  'it is no list of options': 'choice.none',
};

/** An English sentence of the step execution in the user's language; what no text knows stays as it is. */
export function tellReason(text: Text, message: string, language: string): string {
  const notice = message.trim();
  if (Object.hasOwn(notices, notice)) return text(`reason.${notices[notice]}`);
  const [, element, problem] = /^Could not (?:[a-z-]+ )+?((?:the|a|an) .+): (.+)\.$/s.exec(message) ?? [];
  for (const [pattern, key] of element && problem ? problems : []) {
    const found = pattern.exec(problem!);
    if (found) return text(`reason.${key}`, inOwnWords({ element: element!, ...found.groups }, language));
  }
  for (const [pattern, key] of reasons) {
    const found = pattern.exec(message);
    const { reason, ...parts } = found?.groups ?? {};
    if (found)
      return text(`reason.${key}`, {
        ...inOwnWords(parts, language),
        ...(reason && { reason: tellReason(text, reason, language) }),
      });
  }
  return message;
}
