import { useEffect, useState } from 'react';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { BaseButton } from '../../kit/buttons.tsx';
import logo from '../../shell/logo.svg';
import { useIsWalkthroughInProgress, useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { EndWalkthrough } from './end-walkthrough.tsx';
import styles from './walkthrough-banner.module.css';
import { WalkthroughCover } from './walkthrough-cover.tsx';

/** In place of the trainer's heading while a guided tour leads through it. */
export function WalkthroughBanner() {
  const text = useText('trainer');
  const isInProgress = useIsWalkthroughInProgress();
  const isMobile = isMobileTrainingSession(useTrainingSessionTestType());
  const [isAsked, setAsked] = useState(false);
  useBlockedKeys(isInProgress);
  if (!isInProgress) return null;
  return (
    <>
      <header className={`walkthrough-banner ${styles.banner}`}>
        <h1>
          <img src={logo} alt={text('trainer.logo')} className="title-logo" /> {text('trainer.title')}
        </h1>
        <BaseButton
          variant="text"
          size="small"
          label={text('trainer.walkthrough.close')}
          endIcon="cancel"
          tooltip={text('trainer.walkthrough.close.tooltip')}
          tooltipPlacement="bottom"
          data={{ testid: 'walkthrough-close' }}
          onClick={() => setAsked(true)}
        />
      </header>
      {!isMobile && <WalkthroughCover />}
      {isAsked && <EndWalkthrough onResume={() => setAsked(false)} />}
    </>
  );
}

/** Whoever is led by a guide leaves its path by these keys without meaning to. In a dialog they lead nowhere else. */
function useBlockedKeys(isInProgress: boolean): void {
  useEffect(() => {
    if (!isInProgress) return;
    const block = (event: KeyboardEvent) => {
      const isInDialog = (event.target as Element).closest?.('[role=dialog]') != null;
      if (!event.ctrlKey && !event.metaKey && (event.key !== 'Tab' || isInDialog)) return;
      event.preventDefault();
      event.stopPropagation();
    };
    document.addEventListener('keydown', block, true);
    return () => document.removeEventListener('keydown', block, true);
  }, [isInProgress]);
}
