import { TrainerMessageToUiAction } from '../../shell/channels/web-application.ts';
import { getVornAppView } from '../../shell/main/state.ts';
import { emitCustomEventToVornApp } from '../../shell/main/web-app-messages.ts';
import type { SavedValues } from '../editor-window/contract.ts';

/** The web application shows the test, and the plan that it was added to, as they are now. */
export function refreshWebApplication(...[test, branchName, plan]: SavedValues): void {
  const view = getVornAppView();
  // The main window can be closed before the editor; then there is nothing to refresh.
  if (!view) return;
  emitCustomEventToVornApp(view, {
    action: TrainerMessageToUiAction.TRAINER_SAVE_REFRESH,
    organizationId: test.organization_id,
    journeyVariantId: test.invariant_id,
    branchName,
    ...(plan?.id && { planId: plan.id }),
  });
}
