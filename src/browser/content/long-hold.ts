import { PageChange } from './page-change.ts';

/** A hand that is slow has let go by then. */
const longestPressMs = 450;

/** Some buttons want to be held: they do something while somebody holds them, and nothing when they are just pressed. */
export class LongHold {
  private change: PageChange | undefined;
  private readonly timer = setTimeout(() => {
    this.change = new PageChange();
  }, longestPressMs);

  /** Whether the page has answered to the holding. */
  end(): boolean {
    clearTimeout(this.timer);
    return this.change?.end() === true;
  }
}
