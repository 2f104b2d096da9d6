import { getTextFromElement } from './element-text.ts';
import { membersOf } from './members.ts';

const withoutIcon = 'input, select, textarea, html, body';
const iconTags = 'svg, img, i';

/** What an element without words shows instead: what its icon is called and how it is drawn, in single words. */
export function getIconFromElement(element: Element): string | undefined {
  const read = membersOf(element);
  if (read.matches(withoutIcon) || showsWords(element)) return undefined;
  const icons = [...(read.matches(iconTags) ? [element] : []), ...read.querySelectorAll(iconTags)].filter(
    icon => icon === element || !icon.matches('svg *'),
  );
  const [icon, another] = icons.length > 1 ? icons.filter(each => !isArrow(each) && !isGround(each)) : icons;
  if (!icon || another) return undefined;
  const names = [drawingOf(icon), fileOf(icon), glyphOf(icon), icon.localName === 'i' && nameOf(icon)];
  return names.filter(Boolean).join(' ') || undefined;
}

/** Beside another icon it only says that there is more to choose from. */
const isArrow = (icon: Element): boolean => /caret|chevron|angle/.test(icon.getAttribute('class') ?? '');

/** The round or square that another icon is drawn on. */
const isGround = (icon: Element): boolean =>
  /-(?:circle|square)(?:-o|-thin)?(?:\s|$)/.test(icon.getAttribute('class') ?? '') &&
  icon.matches('i.fa-stack-2x');

/**
 * Most elements without words hold none at all, which is told without asking how the page is drawn. A number beside an
 * icon is no word.
 */
const showsWords = (element: Element): boolean =>
  /\p{L}/u.test(membersOf(element).textContent ?? '') && /\p{L}/u.test(getTextFromElement(element));

/** What a page has made itself has another address at each load. */
function fileOf(icon: Element): string | undefined {
  const address = icon.getAttribute('src');
  return address?.startsWith('blob:') ? undefined : address?.split('/').at(-1)?.slice(0, 60);
}

/** Icon fonts draw a letter of their own. */
function glyphOf(icon: Element): string | undefined {
  const { content } = getComputedStyle(icon, '::before');
  return ['none', 'normal', '""'].includes(content) ? undefined : content.replace(/["\s]/g, '');
}

/** As its library calls it, without the library's mark and without the style: "fa-trash-alt" and "bi-trash" are one. */
const nameOf = (icon: Element): string =>
  [...icon.classList]
    .filter(name => /-\w{3,}/.test(name) && !/-(?:stack|inverse)/.test(name))
    .map(name => name.replace(/^[a-z]+-|-(alt|fill|o|outline)$/g, ''))
    .join('-');

/** The lengths of its lines: they stay when a drawing is written in another way. */
function drawingOf(icon: Element): string | undefined {
  const reference = icon.querySelector('use')?.getAttribute('href');
  if (reference && !reference.startsWith('#')) return reference.split('#').at(-1);
  const drawing = reference ? document.getElementById(reference.slice(1)) : icon;
  const lines = drawing?.querySelectorAll<SVGPathElement>('path') ?? [];
  return Array.from(lines, line => line.getTotalLength().toFixed(1)).join('/') || reference?.slice(1);
}
