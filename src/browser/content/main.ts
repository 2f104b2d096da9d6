import { CoreTrainerApis } from '../../trainer/store/apis/standalone-app-apis.ts';
import { chosenFiles } from './chosen-files.ts';
import './globals.ts';
import { initializeContentScript } from './initialize.ts';
import { sendPending } from './records/record-message.ts';

if (window.__vorn) throw new Error('Script already loaded');
window.__vorn = { CoreTrainerApis, chosenFiles, sendPending };
initializeContentScript();
