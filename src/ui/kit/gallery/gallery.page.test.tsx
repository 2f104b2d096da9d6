import axe from 'axe-core';
import { expect, test } from 'vitest';
import { click, control } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { Gallery, sections } from './gallery.tsx';

/** What a screen reader, a keyboard or weak eyes would trip over, one line each. */
async function faults(): Promise<string[]> {
  // Nothing is judged halfway through its way in.
  for (const animation of document.getAnimations()) {
    if (animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY) animation.finish();
  }
  const { violations } = await axe.run(document, {
    runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa', 'best-practice'],
    rules: { region: { enabled: false }, 'page-has-heading-one': { enabled: false } },
  });
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(node => `${id}: ${node.html.slice(0, 160)} ${node.failureSummary}`),
  );
}

test.each(
  sections.flatMap(
    ({ name }) =>
      [
        [name, 'en'],
        [name, 'ja'],
      ] as const,
  ),
)('%s can be used by everybody (%s)', async (name, language) => {
  await show(<Gallery only={name} />, language);
  await expect.poll(() => document.querySelector('[role=group] > [aria-busy]')).toBeNull();
  expect(await faults()).toEqual([]);
});

test.each([
  ['menus', 'More for step 4'],
  ['messages', 'Open dialog'],
  ['messages', 'Open pane'],
  ['menus', 'Options'],
  ['messages', 'Saved'],
])('what opens in %s by "%s" can be used by everybody', async (name, button) => {
  await show(<Gallery only={name} />);
  await click(await control(button));
  await expect
    .poll(() => document.querySelector('[role=menu], [role=dialog], [role=status], dialog'))
    .not.toBeNull();
  expect(await faults()).toEqual([]);
});
