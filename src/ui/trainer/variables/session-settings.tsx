/*
 * Connects the configuration panel with the store. It gathers the starting configuration from
 * several places of the session state, and sends the submitted selection as a request whose answer
 * becomes the panel's problem text or nothing.
 */
import { useRef } from 'react';
import { changeSessionConfiguration } from '../../../trainer/store/requests/session-configuration.ts';
import { getTrainingSessionState, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import type { SessionConfiguration } from '../../../trainer/store/variables/session-configuration.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { SessionConfigurationPanel } from './session-configuration-panel.tsx';

/** With what the open session trains, and what it could train with. */
export function SessionSettings({ onClose }: { onClose: () => void }) {
  const dispatch = useAppDispatch();
  const session = useAppSelector(getTrainingSessionState);
  const scenario = session.journey.parameters?.user_variables;
  // The ref keeps the object of the first render, though a new one is built on each. The panel
  // thus compares the selection with one fixed starting point, even when applying it changes the
  // session while the panel is still open.
  const configuration = useRef<SessionConfiguration>({
    applicationId: session.application.id ?? session.journey.application_id ?? undefined,
    credentialsId: session.credentials?.id ?? undefined,
    dataTableId: session.sessionConfiguration?.dataTableId ?? scenario?.table_id ?? undefined,
    scenarioId: scenario?.id ?? undefined,
    environmentId: session.environment.id ?? undefined,
    url: session.url,
  }).current;
  return (
    <SessionConfigurationPanel
      configuration={configuration}
      scenario={scenario}
      isMobileTest={useAppSelector(isMobileTrainingSession)}
      workspaceId={session.organizationId ?? ''}
      onSubmit={async selection => {
        // An answer without a problem key gives undefined, on which the panel closes.
        const answered = await dispatch(changeSessionConfiguration(selection));
        return 'problem' in answered ? answered.problem : undefined;
      }}
      onClose={onClose}
    />
  );
}
