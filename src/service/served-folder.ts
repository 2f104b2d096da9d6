import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';

const contentTypes: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
  '.csv': 'text/csv; charset=utf-8',
};

/** Serves the files of a folder, and `fallback` for paths that are routes of a single page. */
export function servedFolder(path: string, fallback?: string) {
  return async (requested: string): Promise<Response> => {
    const name = requested.replace(/\/$/, '/index.html');
    const content = await readFile(join(path, fileName(name))).catch(() => undefined);
    if (content) {
      const type = contentTypes[extname(name)] ?? 'application/octet-stream';
      return new Response(new Uint8Array(content), { headers: { 'content-type': type } });
    }
    if (fallback && !extname(name).match(/^\.(js|css|json|map|png|svg|woff2)$/)) {
      const page = await readFile(join(path, fallback));
      return new Response(new Uint8Array(page), { headers: { 'content-type': contentTypes['.html']! } });
    }
    return Response.json({ message: 'There is no such page.' }, { status: 404 });
  };
}

/** Nothing above the folder; no name at all when the path is not one. */
function fileName(path: string): string {
  try {
    const name = decodeURIComponent(path);
    return name.split(/[\\/]/).includes('..') ? '' : name;
  } catch {
    return '';
  }
}
