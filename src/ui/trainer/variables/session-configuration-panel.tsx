/*
 * Lets the user choose what the running session trains with and hands over the whole selection at
 * once. The selection starts from the given configuration and scenario, and the fields replace it
 * through their change callback. Comparing it with the configuration decides whether it can be
 * applied. A submit that reports a problem keeps the form open and shows the reason, and one that
 * reports nothing closes it.
 */
import { useState } from 'react';
import {
  getSessionConfigurationChanges,
  type SessionConfiguration,
  type SessionConfigurationSelection,
} from '../../../trainer/store/variables/session-configuration.ts';
import { FieldNote } from '../../kit/form.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { PanelBar } from './panel-bar.tsx';
import { SessionConfigurationFields } from './session-configuration-fields.tsx';
import styles from './variables.module.css';

interface SessionConfigurationPanelProps {
  configuration: SessionConfiguration;
  /** The one that the session has now, as far as it is known. */
  scenario?: SessionConfigurationSelection['scenario'];
  isMobileTest: boolean;
  workspaceId: string;
  /** Gives what kept it from taking effect, if anything did. */
  onSubmit: (selection: SessionConfigurationSelection) => Promise<string | undefined>;
  onClose: () => void;
}

/** What the session trains with. */
export function SessionConfigurationPanel({
  configuration,
  scenario,
  isMobileTest,
  workspaceId,
  onSubmit,
  onClose,
}: SessionConfigurationPanelProps) {
  const text = useText('variables');
  // Props only seed this state on the first render, so a session that changes meanwhile does not
  // overwrite what the user has picked.
  const [selection, select] = useState<SessionConfigurationSelection>({ ...configuration, scenario });
  const [isApplying, setApplying] = useState(false);
  const [problem, setProblem] = useState<string>();
  // One flag that is true is enough for the form to count as changed.
  const isChanged = Object.values(getSessionConfigurationChanges(configuration, selection)).includes(true);
  // An empty url counts as missing, except in a mobile test, which can be applied without one.
  const isComplete = isMobileTest || Boolean(selection.url);

  return (
    <form
      className={styles.editor}
      onSubmit={async event => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        setApplying(true);
        const found = await onSubmit(selection);
        setApplying(false);
        setProblem(found);
        if (!found) onClose();
      }}
    >
      <PanelBar
        title={text('view.configuration')}
        note={text('variables.table.session.configuration.note')}
        isIdle={!isChanged || !isComplete || isApplying}
        onBack={onClose}
      />
      {problem && (
        <FieldNote kind="error">
          {text('common:about', { what: text('configuration.failed'), more: problem })}
        </FieldNote>
      )}
      <div className={styles.table}>
        <SessionConfigurationFields {...{ selection, isMobileTest, workspaceId }} onChange={select} />
      </div>
    </form>
  );
}
