/** What the error reports of every process have in common. */
export const ERROR_REPORTING_OPTIONS = {
  captureIp: 'anonymize',
  captureUncaught: true,
  captureUnhandledRejections: true,
  ignoredMessages: ['cb is not a function'],
  payload: { client: { javascript: { guess_uncaught_frames: true } } },
  autoInstrument: { network: false, log: false, dom: true, navigation: false, connectivity: true },
};

let isRegistered = false;

/** Errors that nobody caught end nothing, but the log tells of them. */
export function registerErrorLogging(): void {
  if (isRegistered) return;
  isRegistered = true;
  if (typeof process === 'object' && process.versions?.node) {
    process.on('uncaughtException', error => console.error('Uncaught Error:', error));
    process.on('unhandledRejection', reason =>
      console.error('Unhandled Promise Rejection:', (reason as Error | undefined)?.message ?? reason),
    );
    return;
  }
  window.addEventListener('error', event => {
    event.preventDefault();
    console.error('Window Error:', event.error ?? event);
  });
  window.addEventListener('unhandledrejection', event => {
    event.preventDefault();
    console.error('Unhandled Promise Rejection:', event.reason);
  });
}
