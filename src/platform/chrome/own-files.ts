import { readFile } from 'node:fs/promises';
import { extname } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ChromeWindow } from './chrome-window.ts';
import { type SiteAnswer, textAnswer } from './local-site.ts';

const contentTypes: Record<string, string> = {
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
};

const emptyPage = (name: string) =>
  textAnswer(
    200,
    'text/html; charset=utf-8',
    `<!doctype html><html lang="en"><head><title>${name.replace(/[&<]/g, ' ')}</title></head><body></body></html>`,
  );

/** What the desktop's own pages ask for: themselves, the icons of the windows and the typeface. */
export async function ownFile(
  path: string,
  name: string,
  windows: ChromeWindow[],
): Promise<SiteAnswer | undefined> {
  if (path === '/.desktop/window' || path === '/.desktop/helper') return emptyPage(name);
  const icon = windows.find(({ id }) => path === `/.desktop/icon/${id}`)?.options.icon;
  const file = icon ?? (path === '/.desktop/inter.woff2' ? typefaceFile() : undefined);
  if (!file) return undefined;
  return { status: 200, contentType: contentTypes[extname(file)] ?? 'image/png', body: await readFile(file) };
}

function typefaceFile(): string | undefined {
  try {
    const name = '@fontsource-variable/inter/files/inter-latin-wght-normal.woff2';
    return fileURLToPath(import.meta.resolve(name));
  } catch {
    return undefined;
  }
}
