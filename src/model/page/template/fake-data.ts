import { quoted, SaidError, say } from '../text/phrase.ts';
import { uuidV4 } from '../uuid.ts';
import { fieldsOf, ownMember } from '../variables/value-functions.ts';

/** Gives a made-up value; fails for a module or method that it does not know. */
type FakeDataSource = (module: string, method: string, count?: number) => unknown;

let source: FakeDataSource | undefined;

export function setFakeDataSource(next: FakeDataSource | undefined): void {
  source = next;
}

export function fake(module: string, method: string, count?: number): unknown {
  if (!source) throw new Error('Fake data has not been loaded');
  return source(module, method, count);
}

/** Modules whose methods work on callbacks or on the generator itself have no place in a text. */
const closedModules = ['helpers', 'definitions', 'rawDefinitions'];

/**
 * For processes in which people see or run templates, before they do; tested pages never load this. All that reduce
 * the same actions need it, or they would not come to the same state.
 */
export async function loadFakeData(): Promise<void> {
  if (source) return;
  const { faker } = await import('@faker-js/faker/locale/en');
  setFakeDataSource((moduleName, methodName, count) => {
    const module = closedModules.includes(moduleName) ? undefined : ownMember(fieldsOf(faker), moduleName);
    const method = ownMember(fieldsOf(module), methodName);
    if (typeof method !== 'function')
      throw new SaidError(say`There is no fake data ${quoted(`${moduleName}.${methodName}`)}`);
    // Drawn like identifiers, so that processes that apply the same action see the same value.
    faker.seed(Number.parseInt(uuidV4().slice(0, 8), 16));
    return count === undefined ? method() : method(count);
  });
}
