/*
 * Gathers the functions for training on a device into one object of the MobileTrainer type, which
 * is how the application reaches them. Building it has effects of its own: three answering
 * functions are called and a callback is left with the desktop for its end. The object holds no
 * state; nearly all its members are the imported functions themselves, some under a shorter name.
 */
import { getActiveMobileTestEnvironment } from '../execution/mobile/environment.ts';
import { parsePageSource } from '../execution/mobile/page-source.ts';
import { desktop } from '../shell/desktop.ts';
import type { MobileTrainer } from '../shell/surroundings.ts';
import { activateSelectionOverlayUI } from '../trainer/store/slices/selections.ts';
import { answerMobileWindow } from './main/gestures/gesture-messages.ts';
import { selectMobileApp } from './main/session/app-file.ts';
import { devicesAreLetGo } from './main/session/cloud-session.ts';
import {
  answerLocalMobileDevicesCheck,
  checkForEmulatorReadiness,
  checkForSimulatorReadiness,
} from './main/session/device-check.ts';
import {
  isMobileTestCloudTrainingPayload,
  isMobileTestLocalTrainingPayload,
} from './main/session/payload.ts';
import { shutdownMobileTrainingSession } from './main/session/shutdown.ts';
import {
  answerNewDevice,
  editMobileTestCloud,
  editMobileTestLocal,
  startCloudTrainingNewMobileTest,
  startLocalTrainingNewMobileTest,
  startMobileSession,
} from './main/session/start-session.ts';
import { getPageSource, type PageSourceAttributesLevel } from './main/source/read-source.ts';
import { answerElementRequests } from './main/source/requests.ts';
import { setMobileElementSelectionState } from './shared/actions.ts';

/** Training on a phone or tablet, for whoever puts the application together. Once, before any window loads. */
export function createMobileTrainer(): MobileTrainer {
  answerElementRequests();
  answerMobileWindow();
  answerNewDevice();
  // The session is shut down first, and devicesAreLetGo is awaited only after that has resolved. A
  // shutdown that rejects would leave the second wait out.
  desktop().beforeEnd(async () => {
    await shutdownMobileTrainingSession();
    await devicesAreLetGo();
  });
  return {
    startSession: startMobileSession,
    closeSession: shutdownMobileTrainingSession,
    isMobileTestLocalTrainingPayload,
    isMobileTestCloudTrainingPayload,
    startLocalTrainingNewMobileTest,
    editMobileTestLocal,
    startCloudTrainingNewMobileTest,
    editMobileTestCloud,
    answerLocalMobileDevicesCheck,
    checkForEmulatorReadiness,
    checkForSimulatorReadiness,
    selectMobileApp,
    activateSelectionOverlayUI,
    setMobileElementSelectionState,
    getActiveMobileTestEnvironment,
    // The parameter has a wider type in the interface, so the cast satisfies the compiler only;
    // the level is not checked when the program runs.
    getPageSource: level => getPageSource(level as PageSourceAttributesLevel),
    parsePageSource,
  };
}
