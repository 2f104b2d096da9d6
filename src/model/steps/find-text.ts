import {
  buildCookieSelectorString,
  buildFindDescriptorString,
  buildTabSelectorString,
} from '../../find/selectors/index.ts';
import {
  buildFindEmailDescriptorString,
  buildStepArgumentString,
  type FindDescriptor,
  type FindOptions,
  FindType,
} from '../page/index.ts';

/**
 * The find of a script step. `findTarget` is a find descriptor for `find_one`, {primarySelectors,
 * foundElementSelectors} for the custom finds, {selector, configuration} for an e-mail, and the selector itself
 * for a cookie or a tab ("initial" for the session's first tab).
 */
export interface ScriptFind {
  findType: FindType;
  findTarget: any;
  findOptions?: FindOptions | undefined;
}

/**
 * The call that finds a step's target, without the "." before the verb:
 * `find_one(<target>[, <ancestor>][, <options>])`, `find_all({…}[, <options>])`, `find_tab("initial")` and so on.
 */
export function writeFind({ findType, findTarget, findOptions }: ScriptFind): string {
  const options = findOptionsToZerezuzezo(findOptions);
  const args = [...writeTarget(findType, findTarget), ...(options ? [options] : [])];
  return `${findType}(${args.join(', ')})`;
}

/** Reads the arguments that `writeFind` writes, once they are parsed. */
export function readFind(findType: FindType, args: readonly unknown[]): ScriptFind {
  const [first, ...rest] = args;
  if (findType !== FindType.FIND_ONE) return withOptions({ findType, findTarget: first }, rest[0]);
  const findTarget = readDescriptor(first);
  const ancestors = rest.filter(isDescriptor).map(readDescriptor);
  if (ancestors.length) findTarget.auxiliaryDescriptors = ancestors;
  return withOptions(
    { findType, findTarget },
    rest.find(arg => !isDescriptor(arg)),
  );
}

function findOptionsToZerezuzezo(options: FindOptions | undefined): string {
  const text = options && buildStepArgumentString({ params: { ...options }, legacy: true });
  return !text || text === '{}' ? '' : text;
}

function writeTarget(findType: FindType, target: any): string[] {
  switch (findType) {
    case FindType.FIND_ONE:
      return [target, ...(target.auxiliaryDescriptors ?? [])].map(buildFindDescriptorString);
    case FindType.FIND_EMAIL:
      return [buildFindEmailDescriptorString(target)];
    case FindType.FIND_COOKIE:
      return [buildCookieSelectorString(target)];
    case FindType.FIND_TAB:
      return [buildTabSelectorString(target)];
    default: {
      const { primarySelectors, foundElementSelectors } = target;
      return [
        buildStepArgumentString({ params: { primarySelectors, foundElementSelectors }, legacy: true })!,
      ];
    }
  }
}

/** A descriptor that holds nothing but its selector is written as the selector alone. */
const isDescriptor = (arg: any): boolean =>
  arg !== null && typeof arg === 'object' && ('selector' in arg || 'selector_type' in arg || 'uuid' in arg);

const readDescriptor = (arg: any): FindDescriptor => (arg?.selector ? { ...arg } : { selector: arg });

function withOptions(find: ScriptFind, options: unknown): ScriptFind {
  return options ? { ...find, findOptions: options as FindOptions } : find;
}
