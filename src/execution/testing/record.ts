import { elementToSelector, withSigns } from '../../find/index.ts';

/** What the recorder would keep of an element. Runs in pages. */
Object.assign(globalThis, {
  __recordElement(css: string) {
    const element = document.querySelector(css)!;
    return { ...withSigns(elementToSelector(element), element), uuid: css };
  },
});
