import { elementToSelector } from '../../find/index.ts';

/** What the recorder would keep of an element. Runs in pages. */
Object.assign(globalThis, {
  __recordElement: (css: string) => ({ ...elementToSelector(document.querySelector(css)!), uuid: css }),
});
