/** Kinds of signs that may be what tells a row. */
const telling: readonly string[] = ['name', 'either', 'rival', 'joint', 'lead'];

/**
 * What a row says, "2: name 0 ida berg; mention 0 hb 12", where one of its names is known to tell it: the others are only
 * mentioned there.
 */
export function withNameOfRow(linkage: string, name: string): string {
  const [others = '', said = ''] = linkage.split(/(?<=^\d+: )/);
  const signs = said.split('; ').map(sign => /^(\w+) (\d+ (.*))$/.exec(sign) ?? []);
  if (!signs.some(([, , , words]) => words === name)) return linkage;
  const kindOf = (kind = '', words = '') =>
    words === name ? 'name' : telling.includes(kind) ? 'mention' : kind;
  return others + signs.map(([, kind, counted, words]) => `${kindOf(kind, words)} ${counted}`).join('; ');
}
