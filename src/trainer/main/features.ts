import { answerAiRequests } from '../ai/requests.ts';
import { answerEmailRequests } from '../editing/emails.ts';
import { answerSavedForms } from '../editing/saved-forms.ts';
import { answerSelectionRequests } from '../editing/selections.ts';
import { answerServiceRecordRequests } from '../editing/service-records.ts';
import { answerSnippetRequests } from '../editing/snippets.ts';
import { answerFileRequests } from '../files/requests.ts';
import { answerHttpRequests } from '../http/run-request-step.ts';
import { answerPdfRequests } from '../pdf/pdf-testing.ts';
import { answerRecordingRequests } from '../recording/page-events.ts';
import { answerNewSteps } from '../recording/run-new-step.ts';
import { answerReplayRequests } from '../replay/requests.ts';
import { answerSaveRequests } from '../save/requests.ts';
import { answerRecordingToggles } from '../session/active-training.ts';
import { answerConfigurationRequests } from '../session/session-configuration.ts';
import { answerSupplementalDataRequests } from '../session/supplemental-data.ts';
import { answerApplicationRequests } from './application-requests.ts';
import { answerPages } from './page-requests.ts';

/**
 * What each feature does when the main process starts: it registers its background requests and the page
 * messages that it answers. Called once, in this order, before any window loads.
 */
export const features: (() => void)[] = [
  answerPages,
  answerApplicationRequests,
  answerRecordingToggles,
  answerRecordingRequests,
  answerSupplementalDataRequests,
  answerConfigurationRequests,
  answerSavedForms,
  answerSnippetRequests,
  answerEmailRequests,
  answerSelectionRequests,
  answerServiceRecordRequests,
  answerReplayRequests,
  answerNewSteps,
  answerHttpRequests,
  answerSaveRequests,
  answerFileRequests,
  answerPdfRequests,
  answerAiRequests,
];
