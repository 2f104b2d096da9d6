import { contactSupportMessage, getMissingFeatureIds } from '../../../trainer/store/account-features.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** Why something can't be used here; nothing where the account has the feature. */
export function useMissingFeature(featureId: string | undefined): string | undefined {
  const text = useText('trainer');
  const isMissing = useAppSelector(
    ({ billing }) => featureId !== undefined && getMissingFeatureIds(billing, [featureId]).length > 0,
  );
  return isMissing
    ? text(`feature.missing.${featureId}`, { defaultValue: contactSupportMessage([featureId!]) })
    : undefined;
}
