import { later } from '../../../kit/later.tsx';

/** What the window of a new test does not show yet. */
export const StepList = later(async () => (await import('../steps/step-list.tsx')).StepList);
export const ApiStepDetails = later(
  async () => (await import('../request/api-step-details.tsx')).ApiStepDetails,
);
export const TestGenerationPanel = later(
  async () => (await import('../generation/test-generation-panel.tsx')).TestGenerationPanel,
);
export const TestSettingsDialog = later(
  async () => (await import('./test-settings-dialog.tsx')).TestSettingsDialog,
);
export const FlowSettingsDialog = later(
  async () => (await import('../flows/flow-settings-dialog.tsx')).FlowSettingsDialog,
);

/** For the list of requests and the one that is worked on, which come first. */
export const fetchRequestParts = (): Promise<unknown> =>
  Promise.all([StepList.fetch(), ApiStepDetails.fetch()]);
