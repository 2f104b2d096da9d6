import { useEffect, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import type { Thunk } from '../../../trainer/store/action.ts';
import { generatePendoIdentity } from '../../../trainer/store/guide-identity.ts';
import { WalkthroughMessage } from '../../../trainer/store/walkthrough-messages.ts';
import { useGetApiWrapper, useWrappedApiCall } from '../api-wrapper.ts';

import { i18n } from '../texts/i18n.ts';
import { useAppDispatch, useAppSelector } from '../use-store.ts';
import { isTrainer } from '../window.ts';

const isPendoReady = (): boolean => window.pendo?.isReady?.() ?? false;

const generatePendoURL = (pathname = '', search = ''): string =>
  `${window.__vorn_envConfig.basePendoTrackingURL}${pathname}${search}`;

/** The guides go on in the language that was just chosen. */
const updateVisitorLocale =
  (locale: string): Thunk =>
  (_, getState) => {
    const { user, billing, organizations } = getState();
    if (!user.self || !billing.account || !organizations.current || !isPendoReady()) return;
    const { env, version } = window.__vorn_envConfig;
    window.pendo?.updateOptions(
      generatePendoIdentity(user.self, locale, env, version, billing.account, organizations.current),
    );
  };

const useWalkthroughPendoGuideId = () => useAppSelector(state => state.walkthrough.config?.pendoGuideId);

/** Starts the window's guide agent once it is known who looks at it, and tells it what is on the screen. */
export function usePendo(): void {
  const dispatch = useAppDispatch();
  const { pathname, search } = useLocation();
  const user = useAppSelector(state => state.user.self);
  const workspaceId = useAppSelector(state => state.organizations.current);
  // The tour may begin while the agent is still loading its guides.
  const guideId = useRef<string>(undefined);
  guideId.current = useWalkthroughPendoGuideId();
  const getApi = useGetApiWrapper();
  const getAccount = useWrappedApiCall(async () => {
    const { organizations } = await getApi();
    return organizations.getAccountByWorkspaceId;
  });
  const { value: account } = getAccount(workspaceId);
  const [isInitialized, setInitialized] = useState(false);

  useEffect(() => {
    const follow = (language: string) => dispatch(updateVisitorLocale(language));
    i18n.on('languageChanged', follow);
    return () => i18n.off('languageChanged', follow);
  }, [dispatch]);

  useEffect(() => {
    const agent = window.pendo;
    if (isInitialized || !account || !user || !workspaceId || !agent || window._pendoIsConfigured) return;
    const { env, version } = window.__vorn_envConfig;
    const { initialAppLanguage } = window.desktopApi;
    agent.initialize({
      ...generatePendoIdentity(user, initialAppLanguage, env, version, account, workspaceId),
      location: { setUrl: generatePendoURL(pathname, search) },
      events: {
        ready: () => {
          window._pendoIsConfigured = true;
          tellMain(WalkthroughMessage.TRAINER_PENDO_IS_READY);
        },
        guidesLoaded: () =>
          tellMain(WalkthroughMessage.TRAINER_PENDO_GUIDES_LOADED, {
            appropriateWalkthroughGuideLoaded: isGuideLoaded(guideId.current),
          }),
        guidesFailed: () => tellMain(WalkthroughMessage.TRAINER_PENDO_GUIDES_FAILED),
      },
    });
    setInitialized(true);
  }, [account, user, workspaceId, isInitialized, pathname, search]);

  useEffect(() => {
    if (!isInitialized) return;
    const { location } = window.pendo ?? {};
    if (location?.setUrl) location.setUrl(generatePendoURL(pathname, search));
    else console.warn('Unable to update pendo location with setURL failed');
  }, [isInitialized, pathname, search]);
}

const isGuideLoaded = (id: string | undefined): boolean => !!id && !!window.pendo?.findGuideById?.(id);

/** Only the trainer window takes part in the walkthrough. */
function tellMain(message: WalkthroughMessage, ...data: object[]): void {
  if (isTrainer()) window.desktopApi.send(message, ...data);
}
