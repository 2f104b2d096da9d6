import { membersOf, parentElementOf } from '../../../model/page/dom/index.ts';

/** The parts that most pages have around what they are about: their elements, and how makers call them. */
const areas: Record<string, [query: string, className: RegExp]> = {
  trail: ['[aria-label=breadcrumb]', /breadcrumbs?$/i],
  dialog: ['dialog, [role=dialog]', /^modal$/i],
  foot: ['footer, [role=contentinfo]', /footer$/i],
  side: ['aside, [role=complementary]', /(?<!\b(?:has|no|with)-)(?:sidebar|sidenav)$/i],
  head: ['header, [role=banner]', /(?:navbar|topbar|header)$/i],
};
const main = 'main';

/** The innermost of them that the element stands in. */
function areaOf(element: Element): string {
  for (let parent = parentElementOf(element); parent; parent = parentElementOf(parent)) {
    if (parent === element.ownerDocument.body) break;
    const { classList, matches } = membersOf(parent);
    const isArea = ([query, className]: (typeof areas)[string]) =>
      matches.call(parent, query) || [...classList].some(name => className.test(name));
    const area = Object.keys(areas).find(name => isArea(areas[name]!));
    if (area) return area;
  }
  return main;
}

/** Absent where another element of its name stands in the same area, and where there is no other at all. */
export function ownAreaOf(element: Element, namesakes: readonly Element[]): string | undefined {
  if (namesakes.length < 2) return undefined;
  const area = areaOf(element);
  return findOnlyOneIn(area, namesakes) === element ? area : undefined;
}

export function findOnlyOneIn(area: string, namesakes: readonly Element[]): Element | undefined {
  let only: Element | undefined;
  for (const element of namesakes) {
    if (areaOf(element) !== area) continue;
    if (only) return undefined;
    only = element;
  }
  return only;
}
