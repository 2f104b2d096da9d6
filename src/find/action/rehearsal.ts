import { elementToSelector } from '../match/element-to-selector.ts';
import { keepsItsOwnCodes } from '../recognition/element/codes.ts';
import { isOnlyOneCalledSo } from '../recognition/element/relatives.ts';
import { compareRows } from '../recognition/rows/compare-rows.ts';
import type { FindStrategy } from '../types.ts';
import { FindExecutionConfiguration } from './execution-configuration.ts';
import { FindAction } from './find-action.ts';

/** After so many calls Chrome has turned into quick code what the short way to an element calls. */
const rounds = 30;

/** Looks for anything that is there, the short way and the long one: the first find in a page is then as quick as later ones. */
export async function rehearse(strategy: FindStrategy): Promise<void> {
  const element = document.querySelector('button, a');
  if (!element) return;
  const descriptor = { selector: elementToSelector(element, undefined, 'rehearsal', false) };
  const action = new FindAction(strategy, 1);
  const tellApart = createSample();
  for (let round = 0; round < rounds; round++) {
    tellApart();
    await action.execute(descriptor, new FindExecutionConfiguration(1), true);
  }
  await action.run(descriptor, new FindExecutionConfiguration(1), true, true);
}

/**
 * The signs that only recordings have are looked at in a list that never comes into the page. Chrome takes most
 * texts of pages for such as go beyond Latin, like the dots, and compiles patterns for them once more.
 */
function createSample(): () => void {
  const sample = document.implementation.createHTMLDocument();
  const rows = ['Ann', 'Bob'].map(name => {
    const row = sample.createElement('p');
    const link = sample.createElement('a');
    link.id = name;
    row.append(`${name} …`, link);
    return row;
  });
  sample.body.append(...rows);
  const link = rows[0]!.lastElementChild!;
  const recorded = { id: 'Ann', unique_attributes: 'id', own_row: '1/2 ann', tag_name: 'a', text: 'Edit' };
  return () => {
    compareRows(recorded, link);
    keepsItsOwnCodes(recorded, link);
    isOnlyOneCalledSo(recorded, link);
  };
}
