/** One element of the device's screen, with the attributes that the automation server gives it. */
export interface PageSourceElement {
  /** The element's class, such as "android.widget.EditText" or "XCUIElementTypeButton". */
  type: string;
  xpath: string;
  /** In the device's own unit: pixels on Android, points on iOS. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** Android: "[left,top][right,bottom]". */
  bounds?: string;
  /** iOS. */
  name?: string;
  label?: string;
  vornMetadata: { parentId?: string; childrenIds: string[] };
  [attribute: string]: unknown;
}

/** By an id that is the same for the same place in the tree. Parents come before their children. */
export type PageSourceElementsMap = Record<string, PageSourceElement>;

/** The element's text says whether it is on. */
export const isSwitch = (type: unknown): boolean => /(Switch\w*|ToggleButton)$/.test(String(type));

export const isPressable = (element: PageSourceElement): boolean =>
  element.clickable === 'true' || /Button|Cell|Link|TextField|Switch/.test(element.type);

export const isList = (type: string): boolean =>
  /(RecyclerView|ListView|GridView|Table|CollectionView)$/.test(type);

/** The elements around it, the nearest first. */
export function ancestorsOf(
  { vornMetadata: { parentId } }: PageSourceElement,
  elements: PageSourceElementsMap,
): PageSourceElement[] {
  const parent = parentId === undefined ? undefined : elements[parentId];
  return parent ? [parent, ...ancestorsOf(parent, elements)] : [];
}

export interface PageSourceAndElementsMap {
  pageSourceString: string;
  pageSourceElementsMap: PageSourceElementsMap;
}
