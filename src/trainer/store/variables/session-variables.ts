import {
  flattenVariables,
  isNamespace,
  type NamespaceMap,
  ownMember,
  VariableType,
} from '../../../model/page/index.ts';
import type { VariableRecord, VariableState } from '../slices/variables.ts';
import { hashOfText } from '../text-hash.ts';

/** The session's variables as the state holds them: plain records, nested by the parts of the dotted names. */
type Members = NamespaceMap;

function split(name: string): [head: string, tail: string] {
  const dot = name.indexOf('.');
  return dot < 0 ? [name, ''] : [name.slice(0, dot), name.slice(dot + 1)];
}

/** A copy of the way to the variable; all else is shared. */
export function withVariable(members: Members, name: string, variable: VariableRecord): Members {
  const [head, tail] = split(name);
  const inner = ownMember(members, head);
  const isInTheWay = inner !== undefined && !isNamespace(inner);
  return !tail || isInTheWay
    ? { ...members, [name]: variable }
    : { ...members, [head]: withVariable(inner ?? {}, tail, variable) };
}

export function withoutVariable(members: Members, name: string): Members {
  if (Object.hasOwn(members, name)) {
    const { [name]: _, ...others } = members;
    return others;
  }
  const [head, tail] = split(name);
  const inner = ownMember(members, head);
  return tail && isNamespace(inner) ? { ...members, [head]: withoutVariable(inner, tail) } : members;
}

/** The step model gives maps that read dotted names by themselves; no other process could be sent one. */
export const plainVariables = (members: Members): Members =>
  Object.fromEntries(
    Object.entries(members).map(([key, value]) => [key, isNamespace(value) ? plainVariables(value) : value]),
  );

/**
 * Of what a save holds: which variables there are and how their values come about. What a run has made of them, and
 * the parameters of flows, belong to the session alone. Inputs that only a flow declares are saved with the flow.
 */
export function computeHash({ variables, userDefinedVariables, initial, records }: VariableState): string {
  const { flow: _, ...saved } = variables;
  const isOfTest = ({ name, variableType }: VariableRecord) =>
    variableType !== VariableType.INPUT ||
    [initial, userDefinedVariables].some(own => Object.hasOwn(own, name));
  const facts = [saved, userDefinedVariables].map(members =>
    Object.values<VariableRecord>(flattenVariables(members))
      .filter(isOfTest)
      .map(({ name, variableType, unresolvedValue }) => JSON.stringify([name, variableType, unresolvedValue]))
      .sort(),
  );
  return hashOfText(JSON.stringify([records, facts]));
}
