import '@fontsource-variable/inter';

/** Pages wait for it with their first words: these would be painted in another typeface, and jump. */
export const typefaceReady = (): Promise<unknown> =>
  document.fonts.load("1em 'Inter Variable'", 'a').catch(() => undefined);
