/** Main-process events of the guided tour; pages send them over the bridge or inside a relayed message. */
export enum WalkthroughMessage {
  SWITCH_CONTEXT = 'walkthrough-context-switch',
  TEARDOWN_WALKTHROUGH = 'teardown-walkthrough',
  CLEANUP_WALKTHROUGH = 'cleanup-walkthrough',
  CANCEL_WALKTHROUGH = 'cancel-walkthrough',
  WALKTHROUGH_REPLAY_UPDATE = 'walkthrough-replay-update',
  WALKTHROUGH_TRANSITION_UPDATE = 'walkthrough-transition-update',
  WALKTHROUGH_NAVIGATED = 'walkthrough-navigated',
  WALKTHROUGH_COMPLETED = 'walkthrough-completed',
  WALKTHROUGH_PENDO_IS_READY = 'walkthrough-pendo-is-ready',
  WALKTHROUGH_PENDO_GUIDES_LOADED = 'walkthrough-pendo-guides-loaded',
  WALKTHROUGH_PENDO_GUIDES_FAILED = 'walkthrough-pendo-guide-error',
  TRAINER_PENDO_IS_READY = 'trainer-pendo-is-ready',
  TRAINER_PENDO_GUIDES_LOADED = 'trainer-pendo-guides-loaded',
  TRAINER_PENDO_GUIDES_FAILED = 'trainer-pendo-guides-failed',
  ONBOARDING_STATE_UPDATE = 'onboarding-state-update',
  RESTART_WALKTHROUGH = 'restart-walkthrough',
  CACHE_TRAINING_PAYLOAD = 'walkthrough-cache-training-payload',
}

/** What becomes of the test when a guided tour has been completed. */
export enum WalkthroughCompletionActions {
  SAVE_AND_CONTINUE = 'save-and-continue',
  SAVE_AND_CLOSE = 'save-and-close',
  CLOSE_WITHOUT_SAVING = 'close-without-saving',
}

/** Why a guided tour could not begin; any other reason shows the general error. */
export enum WalkthroughFailureComponentVariant {
  /** The agent that shows the guide was not found. */
  PENDO_AGENT = 'pendo-agent',
}
