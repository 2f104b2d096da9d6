/** One element of the device's screen, with the attributes that the automation server gives it. */
export interface PageSourceElement {
  /** Its class, such as "android.widget.EditText" or "XCUIElementTypeButton". */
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

export interface PageSourceAndElementsMap {
  pageSourceString: string;
  pageSourceElementsMap: PageSourceElementsMap;
}
