import type { ChannelArguments } from '../bridge-transport.ts';
import type { FrameLink } from './frame-link.ts';

/** No field has come for them by then. */
const longestWaitMs = 10_000;

/** What was typed for a field that comes, in the order in which the pages of all windows have told it. */
export class EarlyKeys {
  private readonly keys: string[] = [];
  private lapse: NodeJS.Timeout | undefined;

  /** What a page says of them; false when it speaks of something else. */
  heard(link: FrameLink, what: string, args: ChannelArguments): boolean {
    if (what === 'early-key') {
      this.keys.push(args[0]);
      clearTimeout(this.lapse);
      this.lapse = setTimeout(() => this.drop(), longestWaitMs).unref();
    } else if (what === 'takes-keys') {
      link.instruct('early-keys', this.keys.splice(0));
    } else return false;
    return true;
  }

  /** What follows belongs to them, also what would not be kept by itself. */
  pageCame(link: FrameLink): void {
    if (this.keys.length) link.instruct('window-comes');
  }

  /** Somebody has pressed something else since. Tells whether there were any. */
  drop(): boolean {
    return this.keys.splice(0).length > 0;
  }
}
