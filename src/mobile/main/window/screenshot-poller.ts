import { getTrainingWindow } from '../../../browser/session/training-window.ts';
import type { Driver } from '../../../execution/mobile/contract.ts';
import { messageOf } from '../../../model/page/index.ts';
import { sleep } from '../../../shell/config/retries.ts';
import { MOBILE_SCREENSHOT_UPDATE_MESSAGE } from '../../shared/vocabulary.ts';

/** Shows the device's screen in the trainer window. */
export class MobileScreenshotPoller {
  running = false;

  constructor(
    private readonly driver: Driver,
    private readonly config: { intervalMillis: number },
  ) {}

  start(): void {
    if (this.running) return;
    console.debug('[ MobileScreenshotPoller ] - starting');
    this.running = true;
    this.poll().catch(error => console.error(`[ MobileScreenshotPoller ] - poller has died: ${error}`));
  }

  stop(): void {
    this.running = false;
  }

  private async poll(): Promise<void> {
    while (this.running) {
      try {
        this.sendScreenshotToTrainingScreen(await this.driver.takeScreenshot());
      } catch (error) {
        console.error(`[ MobileScreenshotPoller ] - polling error: ${error}`);
        if (messageOf(error).includes('ECONNREFUSED')) {
          console.error('[ MobileScreenshotPoller ] - driver conection dead, stopping poller');
          this.stop();
          return;
        }
      }
      await sleep(this.config.intervalMillis);
    }
  }

  sendScreenshotToTrainingScreen(base64Screenshot: string): void {
    getTrainingWindow()?.page.send(MOBILE_SCREENSHOT_UPDATE_MESSAGE, { base64Screenshot });
  }
}
