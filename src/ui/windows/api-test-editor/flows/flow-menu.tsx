/*
 * Shows the menu of one flow and the dialogs that some of its items open. Renaming, the settings
 * and removal each go through a dialog, merging changes the document at once, and import and
 * export are passed to the functions of the collections context. The menu therefore has to stand
 * inside the CollectionsProvider.
 */
import { useState } from 'react';
import { mergeWithPreviousFlow } from '../../../../api-tests/flow-operations/flow-operations.ts';
import { DangerButton, IconButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../../kit/dropdown.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import type { DropdownItem } from '../../../kit/types.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useChangeDocument } from '../document/use-change-document.ts';
import { useEditorDocument } from '../document/use-document.ts';
import { useCollections } from '../files/use-collections.tsx';
import { FlowNameDialog } from './flow-name-dialog.tsx';
import { FlowSettingsDialog } from './flow-settings-dialog.tsx';
import { removeFlowPosition } from './remove-flow-position.ts';

interface FlowMenuProps {
  flowId: string;
  flowIndex: number;
  name: string;
}

export function FlowMenu({ flowId, flowIndex, name }: FlowMenuProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const change = useChangeDocument();
  const collections = useCollections();
  // One state for all three dialogs, so no two of them can be open together. Undefined means that
  // none is.
  const [dialog, setDialog] = useState<'name' | 'settings' | 'remove'>();
  const close = () => setDialog(undefined);
  // Tries the merge on the present document and throws the result away; getting the same object
  // back means that there is nothing to merge. This relies on mergeWithPreviousFlow returning its
  // input itself in that case, and never changing it in place, since the trial runs on each
  // render.
  const canMerge = () => mergeWithPreviousFlow(flowIndex, store.document) !== store.document;
  // The key also selects the label: "rename" gives the text "flow.menu.rename". The extra fields
  // are spread last, so they would win over the ones set here.
  const item = (key: string, onClick: () => void, more = {}): DropdownItem => ({
    key,
    label: text(`flow.menu.${key}`),
    onClick,
    ...more,
  });
  return (
    <>
      <DropupAwareDropdown
        alignRight
        trainerHeight={window.innerHeight}
        toggle={<IconButton size="sm" iconName="moreVert" ariaLabel={text('flow.menu', { name })} />}
        items={[
          item('rename', () => setDialog('name')),
          item('settings', () => setDialog('settings')),
          item('merge', () => change(values => mergeWithPreviousFlow(flowIndex, values)), {
            disabled: !canMerge(),
          }),
          item('import', () => collections.importInto(flowId)),
          item('export', () => collections.exportFrom(flowId)),
          item('remove', () => setDialog('remove'), { danger: true }),
        ]}
      />
      {dialog === 'name' && <FlowNameDialog flowId={flowId} onClose={close} />}
      {dialog === 'settings' && <FlowSettingsDialog flowIndex={flowIndex} onClose={close} />}
      {dialog === 'remove' && (
        <ModalDialog
          open
          maxWidth="xs"
          title={text('flow.remove.title', { name })}
          onClose={close}
          actions={
            <>
              <SecondaryButton label={text('common:button.cancel')} onClick={close} />
              <DangerButton
                label={text('flow.remove')}
                onClick={() => {
                  // The dialog is closed before the change, as the removal may take this menu out
                  // of the page together with its dialog.
                  close();
                  // Removal and merging go by the flow's position, while renaming, import and
                  // export go by its id, so both props must belong to the same flow.
                  change(values => removeFlowPosition(flowIndex, values));
                }}
              />
            </>
          }
        >
          {text(store.document.flows[flowId]?.reusable ? 'flow.remove.shared' : 'flow.remove.own')}
        </ModalDialog>
      )}
    </>
  );
}
