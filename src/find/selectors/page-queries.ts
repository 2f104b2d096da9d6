/** The last attribute test of a query, as in `div[title='a b']`. Its value may hold anything, line breaks too. */
const attributeTest = /^(.*\[.*=')([\s\S]*)'\]/m;

/**
 * The query with the value of its attribute test escaped; whatever stands around the test is dropped.
 * For hosts that search with stored queries.
 */
export function escapeCssSelector(query: string): string {
  const [, head, value] = attributeTest.exec(query) ?? [];
  return head === undefined ? query : `${head}${CSS.escape(value!)}']`;
}

export function getNextSiblings(element: Element): Element[] {
  const siblings: Element[] = [];
  for (let next = element.nextElementSibling; next; next = next.nextElementSibling) siblings.push(next);
  return siblings;
}
