import axe from 'axe-core';

/** What a screen reader, a keyboard or weak eyes would trip over on this page, one line each. */
export async function faults(ignored: readonly string[] = []): Promise<string[]> {
  // Nothing is judged halfway through its way in.
  for (const animation of document.getAnimations()) {
    if (animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY) animation.finish();
  }
  const { violations } = await axe.run(document, {
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa', 'best-practice'],
    rules: Object.fromEntries(
      ['region', 'page-has-heading-one', ...ignored].map(rule => [rule, { enabled: false }]),
    ),
  });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(node => `${id}: ${node.html.slice(0, 160)} ${node.failureSummary}`),
  );
}
