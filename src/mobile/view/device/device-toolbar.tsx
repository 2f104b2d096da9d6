/*
 * Draws a toolbar from a fixed table that ties each button to a handler's name, an icon and a text
 * key. The handlers passed in decide which buttons exist, so a gesture without a handler has no
 * button.
 */
import { Fragment, memo } from 'react';
import { classNames } from '../../../ui/kit/attributes.ts';
import { TextButton } from '../../../ui/kit/buttons.tsx';
import type { IconName } from '../../../ui/kit/icons.ts';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import styles from './device-toolbar.module.css';
import type { RecordingEventHandlers } from './types.ts';

type Gesture = keyof RecordingEventHandlers;

/**
 * Each inner list is a group, with a rule drawn between groups. A group must not be empty, because
 * its first handler name serves as its React key. The text key is the ending after
 * "trainer.mobile.toolbar.".
 */
const groups: readonly (readonly [handler: Gesture, icon: IconName, textKey: string])[][] = [
  [
    ['onNavigateBackFunc', 'arrow-left', 'back'],
    ['onNavigateHomeFunc', 'home', 'home'],
  ],
  [
    ['onSetOrientationFunc', 'screen_rotation', 'rotate'],
    ['onHideKeyboardFunc', 'keyboard_hide', 'hide.keyboard'],
  ],
  [
    ['onOpenOriginalApp', 'app', 'open.app'],
    ['onReInitAppFunc', 'sync_no_spin', 'restart.app'],
  ],
];

interface DeviceToolbarProps {
  handlers: RecordingEventHandlers;
  disabled: boolean;
  /**
   * Matters to the hide keyboard button alone, which is disabled while no keyboard is shown.
   */
  isKeyboardShown: boolean;
  /** Below the device, not beside it. */
  isRow: boolean;
}

/** What the device can do beside what its screen shows. */
export const DeviceToolbar = memo(function DeviceToolbar({
  handlers,
  disabled,
  isKeyboardShown,
  isRow,
}: DeviceToolbarProps) {
  const text = useText('trainer');
  return (
    <div
      className={classNames(styles.toolbar, isRow && styles.row)}
      role="toolbar"
      aria-label={text('trainer.mobile.toolbar')}
    >
      {groups.map((group, at) => (
        <Fragment key={group[0]![0]}>
          {at > 0 && <hr />}
          {group.map(([name, icon, key]) => {
            // The handlers differ in their parameters, but those in the table are called with
            // none. That is why onClick wraps the call: the click event must not arrive as an
            // argument.
            const run = handlers[name] as (() => void) | undefined;
            const label = text(`trainer.mobile.toolbar.${key}`);
            return (
              run && (
                <TextButton
                  key={name}
                  color="neutral"
                  startIcon={icon}
                  label={label}
                  ariaLabel={label}
                  disabled={disabled || (name === 'onHideKeyboardFunc' && !isKeyboardShown)}
                  className={styles.gesture ?? ''}
                  onClick={() => run()}
                />
              )
            );
          })}
        </Fragment>
      ))}
    </div>
  );
});
