import { USER_NAMESPACE_REGEXP } from '../text/template-patterns.ts';
import { isValidUserVariableName } from '../text/variable-references.ts';

export const USER_NAMESPACE = 'user.';

export function addUserNamespace(name: string): string {
  return name.startsWith(USER_NAMESPACE) ? name : USER_NAMESPACE + name;
}

export function removeUserNamespace(name: string): string {
  return name.replace(USER_NAMESPACE_REGEXP, '');
}

/** The full name of a user variable; nothing for a name that no user variable may have. */
export function sanitizeUserVariableName(name: string | null | undefined): string | undefined {
  const bare = removeUserNamespace(name ?? '');
  return isValidUserVariableName(bare) ? USER_NAMESPACE + bare : undefined;
}
