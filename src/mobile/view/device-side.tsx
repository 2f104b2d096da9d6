/*
 * Joins the mobile training state from the store, the live picture and the session's clock into
 * the view of one device. DeviceSide decides what stands in the device's frame: the screen itself,
 * a loading placeholder or the notice of a lost device. State goes down as props to
 * MobileDevicePanel, and what the person does comes back through the handlers that deviceGestures
 * builds around dispatch. The end of the session takes its own way: the countdown in SessionHeader
 * reports it through onOver into the isOver state of DeviceSide, which then treats a device that
 * is still connected as lost.
 */
import { memo, useMemo, useState } from 'react';
import { cancelMobileStep } from '../../trainer/store/actions/mobile.ts';
import { isReplayActive } from '../../trainer/store/selectors.ts';
import { cancelSelection } from '../../trainer/store/slices/selections.ts';
import { Icon } from '../../ui/kit/icon.tsx';
import { useNotice } from '../../ui/kit/notices.tsx';
import { useAppDispatch, useAppSelector } from '../../ui/shell/store-hooks.ts';
import { useText } from '../../ui/shell/texts/use-text.ts';
import { setMobileTrainingAlertType, stepInfoCaptureEndMessage } from '../shared/actions.ts';
import type { PageSourceElement } from '../shared/page-source.ts';
import type { StepInfoCaptureEntry } from '../shared/state.ts';
import {
  CaptureFindInfoTimeoutAction,
  MobileTrainingAlertType,
  Orientation,
  OverlayHighlightType,
  TrainingSessionLocation,
} from '../shared/vocabulary.ts';
import { MobileDevicePanel } from './device/mobile-device-panel.tsx';
import { deviceGestures } from './device-gestures.ts';
import styles from './device-side.module.css';
import { ElementSelectGuide } from './session/element-select-guide.tsx';
import { LostDevice } from './session/lost-device.tsx';
import { MobileLoadingPlaceholder } from './session/mobile-loading-placeholder.tsx';
import { MobileTrainingAlert } from './session/mobile-training-alert.tsx';
import notes from './session/notes.module.css';
import { nearEndMs, SessionCountdown, useTimeRemaining } from './session/session-countdown.tsx';
import header from './session/session-header.module.css';
import { useExtendCloudSession } from './session/use-extend-cloud-session.ts';
import { useDeviceImage } from './use-device-image.ts';

/**
 * Selects the whole mobile state, so a component that calls this is drawn anew on a change to any
 * part of it.
 */
const useMobileState = () => useAppSelector(state => state.training.mobile);

/** The device's screen with everything around it. A new picture, several a second, draws the screen alone anew. */
export function DeviceSide() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const deviceImage = useDeviceImage();
  const isReplaying = useAppSelector(isReplayActive);
  // Written by SessionHeader alone. The state setter keeps its identity, so handing it down does
  // not defeat the memo there.
  const [isOver, setOver] = useState(false);
  const mobile = useMobileState();
  const { connection, deviceDetails, elementSelection, keyboard, stepInfoCapture, initialization } = mobile;
  const { isSelecting, overlayHighlightType, element, pageSourceElementsMap } = elementSelection;
  const foundArea = useAppSelector(({ training }) => training.visualSelection.testResult?.area);
  // One object for as long as dispatch stays the same. The panel memoizes its wrapped handlers on
  // this identity, and the memoized toolbar depends on those, so a fresh object per picture would
  // draw the toolbar anew each time.
  const gestures = useMemo(() => deviceGestures(dispatch), [dispatch]);
  // The store holds the chosen element as a JSON string. It is parsed once per string, and without
  // one there is no selected element.
  const selectedElement = useMemo<PageSourceElement | undefined>(
    () => (element ? JSON.parse(element) : undefined),
    [element],
  );
  // Without training info the session counts as local.
  const location = mobile.trainingInfo?.is_cloud_training
    ? TrainingSessionLocation.Cloud
    : TrainingSessionLocation.Local;

  // Time that has run out counts only while the device is connected. In other states before a
  // loss, such as a connection still being made, the loading placeholder stays.
  const isLost = connection === 'lost' || (isOver && connection === 'connected');
  // A connection alone is not enough: there must be a picture to show as well.
  const isReady = connection === 'connected' && deviceImage !== '';
  const isVisual = overlayHighlightType === OverlayHighlightType.Visual;
  // The loss is asked first, because a device whose time is over can still be connected and have a
  // picture, and so be ready too. When this ends up undefined, the panel shows the live screen.
  const placeholder = isLost ? (
    <LostDevice isExpired={isOver} />
  ) : isReady ? undefined : (
    <MobileLoadingPlaceholder
      location={location}
      messageKey={initialization?.messageKey}
      platform={deviceDetails?.platformName.toLowerCase()}
      progress={initialization?.progress ?? 0}
      placeholderImageType={mobile.placeholderImage}
    />
  );

  // Ends the message of the covered step and drops the selection, then raises the page source
  // timeout alert. The mobile step itself is cancelled only if the entry asks for CancelForm; with
  // another dismissAction the form stays.
  const dismiss = ({ triggeringType, dismissAction }: StepInfoCaptureEntry) => {
    dispatch(stepInfoCaptureEndMessage(triggeringType));
    if (dismissAction === CaptureFindInfoTimeoutAction.CancelForm) dispatch(cancelMobileStep(''));
    dispatch(cancelSelection());
    dispatch(setMobileTrainingAlertType(MobileTrainingAlertType.GetPageSourceTimeout));
  };
  // Selecting has two forms. For a visual selection a drag draws a box and no element boxes
  // appear; for the other highlight types the element boxes appear and a drag does nothing.
  // Outside a selection a drag scrolls. Of the capture steps the last one is the overlay, and an
  // empty list gives none.
  return (
    <section className={styles.side} aria-label={text('trainer.mobile.device')}>
      <SessionHeader location={location} onOver={setOver} />
      <MobileTrainingAlert />
      <MobileDevicePanel
        {...{ deviceImage, placeholder, selectedElement }}
        foundArea={foundArea}
        deviceInfo={deviceDetails}
        pageSource={pageSourceElementsMap}
        drawHighlightBox={isSelecting && !isVisual}
        highlightType={overlayHighlightType}
        showsOutOfBounds={mobile.showHighlightingForOutOfBoundElements}
        gestureDragMode={isSelecting ? (isVisual ? 'box' : 'none') : 'scroll'}
        disableInteractions={!isReady || isLost || isReplaying}
        recordingEventHandlers={gestures}
        keyboardOverlay={keyboard}
        windowSize={mobile.windowSize}
        overlay={stepInfoCapture.steps.at(-1)}
        onDismissOverlay={dismiss}
        hideEnterTextBar={isSelecting}
        isSecureFieldActive={keyboard.isSecure ?? false}
        isLandscape={mobile.orientation === Orientation.Landscape}
        guide={isSelecting ? <ElementSelectGuide highlightType={overlayHighlightType} /> : <SaveSoon />}
      />
    </section>
  );
}

/** Which device it is, and how long it stays. */
const SessionHeader = memo(function SessionHeader({
  location,
  onOver,
}: {
  location: TrainingSessionLocation;
  /**
   * Told whether the session's time is over. It should keep its identity between renders, or the
   * memo has no effect.
   */
  onOver: (isOver: boolean) => void;
}) {
  const text = useText('trainer');
  const notify = useNotice();
  const extend = useExtendCloudSession(message => notify(message, { kind: 'error' }));
  // The countdown below needs a known end time and goes away once the connection is lost. It stays
  // when the time is over but the device is still connected.
  const { connection, trainingInfo, sessionExpirationTime, sessionCanBeExtended = false } = useMobileState();
  return (
    <header className={header.header}>
      <Icon name="smart_phone" ariaLabel="" />
      <h1>{trainingInfo?.device_name ?? text('trainer.mobile.device')}</h1>
      <span className={header.place}>{text(`trainer.mobile.location.${location}`)}</span>
      {sessionExpirationTime !== undefined && connection !== 'lost' && (
        <SessionCountdown
          endTime={sessionExpirationTime}
          countdownOverFunc={onOver}
          extendTrainingSessionFunc={() => void extend()}
          sessionCanBeExtended={sessionCanBeExtended}
        />
      )}
    </header>
  );
});

/**
 * A component of its own, so that updates of the remaining time draw this note anew and not the
 * whole device side.
 */
function SaveSoon() {
  const text = useText('trainer');
  const remaining = useTimeRemaining(useMobileState().sessionExpirationTime);
  // Shows the note from exactly nearEndMs down to just above zero. An unknown end shows nothing,
  // and at zero the warning would come too late.
  if (remaining === undefined || remaining === 0 || remaining > nearEndMs) return null;
  return (
    <section className={notes.note} role="status">
      <h2>{text('trainer.mobile.session.near.end.title')}</h2>
      <p className={notes.plain}>{text('trainer.mobile.session.near.end.text')}</p>
    </section>
  );
}
