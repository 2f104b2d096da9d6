import type { GuideStep } from './guide.ts';

/** Hears when the person leaves the form that a step has opened: what opens it is there again. */
export class OpenedForm {
  private isOpen = false;
  private readonly changes = new MutationObserver(() => this.follow());

  constructor(
    readonly opener: GuideStep,
    private readonly left: () => void,
  ) {
    this.changes.observe(document, { subtree: true, childList: true });
  }

  forget(): void {
    this.changes.disconnect();
  }

  private follow(): void {
    const isThere = document.querySelector(this.opener.anchor) !== null;
    if (!isThere) this.isOpen = true;
    else if (this.isOpen) {
      this.forget();
      this.left();
    }
  }
}
