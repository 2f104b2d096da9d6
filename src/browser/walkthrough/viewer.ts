/*
 * Puts together the identity for the guide agent from the store as it is at the call, with the
 * app's version and environment.
 */
import { ENV } from '../../shell/config/constants.ts';
import { desktop } from '../../shell/desktop.ts';
import { type GuideIdentity, generatePendoIdentity } from '../../trainer/store/guide-identity.ts';
import { getState } from '../../trainer/store/store.ts';

/** Who looks at the guides, and in which language. */
export function describeViewer(locale: string): GuideIdentity {
  // An account that is null is handed on as undefined.
  const { user, billing, organizations } = getState();
  const { version } = desktop();
  return generatePendoIdentity(
    user.self,
    locale,
    ENV,
    version,
    billing.account ?? undefined,
    organizations.current,
  );
}
