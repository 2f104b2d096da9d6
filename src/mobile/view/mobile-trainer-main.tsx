/*
 * Puts the device side and the trainer body into one window, with the steps panel in the page's
 * main region. It reads nothing about the session itself and hands down only a fixed tab id and a
 * page title.
 */
import { useIsWalkthroughInProgress } from '../../ui/shell/store-hooks.ts';
import { useText } from '../../ui/shell/texts/use-text.ts';
import { TrainerHeader } from '../../ui/trainer/header/trainer-header.tsx';
import { TrainerStepsPanel } from '../../ui/trainer/panel/trainer-steps-panel.tsx';
import { WalkthroughBanner } from '../../ui/trainer/walkthrough/walkthrough-banner.tsx';
import { WalkthroughCompleted } from '../../ui/trainer/walkthrough/walkthrough-completed.tsx';
import { DeviceSide } from './device-side.tsx';
import styles from './mobile-trainer-main.module.css';

/** The window of a session on a device: its screen, and beside it the steps. */
export function MobileTrainerMain() {
  const text = useText('trainer');
  // While a walkthrough runs, its banner takes the header's place, so the two are never mounted
  // together. The completion notice stands outside this choice and is rendered either way.
  const isInTour = useIsWalkthroughInProgress();
  return (
    <div className={styles.window}>
      <DeviceSide />
      <div className={`trainer-body ${styles.trainer}`}>
        {isInTour ? (
          <WalkthroughBanner />
        ) : (
          <TrainerHeader disableActions={false} pageNameOverride={text('trainer.title')} />
        )}
        <main className={styles.panel}>
          <TrainerStepsPanel currentTabId={0} />
        </main>
      </div>
      <WalkthroughCompleted />
    </div>
  );
}

/**
 * The route imports this module whole, without picking a name, while the tests and samples use the
 * named export.
 */
export default MobileTrainerMain;
