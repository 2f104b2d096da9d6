import { resetActiveMobileTestEnvironment } from '../../../execution/mobile/environment.ts';
import { maybeShutdownTestExecutionContext } from '../../../execution/mobile/run-step.ts';
import { isCloudSessionHeld, terminateHeldSession } from './cloud-session.ts';
import { stopShowingDevice } from './device-state.ts';

/** Ends all that a session on a device has begun. Never fails: a session can always be closed. */
export async function shutdownMobileTrainingSession(): Promise<void> {
  stopShowingDevice();
  const started = performance.now();
  try {
    maybeShutdownTestExecutionContext().then(
      () => {
        const seconds = (performance.now() - started) / 1000;
        console.debug(`Test execution context shutdown has completed after ${seconds} seconds`);
      },
      error => console.error('Error shutting down test execution context', error),
    );
  } catch (error) {
    console.error('Unexpected error shutting down test execution context', error);
  }
  try {
    await resetActiveMobileTestEnvironment(isCloudSessionHeld());
  } catch (error) {
    console.error('Unexpected error resetting active mobile test environment', error);
  }
  terminateHeldSession();
}
