import react from '@vitejs/plugin-react';
import type { InlineConfig } from 'vite';

const shared: InlineConfig = { configFile: false, logLevel: 'warn', publicDir: false };
/** On a busy machine every build would tell where its time went. */
const checks = { bundlerTimings: false };

/** A process of its own: packages stay outside and are loaded from `node_modules`. */
function nodeBundle(entry: string, outDir: string): InlineConfig {
  return {
    ...shared,
    build: {
      ssr: entry,
      outDir: `dist/${outDir}`,
      target: 'node24',
      sourcemap: true,
      rollupOptions: { checks, output: { entryFileNames: 'main.js' } },
    },
  };
}

/** One self-contained script, put into pages that are not ours. */
export function pageScript(entry: string, name: string): InlineConfig {
  return {
    ...shared,
    build: {
      lib: { entry, formats: ['iife'], name: `__${name.replaceAll('-', '_')}`, fileName: () => `${name}.js` },
      outDir: `dist/page/${name}`,
      target: 'chrome120',
      minify: true,
      rollupOptions: { checks },
    },
  };
}

/** Local pages: `folder` holds an index.html, and maybe further documents that stand by themselves. */
export function pages(folder: string, outDir: string, base = './', further: string[] = []): InlineConfig {
  return {
    ...shared,
    root: folder,
    base,
    plugins: [react()],
    build: {
      outDir: `${process.cwd()}/dist/${outDir}`,
      emptyOutDir: true,
      target: 'chrome120',
      // They come from this machine, not over a network.
      chunkSizeWarningLimit: 2000,
      rollupOptions: { checks, input: ['index.html', ...further].map(document => `${folder}/${document}`) },
    },
  };
}

export const bundles: InlineConfig[] = [
  pageScript('src/execution/find-host/page.ts', 'find-host'),
  pageScript('src/browser/content/main.ts', 'content'),
  pageScript('src/mobile/webview/page.ts', 'web-view-picker'),
  pageScript('src/ui/shell/guides/tour-page.ts', 'guide-agent'),
  nodeBundle('src/service/main.ts', 'service'),
  nodeBundle('src/api-tests/running/child.ts', 'api-test-runner'),
  pages('src/service/web-application', 'web-application', '/'),
  pages('src/service/sample-phone/screen', 'sample-phone', './', ['terms.html']),
  pages('src/ui/shell', 'ui', '/', ['notice/index.html']),
  nodeBundle('src/main.ts', 'main'),
];

/** Folders and files that are used as they are, once the bundles are there. */
export const copies: [from: string, to: string][] = [
  ['src/service/sample-shop', 'dist/sample-shop'],
  ['resources/icon.png', 'dist/icon.png'],
  ['node_modules/@fontsource-variable/inter/files/inter-latin-wght-normal.woff2', 'dist/static/inter.woff2'],
];

/** Where the texts go: one copy for the main process, one for the service's static host. */
export const textFolders = ['dist/locales', 'dist/static/i18n/releases/prod/app/vorn-ui/lang'];
