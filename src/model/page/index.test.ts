import { readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

test('what pages load of the page model holds no package, no parser and no fake data', () => {
  const modules = new Set<string>();
  const packages = new Set<string>();
  const visit = (module: string) => {
    if (modules.has(module)) return;
    modules.add(module);
    for (const [, target] of readFileSync(module, 'utf8').matchAll(
      /(?:^(?:import|export|\}).* from |import\()'([^']+)'/gm,
    )) {
      if (target!.startsWith('.')) visit(join(dirname(module), target!));
      else packages.add(target!);
    }
  };
  visit('src/model/page/index.ts');
  visit('src/model/page/dom/index.ts');
  expect([...packages]).toEqual([]);
  expect([...modules].filter(module => module.includes('/template/'))).toEqual([]);
});
