/** A tag, `*` or a tag of any namespace, and the position among the siblings of that kind. */
const stepPattern =
  /^(?:(\*)(?:\[local-name\(\)='([^']+)'\])?|([^\s[\]/()@:*.][^\s[\]/()@:*]*))(?:\[(\d+)\])?$/;

/** The same path as a CSS selector. Only paths of tags and positions can be expressed, which are those we record. */
export function xpathToCss(xpath: string): string {
  let css = '';
  let combinator = '';
  for (const [at, step] of xpath.split('/').entries()) {
    if (step === '.' || (step === '' && at === 0)) continue;
    if (step === '') {
      combinator = css && ' ';
      continue;
    }
    css += combinator + toCompound(step);
    combinator = ' > ';
  }
  if (!css) throw new Error(`No CSS selector can express the XPath "${xpath}": it has no steps`);
  return css;
}

function toCompound(step: string): string {
  const [found, any, localName, name, position] = stepPattern.exec(step) ?? [];
  if (found === undefined) throw new Error(`No CSS selector can express the XPath step "${step}"`);
  const tag = localName ?? name;
  if (tag) return CSS.escape(tag) + (position ? `:nth-of-type(${position})` : '');
  return any! + (position ? `:nth-child(${position})` : '');
}
