import { USER_NAMESPACE_REGEXP } from '../text/template-patterns.ts';
import { isValidUserVariableName } from '../text/variable-references.ts';

export const USER_NAMESPACE = 'user.';

export function addUserNamespace(name: string): string {
  return name.startsWith(USER_NAMESPACE) ? name : USER_NAMESPACE + name;
}

export function removeUserNamespace(name: string): string {
  return name.replace(USER_NAMESPACE_REGEXP, '');
}

/** How the names of what a session gives begin: as they are stored, and as forms show them. */
const shownBeginnings: readonly (readonly [stored: string, shown: string])[] = [
  ['web.defaults.credentials.', 'app.defaults.'],
  ['web.defaults.', 'app.'],
  ['web.runtime.flow_run_ordinal_index', 'loop.index'],
  [USER_NAMESPACE, ''],
];

/** The name under which people know a variable, also where no session is at hand that has it. */
export function shownVariableName(name: string): string {
  const [stored = '', shown = ''] = shownBeginnings.find(([beginning]) => name.startsWith(beginning)) ?? [];
  return shown + name.slice(stored.length);
}

/** The full name of a user variable; nothing for a name that no user variable may have. */
export function sanitizeUserVariableName(name: string | null | undefined): string | undefined {
  const bare = removeUserNamespace(name ?? '');
  return isValidUserVariableName(bare) ? USER_NAMESPACE + bare : undefined;
}
