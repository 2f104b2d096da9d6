import { getBrowserPath } from '../settings/settings.ts';

/** Whether there is a Chrome to train in. The engine that drives it knows how to find the installed one. */
export async function checkForChrome(
  findBrowserExecutable: () => Promise<string | undefined>,
): Promise<boolean> {
  const configured = getBrowserPath();
  if (configured) {
    console.log(`Configured path found when checking for chrome: [${configured}]`);
    return true;
  }
  try {
    const path = await findBrowserExecutable();
    if (path) console.log(`Found Chrome at path: ${path}`);
    else console.error(`Chrome not found: ${path}`);
    return Boolean(path);
  } catch (error) {
    console.error(`Chrome not found: ${error}`);
    return false;
  }
}
