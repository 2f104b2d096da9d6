import type { Page } from '../../execution/contract.ts';
import { translate } from '../../shell/texts/translate.ts';
import { noticeMessage } from '../../trainer/store/apis/content-actions.ts';
import { razarevoTrainingContext } from './current-context.ts';

/** Whoever sees smaller letters than usual learns that the page is as large as the test wants it. */
export async function tellWhenDrawnSmaller(page: Page): Promise<void> {
  if (!page.whole) return;
  const percent = Math.round(page.scale * 100);
  const text = translate('trainer:page.drawn.smaller', { ...page.whole.size, percent });
  await razarevoTrainingContext().frameContextTracker.sendMessageToFrame(
    page.mainFrame(),
    noticeMessage(text),
  );
}
