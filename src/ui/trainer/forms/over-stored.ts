import { serializeStepArgumentValue } from '../../../model/page/index.ts';

const isSame = (a: unknown, b: unknown): boolean =>
  serializeStepArgumentValue(a) === serializeStepArgumentValue(b);

/**
 * What a form saves of a record that it was opened with: members that nobody has changed come out as they were
 * stored, missing ones missing. `opened` is what the form would have saved at once.
 */
export function overStored<Stored extends object>(stored: Stored, opened: Stored, edited: Stored): Stored {
  const names = Object.keys({ ...opened, ...edited }) as (keyof Stored)[];
  const changed = names.filter(name => !isSame(opened[name], edited[name]));
  return { ...stored, ...Object.fromEntries(changed.map(name => [name, edited[name]])) };
}
