/** Invalid expressions select nothing, unless the caller wants to hear of them. */
export function getAllElementsByXpath<Found extends Node = Element>(
  xpath: string,
  contextNode: Node = document,
  swallowErrors = true,
): Found[] {
  // When evaluate has swallowed an error, result is undefined: the length falls back to 0, the
  // callback never runs, and the caller gets an empty array.
  const result = evaluate(xpath, contextNode, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE, swallowErrors);
  return Array.from({ length: result?.snapshotLength ?? 0 }, (_, at) => result!.snapshotItem(at) as Found);
}

export function getElementByXpath<Found extends Node = Element>(
  xpath: string,
  contextNode: Node = document,
  swallowErrors = true,
): Found | null {
  const result = evaluate(xpath, contextNode, XPathResult.FIRST_ORDERED_NODE_TYPE, swallowErrors);
  return (result?.singleNodeValue ?? null) as Found | null;
}

function evaluate(xpath: string, contextNode: Node, type: number, swallowErrors: boolean) {
  try {
    // Taken from the prototype because a form or image named "evaluate" in the page would hide the
    // method on document itself.
    return Document.prototype.evaluate.call(document, xpath, contextNode, null, type, null);
  } catch (error) {
    // Only a DOMException can be swallowed; anything else is thrown on, whatever swallowErrors
    // says.
    if (!swallowErrors || !(error instanceof DOMException)) throw error;
    console.error(error);
    return undefined;
  }
}
