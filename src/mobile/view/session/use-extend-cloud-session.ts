import type { MobileTrainingSessionExtensionResult } from '../../../api/models/index.ts';
import { getApiWrapper } from '../../../ui/shell/api-wrapper.ts';
import { useAppDispatch, useAppSelector } from '../../../ui/shell/store-hooks.ts';
import { type Text, useText } from '../../../ui/shell/texts/use-text.ts';
import { updateMobileCloudTrainingSession } from '../../shared/actions.ts';

const reasons: Readonly<Record<string, string>> = {
  expired: 'trainer.mobile.session.expired.label',
  too_early: 'trainer.mobile.session.extend.error.too.early',
  max_session_length_exceeded: 'trainer.mobile.session.extend.error.max.limit',
};

const getExtensionRejectionMessage = (
  text: Text,
  reason: MobileTrainingSessionExtensionResult['rejection_reason'],
): string => text(reasons[reason ?? ''] ?? 'trainer.mobile.session.extend.error.generic');

/** Asks the service to leave the device for longer; `report` says why it does not. */
export function useExtendCloudSession(report: (message: string) => void): () => Promise<void> {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { sessionId, sessionExpirationTime, sessionCanBeExtended } = useAppSelector(
    state => state.training.mobile,
  );
  return async () => {
    if (!sessionCanBeExtended || !sessionId) return;
    try {
      const { mobileTrainingSessions } = await getApiWrapper();
      const result = await mobileTrainingSessions.extendMobileTrainingSession(sessionId);
      if (!result.extended) report(getExtensionRejectionMessage(text, result.rejection_reason));
      const { id, expiration_time: end } = result.session ?? {};
      if (end) {
        dispatch(updateMobileCloudTrainingSession(id ?? sessionId, end, result.can_extend_again === true));
      }
    } catch (error) {
      console.error('The device session could not be extended', error);
      report(getExtensionRejectionMessage(text, undefined));
      dispatch(updateMobileCloudTrainingSession(sessionId, sessionExpirationTime, false));
    }
  };
}
