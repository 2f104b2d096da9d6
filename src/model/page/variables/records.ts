import { isNestableElement } from '../text/template-patterns.ts';
import type { Variable } from './kinds.ts';
import type { NamespaceMap } from './namespace-map.ts';
import { fieldsOf } from './value-functions.ts';

/** A variable as the trainer keeps it. */
export function isVariable(value: unknown): boolean {
  return isVariableOnImport(value) && !!fieldsOf(value).variableType;
}

/** A variable as steps accept it when they are read back. */
export function isVariableOnImport(value: unknown): value is Variable {
  const { name, humanizedName } = fieldsOf(value);
  return !!name && !!humanizedName;
}

/**
 * Tells a variable from a namespace that holds variables. A namespace may hold variables called "name" and
 * "value", so it is texts that make the difference.
 */
export function isVariableDescriptor(value: unknown): value is Variable {
  const { name, humanizedName, variableType } = fieldsOf(value);
  return typeof name === 'string' && (typeof humanizedName === 'string' || typeof variableType === 'string');
}

/** Names lead to variables and never into one: "order.name" is the name inside the value of "order". */
export function isNamespace(value: unknown): value is Record<string, unknown> {
  return isNestableElement(value) && !Array.isArray(value) && !isVariableDescriptor(value);
}

/** The variables of nested namespaces by dotted name; empty namespaces are reported with their full path. */
export function flattenVariables(
  variables: unknown,
  onEmptyNamespace?: (path: string) => void,
  prefix = '',
): NamespaceMap {
  if (isVariableDescriptor(variables)) return Object.fromEntries([[variables.name, variables]]);
  if (!isNamespace(variables)) return {};
  return Object.fromEntries(
    Object.entries(variables).flatMap(([key, child]): [string, unknown][] => {
      if (isVariableDescriptor(child)) return [[key, child]];
      const path = prefix ? `${prefix}.${key}` : key;
      if (isNamespace(child) && Object.keys(child).length === 0) {
        onEmptyNamespace?.(path);
        return [];
      }
      return Object.entries(flattenVariables(child, onEmptyNamespace, path)).map(([name, variable]) => [
        `${key}.${name}`,
        variable,
      ]);
    }),
  );
}
