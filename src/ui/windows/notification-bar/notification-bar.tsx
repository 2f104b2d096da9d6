/*
 * Names the version that is available, taken from the store, and offers to install it or to put it
 * off. Each button only sends a message to the desktop side and changes nothing here: restarting
 * the app or hiding the bar is left to whoever receives it.
 */
import { RazarevoViewActions, VornUIAppAction } from '../../../shell/channels/local-pages.ts';
import { PrimaryButton, TextButton } from '../../kit/buttons.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useAppSelector } from '../../shell/use-store.ts';
import styles from './notification-bar.module.css';

/** Above the web application in the main window, while there is an update. */
export default function NotificationBar() {
  const text = useText();
  const version = useAppSelector(({ main }) => main.appVersionAvailable);
  const { send } = window.desktopApi;
  return (
    <main className={styles.bar}>
      <p role="status">{text('update.available', { version })}</p>
      <PrimaryButton
        size="small"
        label={text('update.install')}
        onClick={() => send(VornUIAppAction.RESTART_AND_UPDATE_VORN_APP)}
      />
      <TextButton
        size="small"
        label={text('update.later')}
        onClick={() => send(RazarevoViewActions.HIDE_NOTIFICATION_BAR)}
      />
    </main>
  );
}
