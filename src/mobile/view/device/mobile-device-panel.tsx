import { type ReactNode, useState } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { DeviceToolbar } from './device-toolbar.tsx';
import { EnterTextBar } from './enter-text-bar.tsx';
import styles from './mobile-device-panel.module.css';
import { MobileDeviceStream } from './mobile-device-stream.tsx';
import type { MobileDeviceStreamProps } from './types.ts';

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
  const [textEnterActive, setTextEnterActive] = useState(false);
  const { disableInteractions, recordingEventHandlers, keyboardOverlay } = stream;
  const { onEnterTextEventFunc } = recordingEventHandlers;
  return (
    <div className={styles.place}>
      <div className={classNames(styles.panel, isLandscape && styles.landscape)}>
        <div className={styles.guide}>{guide}</div>
        <div className={styles.device}>
          {placeholder ?? <MobileDeviceStream {...stream} textEnterActive={textEnterActive} />}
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
