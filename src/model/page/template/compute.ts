import { type Expression, parseExpressionAt } from 'acorn';

const binaryOperations: Record<string, (a: any, b: any) => unknown> = {
  '+': (a, b) => a + b,
  '-': (a, b) => a - b,
  '*': (a, b) => a * b,
  '/': (a, b) => a / b,
  '%': (a, b) => a % b,
  '**': (a, b) => a ** b,
  '<': (a, b) => a < b,
  '<=': (a, b) => a <= b,
  '>': (a, b) => a > b,
  '>=': (a, b) => a >= b,
  '==': (a, b) => a === b,
  '===': (a, b) => a === b,
  '!=': (a, b) => a !== b,
  '!==': (a, b) => a !== b,
};

const unaryOperations: Record<string, (a: any) => unknown> = { '+': a => +a, '-': a => -a, '!': a => !a };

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
      if (node.regex) break;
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
      return operation(evaluate(node.left, values), evaluate(node.right, values));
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

/** Records and lists take part as their JSON text. */
function operand(value: unknown): unknown {
  return typeof value === 'object' && value !== null ? JSON.stringify(value) : value;
}
