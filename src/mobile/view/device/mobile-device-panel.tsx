/*
 * Lays out the device's screen or its placeholder, the guide, the toolbar and the text bar, and
 * keeps typed text in step with the other gestures. Text waits in EnterTextBar until it is sent.
 * The handlers given to the screen and the toolbar are wrapped, so that they first deliver that
 * text through the typedText ref.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { DeviceToolbar } from './device-toolbar.tsx';
import { EnterTextBar, type TypedText } from './enter-text-bar.tsx';
import styles from './mobile-device-panel.module.css';
import { MobileDeviceStream } from './mobile-device-stream.tsx';
import type { MobileDeviceStreamProps, RecordingEventHandlers } from './types.ts';

interface MobileDevicePanelProps extends Omit<MobileDeviceStreamProps, 'textEnterActive'> {
  hideEnterTextBar: boolean;
  isSecureFieldActive: boolean;
  /** The device can't be used yet, or no longer: this stands in its frame. */
  placeholder?: ReactNode;
  /** Beside the device. */
  guide?: ReactNode;
  isLandscape: boolean;
}

/** The device with all that can be done to it. */
export function MobileDevicePanel({
  hideEnterTextBar,
  isSecureFieldActive,
  placeholder,
  guide,
  isLandscape,
  ...stream
}: MobileDevicePanelProps) {
  // Set by the text bar on focus and blur. The screen reads it so as not to take the focus from
  // someone typing.
  const [textEnterActive, setTextEnterActive] = useState(false);
  const { disableInteractions, keyboardOverlay } = stream;
  // Taken from the unwrapped handlers on purpose. A wrapped one would call deliver, which sends
  // the text through this handler again, without end.
  const { onEnterTextEventFunc } = stream.recordingEventHandlers;
  // Null while the text bar is not rendered; then there is nothing to deliver.
  const typedText = useRef<TypedText>(null);
  // The ref is read when a gesture happens, not here, so the memoized handlers reach the current
  // bar.
  const recordingEventHandlers = useMemo(
    () => afterText(stream.recordingEventHandlers, () => typedText.current?.deliver()),
    [stream.recordingEventHandlers],
  );
  return (
    <div className={styles.place}>
      <div className={classNames(styles.panel, isLandscape && styles.landscape)}>
        <div className={styles.guide}>{guide}</div>
        <div className={styles.device}>
          {placeholder ?? <MobileDeviceStream {...stream} {...{ recordingEventHandlers, textEnterActive }} />}
        </div>
        <div className={styles.toolbar}>
          <DeviceToolbar
            handlers={recordingEventHandlers}
            disabled={disableInteractions}
            isKeyboardShown={keyboardOverlay?.isShown ?? false}
            isRow={isLandscape}
          />
        </div>
        <div className={styles.entry}>
          {onEnterTextEventFunc && !hideEnterTextBar && !disableInteractions && (
            <EnterTextBar
              ref={typedText}
              isSecureFieldActive={isSecureFieldActive}
              isAwaited={keyboardOverlay?.isShown ?? false}
              onEnterText={onEnterTextEventFunc}
              onActiveChange={setTextEnterActive}
            />
          )}
        </div>
      </div>
    </div>
  );
}

/** Whoever types into a field and goes on to the next thing means the text to be there. */
const afterText = (handlers: RecordingEventHandlers, deliver: () => void): RecordingEventHandlers =>
  Object.fromEntries(
    Object.entries(handlers).map(([name, handle]) => [
      name,
      (...given: unknown[]) => {
        // Must come before the gesture, which may move the focus on the device. With "abc" typed
        // and a tap on the next field, the text goes out first and the tap second.
        deliver();
        return (handle as (...given: unknown[]) => unknown)(...given);
      },
    ]),
  );
