import type { TestBrowserPort } from './ports.ts';

const refuse = async (): Promise<never> => {
  throw new Error('There is no test browser.');
};

/** For builds and times without a test browser: no step can run, and there is nothing to cut short. */
export const noTestBrowser: TestBrowserPort = {
  runStep: refuse,
  address: async () => '',
  cookies: refuse,
  readFromPage: refuse,
  recordStepWithOpenTabAction: async () => console.error('There is no test browser to open a tab in.'),
  shortCircuitActiveStepsToPauseFaster: async () => {},
  shortCircuitStepRetries: () => {},
  setShortCircuitingOfStepExecution: () => {},
};
