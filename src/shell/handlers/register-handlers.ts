import { answerConfigurationRequests } from './configuration.ts';
import { answerFileRequests } from './files.ts';
import { answerLogIns } from './log-in.ts';
import { answerTrainingRequests } from './training-sessions.ts';
import { answerViewRequests } from './views.ts';
import { answerWebAppRequests } from './web-app-requests.ts';

const groups = [
  answerConfigurationRequests,
  answerFileRequests,
  answerLogIns,
  answerTrainingRequests,
  answerViewRequests,
  answerWebAppRequests,
];

/** Everything that pages may ask of the main process. Once, before the first page loads. */
export function registerHandlers(): void {
  for (const register of groups) register();
}
