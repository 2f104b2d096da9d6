/** Behind the string that begins there. A search for its quote is quick however long it is. */
function endOfString(json: string, start: number): number {
  for (let end = json.indexOf('"', start + 1); end >= 0; end = json.indexOf('"', end + 1)) {
    let escapes = 0;
    while (json[end - 1 - escapes] === '\\') escapes++;
    if (escapes % 2 === 0) return end + 1;
  }
  return json.length;
}

const isBlank = (code: number) => code === 32 || (code >= 9 && code <= 13);

const quote = 34;
const comma = 44;
const colon = 58;
const openers = new Set([91, 123]);
const closers = new Set([93, 125]);

/**
 * Gives valid JSON its lines. The values stay letter by letter: a long number that no program can hold is still the
 * one that was sent. `change` can put another text in the place of a named one.
 */
export function indentJson(json: string, change: (name: string, value: string) => string): string {
  const parts: string[] = [];
  let line = '\n';
  let name = '';
  let latest = '';
  let isNamed = false;
  let isOpen = false;
  for (let at = 0; at < json.length; ) {
    const code = json.charCodeAt(at);
    if (isBlank(code)) {
      at++;
    } else if (closers.has(code)) {
      line = line.slice(0, -2);
      parts.push(isOpen ? json[at]! : line + json[at]);
      isOpen = false;
      isNamed = false;
      at++;
    } else if (code === comma) {
      parts.push(`,${line}`);
      isNamed = false;
      at++;
    } else if (code === colon) {
      parts.push(': ');
      name = latest;
      isNamed = true;
      at++;
    } else {
      if (isOpen) parts.push(line);
      isOpen = openers.has(code);
      const start = at++;
      if (isOpen) line += '  ';
      else if (code === quote) at = endOfString(json, start);
      else while (at < json.length && !endsWord(json.charCodeAt(at))) at++;
      latest = json.slice(start, at);
      parts.push(isNamed && code === quote ? change(name, latest) : latest);
      isNamed = false;
    }
  }
  return parts.join('');
}

const endsWord = (code: number) => code === comma || closers.has(code) || isBlank(code);
