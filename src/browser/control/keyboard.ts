import type { Keyboard } from '../../execution/contract.ts';
import { getTestBrowserExecutorOrThrow } from './test-browser.ts';

const kinds = ['down', 'insertText', 'press', 'type', 'up'] as const satisfies (keyof Keyboard)[];

/** One action of the keyboard in the page that steps run in. For hosts that type into the page by themselves. */
export async function executeTestBrowserKeyboardEvent(kind: string, text: string): Promise<void> {
  const known = kinds.find(each => each === kind);
  if (!known) throw new Error(`Unsupported keyboard event type: ${kind}`);
  const { keyboard } = getTestBrowserExecutorOrThrow().getPageFrameContext().getCurrentFrame().page();
  await keyboard[known](text);
}
