import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { chosenFiles } from './chosen-files.ts';
import './globals.ts';
import { initializeContentScript } from './initialize.ts';
import { sendPending } from './records/record-message.ts';

if (window.__vorn) throw new Error('Script already loaded');
window.__vorn = { CoreTrainerApis, chosenFiles, sendPending };
initializeContentScript();
// Whoever goes back may find the same document, which has slept through all that has been told since.
window.addEventListener('pageshow', ({ persisted }) => {
  if (persisted) initializeContentScript();
});
