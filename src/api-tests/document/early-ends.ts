import { type Node, parse, type ReturnStatement } from 'acorn';

const label = 'snippet';

/** A script that stands in front of others: its early `return` would end them, too, and their checks in silence. */
export function endingOnlyItself(script: string): string {
  const returns = /\breturn\b/.test(script) ? returnsIn(script) : [];
  if (!returns.length) return script;
  let text = script;
  for (const { start, end, argument } of returns.toReversed()) {
    const value = argument ? `${script.slice(argument.start, argument.end)}; ` : '';
    text = `${text.slice(0, start)}{ ${value}break ${label}; }${text.slice(end)}`;
  }
  return `${label}: {\n${text}\n}`;
}

/** In their order. None where the script is no code: then its run says so. */
function returnsIn(script: string): ReturnStatement[] {
  try {
    return [
      ...returnsBelow(
        parse(script, {
          ecmaVersion: 'latest',
          allowReturnOutsideFunction: true,
          allowAwaitOutsideFunction: true,
        }),
      ),
    ];
  } catch {
    return [];
  }
}

function* returnsBelow(node: Node): Generator<ReturnStatement> {
  if (/Function|^Class/.test(node.type)) return;
  if (node.type === 'ReturnStatement') yield node as ReturnStatement;
  for (const part of Object.values(node).flat()) {
    if (typeof part?.type === 'string') yield* returnsBelow(part);
  }
}
