import type { ReactNode } from 'react';
import { PrimaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { TabGroup } from '../../../kit/tab-group.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import tabStyles from '../tabs/tabs.module.css';
import styles from './editor.module.css';

interface SettingsFrameProps {
  title: string;
  onClose: () => void;
  /** By the ends of their keys under "test.settings". */
  tabs: Record<string, ReactNode>;
}

/** What holds for several requests at once. */
export function SettingsFrame({ title, onClose, tabs }: SettingsFrameProps) {
  const text = useText('apiTestEditor');
  return (
    <ModalDialog
      open
      maxWidth="md"
      title={title}
      onClose={onClose}
      actions={<PrimaryButton label={text('common:button.close')} onClick={onClose} />}
    >
      <TabGroup
        showDivider
        ariaLabel={title}
        className={`${tabStyles.tabs} ${styles.settings}`}
        headers={Object.keys(tabs).map(key => ({ label: text(`test.settings.${key}`), tabKey: key }))}
      >
        {Object.values(tabs)}
      </TabGroup>
    </ModalDialog>
  );
}
