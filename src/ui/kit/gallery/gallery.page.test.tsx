/*
 * Checks the gallery's sections for accessibility faults, first as they are drawn and then with
 * something opened by a button. The list of sections comes from the gallery itself, so a new one
 * is covered without a change here.
 */
import { expect, test } from 'vitest';
import { faults } from '../../../../test/page/faults.ts';
import { click, control } from '../../../../test/page/person.ts';
import { show } from '../../../../test/page/show.tsx';
import { Gallery, sections } from './gallery.tsx';

/** Some samples are whole windows, with a main part of their own. */
const ofWindows = ['landmark-main-is-top-level', 'landmark-no-duplicate-main', 'landmark-unique'];

// Each section gives two runs, for instance ['buttons', 'en'] and ['buttons', 'ja'].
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
  expect(await faults(ofWindows)).toEqual([]);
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
  // The buttons open different kinds of surface, so whichever appears first ends the wait.
  await expect
    .poll(() => document.querySelector('[role=menu], [role=dialog], [role=status], dialog'))
    .not.toBeNull();
  expect(await faults()).toEqual([]);
});
