/*
 * Draws the main area of the trainer and picks what fills it. A ref held by the outer component
 * outlives the step screen, so the list's last place is still known after another screen has stood
 * there. The step screen reads its rows and flags from the store and chooses between notice,
 * loading message, list and zero state. Search bar and list are siblings: they share one list
 * handle, and the hit found by the bar travels through local state to a provider around the list.
 * The toolbars get callbacks from the input container and the focus helper defined here.
 */
import { type RefObject, useRef, useState } from 'react';
import type { VirtuosoHandle } from 'react-virtuoso';
import type { StepIndex } from '../../../model/steps/index.ts';
import { INPUT_DIV_ID } from '../../../trainer/store/actions/step-list.ts';
import { getRootPath } from '../../../trainer/store/navigation.ts';
import { closeAndResetTraining } from '../../../trainer/store/requests/saving.ts';
import { getPresentRecordingState, saveShouldBeDisabled } from '../../../trainer/store/selectors.ts';
import { Loading } from '../../kit/loading.tsx';
import { PathNotFound } from '../../shell/path-not-found.tsx';
import { Screens } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { SessionLostNotice } from '../closing/session-lost-notice.tsx';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { SharedStepsQuestion } from '../flows/shared-steps-question.tsx';
import { CurrentResult } from '../search/current-result.ts';
import { StepSearchBar } from '../search/step-search-bar.tsx';
import { CursorStatus } from '../steps/cursor-status.tsx';
import { type ListPlace, StepList, useStepRows } from '../steps/step-list.tsx';
import { ActionToolbar } from '../toolbars/action-toolbar.tsx';
import { BulkActionToolbarContainer } from '../toolbars/bulk-action-toolbar.tsx';
import { ReplayToolbar } from '../toolbars/replay-toolbar.tsx';
import { StepGenerationBar } from '../toolbars/step-generation-bar.tsx';
import { TrainerButtonFooter } from '../toolbars/trainer-button-footer.tsx';
import { BranchSwitchWarning } from './branch-switch-warning.tsx';
import { RunMessage } from './run-message.tsx';
import { TrainerInputContainer } from './trainer-input-container.tsx';
import styles from './trainer-steps-panel.module.css';
import { TrainerZeroState } from './trainer-zero-state.tsx';

/** The body of the trainer window: the step list with its bars, or the form that the path names. */
export function TrainerStepsPanel(_: { currentTabId: number }) {
  // Kept here and not in StepsScreen, whose own refs would be gone once a form replaces it.
  const lastPlace = useRef<ListPlace>(undefined);
  return (
    <TrainerErrorBoundary>
      <Screens
        within="trainer"
        index={<StepsScreen lastPlace={lastPlace} />}
        notFound={<PathNotFound backPath={getRootPath()} />}
      />
    </TrainerErrorBoundary>
  );
}

/** A button that is disabled in the middle of its use takes the keyboard with it. */
function catchLostFocus(): void {
  // Depending on the browser, focus on a button that becomes disabled either stays on it or falls
  // back to the body, so both cases are looked for.
  const { activeElement } = document;
  const isLost = !activeElement || activeElement === document.body || activeElement.matches(':disabled');
  // Focus on a working control is left where it is; otherwise a replay that starts or stops could
  // pull the user out of a field.
  if (!isLost) return;
  // In a window that has just opened, nobody has asked yet where the keyboard is.
  const isNew = !navigator.userActivation.hasBeenActive;
  // Without the input element nothing happens. The scroll position stays, and the focus ring is
  // suppressed only in a window without any user activation yet; in other cases the browser
  // decides about the ring.
  document
    .getElementById(INPUT_DIV_ID)
    ?.focus({ preventScroll: true, ...(isNew && { focusVisible: false }) });
}

/**
 * The hooks and selectors all run before the first return. The place comes in as a ref, so writing
 * to it does not render this screen again.
 */
function StepsScreen({ lastPlace }: { lastPlace: RefObject<ListPlace | undefined> }) {
  const dispatch = useAppDispatch();
  const { rows } = useStepRows();
  // Handed to both the list and the search bar, which lets the bar act on a list that it does not
  // render. It is null while no list is mounted.
  const list = useRef<VirtuosoHandle>(null);
  // Undefined until the search bar reports a hit.
  const [found, setFound] = useState<StepIndex>();
  const isSearching = useAppSelector(state => state.training.searchStepsTableState.showSearchBar);
  const hasSelection = useAppSelector(
    state => getPresentRecordingState(state).bulkEditSteps.selectedCount > 0,
  );
  const isSaveDisabled = useAppSelector(saveShouldBeDisabled);
  const isGenerated = useAppSelector(({ testGeneration }) => testGeneration.status !== 'not_started');
  const switchedTo = useAppSelector(({ branches }) => branches.isSwitching);
  const text = useText('trainer');
  const isUnreadable = useAppSelector(state => getPresentRecordingState(state).zerezuzezoLoadFailed);
  // Must stay below the hooks: React needs the same hooks in each render, and this flag can change
  // between two of them.
  if (isUnreadable) {
    return <SessionLostNotice zerezuzezoLoadFailed onOk={() => void dispatch(closeAndResetTraining())} />;
  }
  // The switch of a branch is tested before the rows, so an empty list during a switch shows the
  // loading message and not the zero state. The line about the keys depends on the rows alone and
  // can therefore stand below the loading message.
  return (
    <TrainerInputContainer>
      {({ onClose, onResetResponse }) => (
        <>
          <ReplayToolbar maintainFocus={catchLostFocus} />
          {isSearching && <StepSearchBar rows={rows} list={list} onCurrentResult={setFound} />}
          {switchedTo ? (
            <div className={styles.noList}>
              <Loading message={text('branch.switch.running')} />
            </div>
          ) : rows.length ? (
            <CurrentResult value={found}>
              <StepList rows={rows} handle={list} lastPlace={lastPlace} />
              <CursorStatus rows={rows} />
            </CurrentResult>
          ) : (
            <TrainerZeroState />
          )}
          {rows.length > 0 && (
            <p aria-hidden className={styles.keys}>
              {text('trainer.keys')}
            </p>
          )}
          <RunMessage rows={rows} onClose={onResetResponse} />
          {isGenerated && <StepGenerationBar />}
          {hasSelection ? <BulkActionToolbarContainer /> : <ActionToolbar />}
          <TrainerButtonFooter onCancel={onClose} saveDisabled={isSaveDisabled} />
          <BranchSwitchWarning />
          <SharedStepsQuestion />
        </>
      )}
    </TrainerInputContainer>
  );
}
