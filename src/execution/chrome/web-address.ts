import { say } from '../../model/page/index.ts';
import { StepFailure } from '../step-failure.ts';

/**
 * Fails for all but pages of the web: a file, a folder or a page of the browser's own would be given to the scripts of
 * whoever wrote the test. The browser drops line breaks and tabs in addresses, and so does the parser.
 */
export function expectWebAddress(address: string): void {
  const protocol = URL.parse(address)?.protocol;
  if (protocol === 'http:' || protocol === 'https:') return;
  if (protocol === 'file:') throw new StepFailure(say`Access to local files is not permitted.`);
  throw new StepFailure(say`Only pages of the web can be opened.`);
}
