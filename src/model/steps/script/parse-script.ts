import {
  type AnyNode,
  type ArrayExpression,
  type Expression,
  type Literal,
  type ObjectExpression,
  parse,
  type UnaryExpression,
} from 'acorn';
import { formatSymbol } from '../../page/index.ts';
import type { ScriptRecord } from './script-values.ts';

/** "//" in front of a line. One marker too many still means that the step is disabled, not that it is none. */
const disabledMarker = /^\s*(?:\/\/\s*)+/;

/** One call of a statement. */
interface ParsedCall {
  name: string;
  args: unknown[];
}

interface ParsedStatement {
  /** The last call is the verb of the step. */
  calls: ParsedCall[];
  isDisabled: boolean;
}

/** Reads a script: one statement a line, those of disabled steps behind "//". */
export function parseScript(script: string): ParsedStatement[] {
  /** Where the lines of disabled steps begin, without their markers. */
  const disabledStarts = new Set<number>();
  let source = '';
  for (const line of script.split('\n')) {
    const text = line.replace(disabledMarker, '');
    if (text !== line) disabledStarts.add(source.length);
    source += `${text}\n`;
  }
  return parse(source, { ecmaVersion: 'latest' })
    .body.filter(statement => statement.type !== 'EmptyStatement')
    .map(statement => {
      if (statement.type !== 'ExpressionStatement') throw new Error(notAStep(statement, source));
      return {
        calls: readChain(statement.expression, source),
        isDisabled: disabledStarts.has(statement.start),
      };
    });
}

function readChain(node: Expression, source: string): ParsedCall[] {
  if (node.type !== 'CallExpression') throw new Error(notAStep(node, source));
  const args = node.arguments.map(argument => readArgument(argument, source));
  const { callee } = node;
  if (callee.type === 'Identifier') return [{ name: callee.name, args }];
  if (callee.type === 'MemberExpression' && !callee.computed && callee.property.type === 'Identifier') {
    return [...readChain(callee.object as Expression, source), { name: callee.property.name, args }];
  }
  throw new Error(notAStep(node, source));
}

function readArgument(node: AnyNode | null, source: string): unknown {
  if (!node) throw new Error('Unsupported null argument supplied');
  switch (node.type) {
    case 'ArrayExpression':
      return node.elements.map(element => readArgument(element, source));
    case 'ObjectExpression':
      return readRecord(node, source);
    case 'Identifier':
    case 'MemberExpression':
      return formatSymbol(readVariableName(node));
  }
  if (isPlainLiteral(node)) return node.value;
  throw new Error('Unsupported argument supplied');
}

/** The name as it was written: `user.total`, `rows[2]['id']`. */
function readVariableName(node: AnyNode): string {
  if (node.type === 'Identifier') return node.name;
  if (node.type === 'MemberExpression') {
    const { object, property, computed } = node;
    if (!computed && property.type === 'Identifier') return `${readVariableName(object)}.${property.name}`;
    if (computed && property.type === 'Literal') return `${readVariableName(object)}[${property.raw}]`;
  }
  throw new Error('Unsupported argument supplied');
}

/** Members that are neither literals nor made of them are left out: variables stand in records as quoted texts. */
function readRecord(node: ObjectExpression, source: string): ScriptRecord {
  const entries = node.properties.flatMap(property => {
    if (property.type !== 'Property' || property.computed) return [];
    const { key, value } = property;
    const name = key.type === 'Identifier' ? key.name : String((key as Literal).value);
    if (value.type === 'UnaryExpression') return [[name, readNegativeNumber(value, source, property)]];
    if (value.type === 'ArrayExpression') return [[name, readList(value, source)]];
    if (value.type === 'ObjectExpression') return [[name, readRecord(value, source)]];
    return isPlainLiteral(value) ? [[name, value.value]] : [];
  });
  // As own members, whatever their names: "__proto__" is one like any other.
  return Object.fromEntries(entries);
}

/** Numbers below zero are known inside records only, there in lists too. */
function readList(node: ArrayExpression, source: string): unknown[] {
  return node.elements.map(element => {
    if (element?.type === 'UnaryExpression') return readNegativeNumber(element, source, element);
    return element?.type === 'ArrayExpression' ? readList(element, source) : readArgument(element, source);
  });
}

function readNegativeNumber(node: UnaryExpression, source: string, shown: AnyNode): number {
  const { operator, argument } = node;
  if (operator === '-' && argument.type === 'Literal' && typeof argument.value === 'number') {
    return -argument.value;
  }
  throw new Error(`Cannot parse UnaryExpression ${textOf(shown, source)}`);
}

function isPlainLiteral(node: AnyNode): node is Literal {
  return node.type === 'Literal' && !node.regex && !node.bigint;
}

const textOf = (node: AnyNode, source: string): string => source.slice(node.start, node.end);

const notAStep = (node: AnyNode, source: string): string =>
  `Line ${source.slice(0, node.start).split('\n').length} of the script is no step: ${textOf(node, source).slice(0, 80)}`;
