/*
 * Edits the name of a flow and can have one suggested by the service from the flow's steps. The
 * name lives in local state, whether typed or filled in by a suggestion, and reaches the document
 * only on saving. For a suggestion, the steps are turned into item definitions and their log-in
 * details taken out before they are sent.
 */
import { useState } from 'react';
import { type ItemDefinition, itemToItemDefinition } from '../../../../api-tests/document/request-steps.ts';
import type { ApiFlow } from '../../../../api-tests/document/types.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { TextField } from '../../../kit/text-field.tsx';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useGeneratedMetadataHelper } from '../../use-generated-metadata-helper.tsx';
import { flowPath, useEditorDocument } from '../document/use-document.ts';
import { isSensitiveName } from '../results/secrets.ts';
import { useWorkspace } from '../workspace/workspace.ts';

/** A name needs no log-in, so the AI gets none. */
function withoutLogIn({ request, ...step }: ItemDefinition): ItemDefinition {
  // Destructuring leaves auth out of a copy, so the step passed in is not changed.
  const { auth: _, ...rest } = request ?? {};
  const header = rest.header?.filter(({ key }) => !isSensitiveName(key ?? ''));
  // A request without headers gets no header field at all, while a list whose headers were all
  // filtered out stays as an empty list.
  return { ...step, request: { ...rest, ...(header && { header }) } };
}

interface FlowNameDialogProps {
  flowId: string;
  /** Asks for a suggestion at once. */
  generateOnMount?: boolean;
  onClose: () => void;
}

export function FlowNameDialog({ flowId, generateOnMount = false, onClose }: FlowNameDialogProps) {
  const text = useText('apiTestEditor');
  const store = useEditorDocument();
  const getApi = useGetApiWrapper();
  const { workspaceId } = useWorkspace();
  // The id must name a flow of the document, as the next line reads its description without a
  // check.
  const flow = store.document.flows[flowId] as ApiFlow;
  // Taken over once, on mounting; closing without saving therefore leaves the document's name as
  // it was.
  const [name, setName] = useState(flow.description ?? '');
  const { helperText, placeholder } = useGeneratedMetadataHelper({
    currentValue: name,
    request: flow,
    fetchSuggestion: async ({ api_steps }) => {
      // The order matters: withoutLogIn works on item definitions, not on the document's own
      // steps. A flow without steps sends an empty list.
      const stepsList = (api_steps?.item ?? []).map(itemToItemDefinition).map(withoutLogIn);
      const api = await getApi();
      return api.metadataGenerations.generateApiFlowMetadata(workspaceId, { stepsList });
    },
    getSuggestedValue: ({ name: suggested }) => suggested ?? '',
    applySuggestion: setName,
    requiresConfirmation: generateOnMount,
    generateOnMount,
    labels: {
      loading: text('flow.name.generating'),
      success: text('flow.name.generate.again'),
      idleOrOverridden: text('flow.name.generate'),
      error: text('flow.name.generate.failed'),
    },
  });
  // Both ways here, the button and the form, first check that the name is not blank, since this
  // function does not.
  const save = () => {
    store.write(flowPath(flowId, 'description'), name.trim());
    onClose();
  };
  return (
    <ModalDialog
      open
      maxWidth="xs"
      onClose={onClose}
      title={text('flow.name.title')}
      actions={
        <>
          <SecondaryButton label={text('common:button.cancel')} onClick={onClose} />
          <PrimaryButton label={text('common:button.save')} disabled={!name.trim()} onClick={save} />
        </>
      }
    >
      <form
        onSubmit={event => {
          // Keeps the browser from submitting the form and loading a page. Enter in the field gets
          // here without the Save button, so its check for a blank name is repeated.
          event.preventDefault();
          if (name.trim()) save();
        }}
      >
        <TextField
          autoFocus
          value={name}
          label={text('flow.name')}
          placeholder={placeholder}
          onChange={event => setName(event.target.value)}
        />
        {helperText}
      </form>
    </ModalDialog>
  );
}
