import type { WalkthroughMessage } from '../walkthrough-messages.ts';

/** Marks the elements of the walkthrough's page that the user may use while a guide step shows there. */
export const WALKTHROUGH_TARGET_ATTRIBUTE = 'vorn-walkthrough-target';

/** The `messageType` of window messages by which the guide's own code reaches the desktop. */
export const PENDO_TO_SHELL_MESSAGE_TYPE = 'vorn-guide-message';

/** The action under which a frame passes such a message on. */
export const WALKTHROUGH_RELAY_ACTION = 'walkthrough-relay';

/** The only ones that are passed on. */
export const RELAYED_WALKTHROUGH_MESSAGES: readonly `${WalkthroughMessage}`[] = [
  'walkthrough-pendo-is-ready',
  'walkthrough-pendo-guides-loaded',
  'walkthrough-pendo-guide-error',
  'walkthrough-context-switch',
];
