import {
  buildCookieSelectorString,
  buildFindDescriptorString,
  buildTabSelectorString,
} from '../../find/selectors/index.ts';
import {
  buildFindEmailDescriptorString,
  buildStepArgumentString,
  type CookieSelector,
  type CustomFindDescriptor,
  type CustomFindType,
  type ElementSelector,
  type FindDescriptor,
  type FindOptions,
  FindType,
  fieldsOf,
  type NormalizedFindEmailDescriptor,
  type TabSelector,
} from '../page/index.ts';

type FindOf<Type extends FindType, Target> = {
  findType: Type;
  findTarget: Target;
  findOptions?: FindOptions | undefined;
};

/** The find of a script step. */
export type ScriptFind =
  | FindOf<'find_one', FindDescriptor>
  | FindOf<CustomFindType, Pick<CustomFindDescriptor, 'primarySelectors' | 'foundElementSelectors'>>
  | FindOf<'find_email', Omit<NormalizedFindEmailDescriptor, 'type'>>
  | FindOf<'find_cookie', CookieSelector>
  /** "initial" is the session's first tab. */
  | FindOf<'find_tab', TabSelector | 'initial'>;

/**
 * The call that finds a step's target, without the "." before the verb:
 * `find_one(<target>[, <ancestor>][, <options>])`, `find_all({…}[, <options>])`, `find_tab("initial")` and so on.
 */
export function writeFind(find: ScriptFind): string {
  const options = findOptionsToZerezuzezo(find.findOptions);
  const args = [...writeTarget(find), ...(options ? [options] : [])];
  return `${find.findType}(${args.join(', ')})`;
}

/** Reads the arguments that `writeFind` writes, once they are parsed. */
export function readFind(findType: FindType, args: readonly unknown[]): ScriptFind {
  const [first, ...rest] = args;
  if (findType !== FindType.FIND_ONE) {
    return withOptions({ findType, findTarget: first } as ScriptFind, rest[0]);
  }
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

function writeTarget({ findType, findTarget: target }: ScriptFind): string[] {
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
const isDescriptor = (arg: unknown): arg is FindDescriptor | ElementSelector =>
  ['selector', 'selector_type', 'uuid'].some(key => key in fieldsOf(arg));

const readDescriptor = (arg: unknown): FindDescriptor =>
  fieldsOf(arg).selector ? { ...(arg as FindDescriptor) } : { selector: arg as ElementSelector };

function withOptions(find: ScriptFind, options: unknown): ScriptFind {
  return options ? { ...find, findOptions: options as FindOptions } : find;
}
