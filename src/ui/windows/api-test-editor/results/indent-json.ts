const token = /"(?:[^"\\]|\\.)*"|[{}[\],:]|[^\s{}[\],:"]+/g;

/**
 * Gives valid JSON its lines. The values stay letter by letter: a long number that no program can hold is still the
 * one that was sent. `change` can put another text in the place of a named one.
 */
export function indentJson(json: string, change: (name: string, value: string) => string): string {
  let text = '';
  let line = '\n';
  let name = '';
  let before = '';
  const opens = () => before === '{' || before === '[';
  for (const [part] of json.matchAll(token)) {
    if (part === '}' || part === ']') {
      line = line.slice(0, -2);
      text += opens() ? part : line + part;
    } else if (part === ',') {
      text += part + line;
    } else if (part === ':') {
      text += ': ';
      name = before;
    } else {
      if (opens()) text += line;
      text += before === ':' && part[0] === '"' ? change(name, part) : part;
      if (part === '{' || part === '[') line += '  ';
    }
    before = part;
  }
  return text;
}
