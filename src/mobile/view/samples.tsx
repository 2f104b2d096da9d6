/*
 * Shows the real device window once for each of a set of named situations, with no device behind
 * it. A situation is just a list of store actions: each sample opens its own session store,
 * replays the list on it and renders the window over the result. The screenshot comes from a
 * replaced desktop listener, which is shared by the whole page.
 */
import { useMemo } from 'react';
import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import type { StoreAction } from '../../trainer/store/action.ts';
import { updateTrainingSession } from '../../trainer/store/slices/training.ts';
import { Sample } from '../../ui/kit/gallery/gallery.tsx';
import { openSession } from '../../ui/trainer/sample-sessions.ts';
import * as actions from '../shared/actions.ts';
import { MobileTrainingMessageTypes } from '../shared/messages.ts';
import {
  MOBILE_SCREENSHOT_UPDATE_MESSAGE,
  MobileTrainingAlertType,
  Orientation,
  OverlayHighlightType,
} from '../shared/vocabulary.ts';
import { MobileTrainerMain } from './mobile-trainer-main.tsx';
import { drawSampleScreen, samplePageSource } from './sample-screen.ts';

/**
 * In milliseconds, for the session end times below.
 */
const minute = 60_000;
const pageSource = { pageSourceString: '', pageSourceElementsMap: samplePageSource };

/**
 * Evaluated once, when the module loads: the 24 minutes run from then, not from the moment a
 * sample is shown.
 */
const connected = [
  actions.setMobileDeviceDetails({ platformName: 'Android', pixelRatio: 1 }),
  actions.setMobileOrientation(Orientation.Portrait),
  actions.setMobileDeviceConnectionState('connected'),
  actions.updateMobileCloudTrainingSession('session', Date.now() + 24 * minute, true),
];

/**
 * The key is both the title and the React key. Actions are replayed in order, so one after the
 * connected list overrides it: the session that is nearly over first gets 24 minutes, then 1.75,
 * which is 105,000 ms.
 */
const situations: Record<string, readonly StoreAction[]> = {
  'The device starts': [
    actions.setMobileDeviceConnectionState('connecting'),
    actions.setMobileInitializationInfo('trainer.mobile.initialize.installing.app', 70),
  ],
  Training: connected,
  'An element is picked': [...connected, actions.setMobileElementSelectionState(true, '', '', pageSource)],
  'Its keyboard is up': [...connected, actions.setMobileKeyboardState(true, undefined, true)],
  'An area is drawn': [
    ...connected,
    actions.setMobileElementSelectionState(true, '', '', {
      overlayHighlightType: OverlayHighlightType.Visual,
    }),
    actions.setMobileTrainingAlertType(MobileTrainingAlertType.GetPageSourceTimeout),
  ],
  'The device is busy': [
    ...connected,
    actions.stepInfoCaptureStartMessage(
      { overlayTextKey: 'trainer.mobile.overlay.relaunching.text', showSpinner: true },
      MobileTrainingMessageTypes.REINITIALIZE_APP,
    ),
  ],
  'The session is nearly over': [
    ...connected,
    actions.updateMobileCloudTrainingSession('session', Date.now() + 1.75 * minute, true),
  ],
  'The device has gone': [...connected, actions.setMobileDeviceConnectionState('lost')],
};

/** The window of a session on a device, in the situations that people see. */
export default function MobileTrainer() {
  // Each situation gets a store of its own, so using one window leaves the state of the others
  // alone.
  return Object.entries(situations).map(([title, happened]) => (
    <Sample key={title} title={title}>
      <Session happened={happened} />
    </Sample>
  ));
}

/**
 * Takes the actions that lead to a situation and shows the window in that state.
 */
function Session({ happened }: { happened: readonly StoreAction[] }) {
  // The lists are module constants, so their identity holds and a re-render keeps the store along
  // with whatever was done in it. A list built during render would start the session afresh each
  // time.
  const store = useMemo(() => {
    const screen = drawSampleScreen();
    // Done while rendering, before the window below mounts and subscribes. Only the listener is
    // replaced and the rest of the desktop API is kept. The object is global, so the last session
    // to render sets it for all, which works because each one delivers the same drawing.
    window.desktopApi = {
      ...window.desktopApi,
      on: (channel, listener) => {
        if (channel === MOBILE_SCREENSHOT_UPDATE_MESSAGE) listener({ base64Screenshot: screen });
      },
    };
    const opened = openSession([['echo("Log in")']]);
    // The session is made a mobile one, with a phone and a cloud location, before the situation's
    // own actions, which can then change any of it.
    opened.dispatch(updateTrainingSession({ type: 'mobile' }));
    opened.dispatch(actions.setMobileTrainingInfo({ device_name: 'Sample phone', is_cloud_training: true }));
    for (const action of happened) opened.dispatch(action);
    return opened;
  }, [happened]);
  // A fixed frame stands in for the desktop window, so that all situations are seen at the same
  // size.
  return (
    <div
      style={{
        width: 1180,
        height: 820,
        border: '1px solid var(--line)',
      }}
    >
      <Provider store={store as never}>
        <Routes location="/mobileTrainer">
          <Route path="/mobileTrainer/*" element={<MobileTrainerMain />} />
        </Routes>
      </Provider>
    </div>
  );
}
