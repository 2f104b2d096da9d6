import { useState } from 'react';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import { IconButton } from '../../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../../kit/dropdown.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useSelectedStep } from '../document/contexts.ts';
import { useEditorDocument } from '../document/use-document.ts';
import { useCollections } from '../files/use-collections.tsx';
import { FlowSettingsDialog, TestSettingsDialog } from './later-parts.ts';

/** What is about the whole test, and the collection of the flow that is worked on. */
export function EditorMenu({ editorWindow }: { editorWindow: ApiTestEditorWindow }) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const collections = useCollections();
  const [selected] = useSelectedStep();
  const [hasSettings, setSettings] = useState(false);
  const [openedFlow, setOpenedFlow] = useState<number>();
  const flowId = () =>
    selected.stepSelected ? selected.flowId : (store.document.flowInstances[0]?.flowReferenceId ?? '');
  return (
    <>
      <DropupAwareDropdown
        alignRight
        trainerHeight={window.innerHeight}
        toggle={<IconButton iconName="moreVert" ariaLabel={text('common:card.more.actions')} />}
        items={[
          { key: 'settings', label: text('test.settings'), onClick: () => setSettings(true) },
          { key: 'line', divider: true },
          {
            key: 'flow',
            label: text('flow.settings'),
            hint: text('flow.settings.hint'),
            onClick: () => setOpenedFlow(selected.stepSelected ? selected.flowIndex : 0),
          },
          {
            key: 'import',
            label: text('start.import'),
            onClick: () => collections.importInto(flowId()),
          },
          {
            key: 'export',
            label: text('export'),
            onClick: () => collections.exportFrom(flowId()),
          },
        ]}
      />
      {openedFlow !== undefined && (
        <FlowSettingsDialog flowIndex={openedFlow} onClose={() => setOpenedFlow(undefined)} />
      )}
      {hasSettings && <TestSettingsDialog editorWindow={editorWindow} onClose={() => setSettings(false)} />}
    </>
  );
}
