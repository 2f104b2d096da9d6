import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './workshop.mjs';

const list = join(root, 'src/shell/channels/text-files.ts');

/** The compiler knows each text by the file that it stands in, and the files by this list: it follows from their folder. */
export function listTextFiles() {
  const names = readdirSync(join(root, 'resources/texts/en')).sort();
  const types = names.map(name => `  | keyof typeof import('../../../resources/texts/en/${name}')`);
  const source = `/** Written by \`scripts/list-text-files.mjs\` before each build and test. */\nexport type KeyInFiles =\n${types.join('\n')};\n`;
  if (!existsSync(list) || readFileSync(list, 'utf8') !== source) writeFileSync(list, source);
}
