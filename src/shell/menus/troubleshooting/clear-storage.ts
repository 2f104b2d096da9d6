import { RollbarUtil } from '../../../model/page/reporting.ts';
import {
  createLoadingAnimation,
  destroyLoadingAnimation,
  updateLoadingAnimationText,
} from '../../main/loading-window.ts';
import { getMainWindow, getVornAppView } from '../../main/state.ts';
import { TrackableEvent, trackEvent } from '../../reporting/analytics.ts';
import { translate } from '../../texts/translate.ts';
import { reasonOf, showErrorMessageBoxToUser } from '../../windows/dialogs.ts';
import { reloadAllViews } from '../views.ts';

/** Forgets what the pages of the main window have stored; settings and the log-in stay. */
export async function clearCacheAndStorage(): Promise<void> {
  const text = translate('common:trouble.clearing');
  try {
    await createLoadingAnimation(text);
    const view = getVornAppView();
    if (view) {
      await view.page.session.clearCache();
      console.log('Cleared vorn app view cache');
      await updateLoadingAnimationText(`${text} .`);
      await view.page.session.clearStorage();
      console.log('Cleared vorn app storage data');
      await updateLoadingAnimationText(`${text} . .`);
    }
    const window = getMainWindow();
    if (window) {
      await window.page.session.clearCache();
      console.log('Cleared vorn main window cache');
      await updateLoadingAnimationText(`${text} . . .`);
      await window.page.session.clearStorage();
      console.log('Cleared vorn main window data');
      await updateLoadingAnimationText(translate('common:trouble.reloading'));
      reloadAllViews();
    }
    trackEvent(TrackableEvent.TroubleShootingMenu, { menuItem: 'Clear session cache/storage' });
  } catch (error) {
    RollbarUtil.error('Error clearing session cache and storage', error);
    showErrorMessageBoxToUser(translate('common:trouble.clear.failed'), reasonOf(error));
  } finally {
    destroyLoadingAnimation();
  }
}
