import { getTrainingWindow } from '../../../browser/session/training-window.ts';
import type { Driver } from '../../../execution/mobile/contract.ts';
import { messageOf } from '../../../model/page/index.ts';
import { sleep } from '../../../shell/config/retries.ts';
import { dispatch } from '../../../trainer/store/store.ts';
import { setMobileDeviceConnectionState } from '../../shared/actions.ts';
import { MOBILE_SCREENSHOT_UPDATE_MESSAGE } from '../../shared/vocabulary.ts';

/** So many screenshots have to fail one after the other until the device counts as lost. */
const failuresUntilLost = 5;

/** The one that runs. */
let current: MobileScreenshotPoller | undefined;

/** For a page that has just been loaded: as long as nothing changes on the device, nothing is sent. */
export const showScreenAgain = (): void => current?.showAgain();

/** Shows the device's screen in the trainer window, as often as it changes. */
export class MobileScreenshotPoller {
  /** Of the loop that runs; one that was stopped in its wait finds another one here, or none. */
  private loop: symbol | undefined;
  private shown = '';
  private failures = 0;

  constructor(
    private readonly driver: Driver,
    private readonly config: { intervalMillis: number },
  ) {}

  get running(): boolean {
    return this.loop !== undefined;
  }

  start(): void {
    if (this.running) return;
    console.debug('[ MobileScreenshotPoller ] - starting');
    const loop = Symbol('loop');
    this.loop = loop;
    current = this;
    this.run(loop)
      .catch(error => console.error(`[ MobileScreenshotPoller ] - poller has died: ${error}`))
      .finally(() => this.end(loop));
  }

  stop(): void {
    this.loop = undefined;
  }

  showAgain(): void {
    if (this.shown) this.sendScreenshotToTrainingScreen(this.shown);
  }

  sendScreenshotToTrainingScreen(base64Screenshot: string): void {
    getTrainingWindow()?.page.send(MOBILE_SCREENSHOT_UPDATE_MESSAGE, { base64Screenshot });
  }

  private end(loop: symbol): void {
    if (this.loop === loop) this.loop = undefined;
  }

  private async run(loop: symbol): Promise<void> {
    while (this.loop === loop) {
      try {
        const screenshot = await this.driver.takeScreenshot();
        if (screenshot !== this.shown) this.sendScreenshotToTrainingScreen(screenshot);
        this.shown = screenshot;
        this.hasAnswered(loop);
      } catch (error) {
        console.error(`[ MobileScreenshotPoller ] - polling error: ${error}`);
        if (messageOf(error).includes('ECONNREFUSED')) {
          console.error('[ MobileScreenshotPoller ] - driver conection dead, stopping poller');
          this.hasFailed(loop, failuresUntilLost);
          return;
        }
        this.hasFailed(loop);
      }
      await sleep(this.config.intervalMillis);
    }
  }

  private hasAnswered(loop: symbol): void {
    const wasLost = this.failures >= failuresUntilLost;
    this.failures = 0;
    if (wasLost && this.loop === loop) dispatch(setMobileDeviceConnectionState('connected'));
  }

  /** The device of a session that has ended is nobody's loss. */
  private hasFailed(loop: symbol, weight = 1): void {
    const wasLost = this.failures >= failuresUntilLost;
    this.failures += weight;
    const isLost = this.failures >= failuresUntilLost;
    if (isLost && !wasLost && this.loop === loop) dispatch(setMobileDeviceConnectionState('lost'));
  }
}
