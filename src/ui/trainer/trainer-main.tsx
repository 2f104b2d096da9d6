import { useState } from 'react';
import { classNames } from '../kit/attributes.ts';
import { WindowName } from '../kit/window-name.tsx';
import { useIsWalkthroughInProgress } from '../shell/store-hooks.ts';
import { LoginEnded } from './closing/login-ended.tsx';
import { TrainerHeader } from './header/trainer-header.tsx';
import { FormMessage } from './panel/form-message.tsx';
import { TrainerStepsPanel } from './panel/trainer-steps-panel.tsx';
import styles from './trainer-main.module.css';
import { WalkthroughBanner } from './walkthrough/walkthrough-banner.tsx';
import { WalkthroughCompleted } from './walkthrough/walkthrough-completed.tsx';

/** What the window was opened with; any value counts. */
function readOptions() {
  const query = new URLSearchParams(location.search);
  return { hasPage: Boolean(query.get('page')), hidesHeader: Boolean(query.get('disableControlBar')) };
}

/** The narrow window beside the test browser, and the windows that show a single form of it. */
export function TrainerMain() {
  const [{ hasPage, hidesHeader }] = useState(readOptions);
  // Other windows of the session have no part in a guided tour.
  const isInTour = useIsWalkthroughInProgress() && !hasPage;
  return (
    <div className={classNames('trainer-body overflowHidden', styles.body)}>
      <div className="trainer-header">
        {isInTour ? <WalkthroughBanner /> : !hidesHeader && <TrainerHeader disableActions={hasPage} />}
      </div>
      {!hasPage && <FormMessage />}
      <main className={styles.panel}>
        {!isInTour && hidesHeader && <WindowName />}
        <TrainerStepsPanel currentTabId={0} />
      </main>
      {!hasPage && <WalkthroughCompleted />}
      <LoginEnded />
    </div>
  );
}

export default TrainerMain;
