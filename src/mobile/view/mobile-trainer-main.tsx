import { useText } from '../../ui/shell/texts/use-text.ts';
import { TrainerHeader } from '../../ui/trainer/header/trainer-header.tsx';
import { TrainerStepsPanel } from '../../ui/trainer/panel/trainer-steps-panel.tsx';
import { DeviceSide } from './device-side.tsx';
import styles from './mobile-trainer-main.module.css';

/** The window of a session on a device: its screen, and beside it the steps. */
export function MobileTrainerMain() {
  const text = useText('trainer');
  return (
    <div className={styles.window}>
      <DeviceSide />
      <div className={`trainer-body ${styles.trainer}`}>
        <TrainerHeader disableActions={false} pageNameOverride={text('trainer.title')} />
        <main className={styles.panel}>
          <TrainerStepsPanel currentTabId={0} />
        </main>
      </div>
    </div>
  );
}

export default MobileTrainerMain;
