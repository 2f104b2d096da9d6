import { type Expression, parseExpressionAt } from 'acorn';
import { decimalNumber, isDecimalNumber } from '../variables/value-functions.ts';

// biome-ignore lint/suspicious/noExplicitAny: the operators treat their operands as JavaScript does
type Operand = any;

const binaryOperations: Record<string, (a: Operand, b: Operand) => unknown> = {
  '+': (a, b) =>
    isDecimalNumber(a) && isDecimalNumber(b) ? exactly(Number(a) + Number(b), a, b, Math.max) : a + b,
  '-': (a, b) => exactly(a - b, a, b, Math.max),
  '*': (a, b) => exactly(a * b, a, b, (first, second) => first + second),
  '/': (a, b) => withoutNoise(a / b),
  '%': (a, b) => exactly(a % b, a, b, Math.max),
  '**': (a, b) => withoutNoise(a ** b),
  '<': (a, b) => a < b,
  '<=': (a, b) => a <= b,
  '>': (a, b) => a > b,
  '>=': (a, b) => a >= b,
  '==': (a, b) => a === b,
  '===': (a, b) => a === b,
  '!=': (a, b) => a !== b,
  '!==': (a, b) => a !== b,
};

/**
 * Amounts add up to what people expect, not to 15.299999999999999. `digitsOf` tells from the digits that the terms have
 * behind their points how many the result has.
 */
function exactly(result: number, a: unknown, b: unknown, digitsOf: (a: number, b: number) => number): number {
  const [first, second] = [a, b].map(term => decimalNumber.exec(String(term)));
  if (!first || !second) return result;
  const digits = digitsOf(first[3]?.length ?? 0, second[3]?.length ?? 0);
  return withoutNoise(Number(result.toFixed(Math.min(digits, 100))));
}

/** What is all but a short number is that number. Others keep all their digits, or 10 / 3 * 3 would not be 10. */
function withoutNoise(result: number): number {
  const rounded = result.toPrecision(15);
  return !Number.isInteger(result) && /000(?:e|$)/.test(rounded) ? Number(rounded) : result;
}

const unaryOperations: Record<string, (a: Operand) => unknown> = { '+': a => +a, '-': a => -a, '!': a => !a };

/**
 * The value of an expression in which "$0", "$1" … stand for the given values. Only what is listed here can be
 * written: expressions come with tests from elsewhere, so there are no calls, no members and no other names.
 */
export function compute(code: string, values: readonly unknown[]): unknown {
  const expression = parseExpressionAt(code, 0, { ecmaVersion: 2024 });
  if (code.slice(expression.end).trim()) throw new SyntaxError(`Unexpected text after ${expression.end}`);
  return evaluate(expression, values);
}

function evaluate(node: Expression, values: readonly unknown[]): unknown {
  switch (node.type) {
    case 'Literal':
      // Powers of big integers would stand still for minutes.
      if (node.regex || node.bigint) break;
      return node.value;
    case 'Identifier': {
      const place = /^\$(\d+)$/.exec(node.name)?.[1];
      if (place === undefined || !(Number(place) in values)) break;
      return operand(values[Number(place)]);
    }
    case 'UnaryExpression': {
      const operation = unaryOperations[node.operator];
      if (!operation) break;
      return operation(evaluate(node.argument, values));
    }
    case 'BinaryExpression': {
      const operation = binaryOperations[node.operator];
      if (!operation || node.left.type === 'PrivateIdentifier') break;
      const sides = [evaluate(node.left, values), evaluate(node.right, values)] as const;
      // What stands in quotes is a text, whatever is in it.
      const isJoined = node.operator === '+' && [node.left, node.right].some(isQuoted);
      return isJoined ? sides.map(String).join('') : operation(...sides);
    }
    case 'LogicalExpression': {
      const left = evaluate(node.left, values);
      const decided = node.operator === '??' ? left != null : node.operator === '||' ? Boolean(left) : !left;
      return decided ? left : evaluate(node.right, values);
    }
    case 'ConditionalExpression':
      return evaluate(evaluate(node.test, values) ? node.consequent : node.alternate, values);
  }
  throw new SyntaxError(`${node.type} cannot be used in a template expression`);
}

const isQuoted = (node: { type: string; value?: unknown }): boolean =>
  node.type === 'Literal' && typeof node.value === 'string';

/** Records and lists take part as their JSON text. */
function operand(value: unknown): unknown {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : value;
}
