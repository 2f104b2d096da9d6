import { i18n } from '../texts/i18n.ts';
import type { Guide, GuideAgent, GuideOptions } from './agent.ts';
import { type LocalGuide, localGuides } from './guides.ts';
import styles from './local-agent.module.css';

type Step = LocalGuide['steps'][number];

/** Shows the application's own tours where no guide service is set up. It keeps nothing and tells nobody. */
export class LocalGuideAgent implements GuideAgent {
  readonly location = { setUrl: () => {} };
  private started = false;
  private card: HTMLElement | undefined;

  initialize({ events }: GuideOptions): void {
    this.started = true;
    queueMicrotask(() => {
      events.ready();
      events.guidesLoaded();
    });
  }
  updateOptions(): void {}
  isReady(): boolean {
    return this.started;
  }

  findGuideById(id: string): Guide | undefined {
    const guide = localGuides.find(candidate => candidate.id === id);
    return (
      guide && {
        steps: guide.steps.map((step, at) => ({
          canShow: () => anchorOf(step) !== null,
          show: () => this.show(guide, at),
        })),
      }
    );
  }

  private show(guide: LocalGuide, at: number): void {
    const step = guide.steps[at]!;
    const anchor = anchorOf(step);
    this.card?.remove();
    if (!anchor) return;
    const next = guide.steps.findIndex((other, index) => index > at && anchorOf(other));
    const card = element('div', styles.card);
    card.setAttribute('role', 'dialog');
    card.setAttribute('aria-label', text(step.title));
    const button = element('button', styles.button, text(next < 0 ? 'guide.done' : 'guide.next'));
    button.onclick = () => (next < 0 ? card.remove() : this.show(guide, next));
    card.append(element('strong', '', text(step.title)), element('p', '', text(step.text)), button);
    document.body.append(card);
    place(card, anchor);
    button.focus();
    this.card = card;
  }
}

const text = (key: string) => i18n.t(`trainer:${key}`);
const anchorOf = ({ anchor }: Step) =>
  document.querySelector<HTMLElement>(`[data-pendo-id="${CSS.escape(anchor)}"]`);

function element(name: string, className?: string, content = ''): HTMLElement {
  return Object.assign(document.createElement(name), { className: className ?? '', textContent: content });
}

/** Below the control, or above it where there is no room. */
function place(card: HTMLElement, anchor: HTMLElement): void {
  const target = anchor.getBoundingClientRect();
  const { offsetWidth: width, offsetHeight: height } = card;
  const hasRoomBelow = target.bottom + height + 16 < innerHeight;
  card.style.top = `${Math.max(8, hasRoomBelow ? target.bottom + 8 : target.top - height - 8)}px`;
  card.style.left = `${Math.max(8, Math.min(target.left, innerWidth - width - 8))}px`;
}
