import type { MobileElementAttributes } from '../../model/page/index.ts';
import {
  ancestorsOf,
  isList,
  type PageSourceElement,
  type PageSourceElementsMap,
} from '../../model/page/page-source.ts';

/** The types of the element and of all around it, the nearest first. */
const kindsIn = (xpath = ''): string[] =>
  xpath
    .replace(/\[\d+\]/g, '')
    .split('/')
    .reverse();

/** How many of the elements around it are of the kinds that were around the recorded one. */
export function kinshipOf({ xpath }: MobileElementAttributes, element: PageSourceElement): number {
  const present = kindsIn(element.xpath);
  const recorded = kindsIn(xpath);
  const other = recorded.findIndex((kind, at) => kind !== present[at]);
  return other < 0 ? recorded.length : other;
}

export const distanceOf = ({ rect }: MobileElementAttributes, { x, y }: PageSourceElement): number =>
  rect ? Math.hypot(rect.x - x, rect.y - y) : 0;

/** How many of its kind there are in a part of the screen, so many levels above it. */
export interface Company {
  count: number;
  levels: number;
}

const countIn = (part: PageSourceElement, { xpath }: PageSourceElement, elements: PageSourceElementsMap) => {
  const kind = kindsIn(xpath).join('/');
  const isAlike = (other: PageSourceElement) =>
    other.xpath.startsWith(`${part.xpath}/`) && kindsIn(other.xpath).join('/') === kind;
  return Object.values(elements).filter(isAlike).length;
};

/** Among others that say nothing either, such as the photos of a grid, it is told by its place alone. */
export function companyOf(element: PageSourceElement, elements: PageSourceElementsMap): Company | undefined {
  const around = ancestorsOf(element, elements);
  const holder =
    around.find(part => countIn(part, element, elements) > 1) ??
    around.find(({ type }) => isList(type)) ??
    around[0];
  return holder && { count: countIn(holder, element, elements), levels: around.indexOf(holder) };
}

/** Who stands in the same place among more or fewer is somebody else. Earlier recordings say nothing of it. */
export function isInSameCompany(
  company: Company | undefined,
  element: PageSourceElement,
  elements: PageSourceElementsMap,
): boolean {
  if (!company) return true;
  const holder = ancestorsOf(element, elements)[company.levels];
  return holder !== undefined && countIn(holder, element, elements) === company.count;
}
