/*
 * Shows the warning dialog with the time left in the person's language, waits for the answer,
 * starts a log-in if one is wanted, and records the choice.
 */
import { desktop } from '../desktop.ts';
import { TrackableEvent, trackEvent } from '../reporting/analytics.ts';
import { getLanguage } from '../settings/settings.ts';
import { translate } from '../texts/translate.ts';
import { readableTime } from './session-times.ts';

/** Tells that the session ends soon, and offers to log in again. */
export async function warnOfExpiry(secondsLeft: number, logIn: () => void): Promise<void> {
  const button = await desktop().messageBox({
    type: 'warning',
    title: translate('login:expiring.title'),
    message: translate('login:expiring.message'),
    detail: translate('login:expiring.detail', { timeLeft: readableTime(secondsLeft, getLanguage()) }),
    buttons: [translate('login:expiring.login'), translate('login:expiring.dismiss')],
    cancelId: 1,
  });
  // 0 is the place of the log-in button in `buttons`, so the two must change together; other
  // answers count as dismissal.
  const isLoginWanted = button === 0;
  if (isLoginWanted) logIn();
  trackEvent(TrackableEvent.AuthExpireWarningShown, {
    actionTaken: isLoginWanted ? 'authenticate' : 'dismiss',
  });
}
