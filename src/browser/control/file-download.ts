import { createWriteStream } from 'node:fs';
import { rm } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { getUploadFileByUrl } from '../../trainer/files/upload-by-url.ts';
import { getDownloadListener } from './download-listener.ts';
import { getTestBrowserExecutorOrThrow } from './test-browser.ts';

/**
 * Puts a file where the test browser keeps its downloads and gives its name, or an empty text on failure. Nothing for
 * a file that only the page has, and could not give. For hosts that start downloads by themselves.
 */
export async function triggerDownloadOfFile(fileName: string, url: string): Promise<string | undefined> {
  if (url.startsWith('blob:')) return downloadFromPage(fileName, url);
  let path: string | undefined;
  try {
    path = placeFor(fileName);
    const file = createWriteStream(path);
    // Opened at once, so that a folder that cannot be written to is noticed before anything is fetched.
    await new Promise((resolve, reject) => file.once('open', resolve).once('error', reject));
    const { status, data } = await getUploadFileByUrl(url);
    if (typeof data === 'string') {
      file.destroy();
      throw new Error(`The server answered with status ${status}.`);
    }
    await pipeline(data, file);
    return basename(path);
  } catch (error) {
    console.error('Error Triggering the download of a file in main process', error);
    if (path) await rm(path, { force: true });
    return '';
  }
}

/** The name may come from a page or a server: it must not lead out of the folder. */
function placeFor(fileName: string): string {
  const name = basename(fileName.replaceAll('\\', '/'));
  if (!name || name === '.' || name === '..') throw new Error(`"${fileName}" is no name for a file.`);
  return join(getTestBrowserExecutorOrThrow().getPageFrameContext().getDownloadDirectory(), name);
}

async function downloadFromPage(fileName: string, url: string): Promise<string | undefined> {
  try {
    getDownloadListener().ignoreFileDownload(fileName, url);
    const frame = getTestBrowserExecutorOrThrow().getPageFrameContext().getCurrentFrame();
    await frame.evaluate(
      (name, address) => {
        const link = document.createElement('a');
        link.style.display = 'none';
        link.href = address;
        link.download = name;
        document.body.append(link);
        link.click();
        URL.revokeObjectURL(address);
        link.remove();
      },
      fileName,
      url,
    );
    return fileName;
  } catch (error) {
    console.error('Error Triggering the download of a file in tab', error);
    return undefined;
  }
}
