/*
 * Lets the user choose one of the workspace's reusable flows and hands a copy of it to the caller.
 * The flows are loaded for the current workspace and branch and narrowed by a filter on their
 * descriptions. Filter and choice are separate states, and inserting is possible only while the
 * chosen flow is among those shown.
 */
import { useState } from 'react';
import type { Flow } from '../../../../api/models/index.ts';
import { requestsIn } from '../../../../api-tests/document/saved-form.ts';
import type { ApiFlow } from '../../../../api-tests/document/types.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ChoiceList } from '../../../kit/choice-list.tsx';
import { goToChoices } from '../../../kit/keyboard.ts';
import { Loading } from '../../../kit/loading.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { TextField } from '../../../kit/text-field.tsx';
import { useGetApiWrapper, useWrappedApiCall } from '../../../shell/api-wrapper.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { reusableApiFlows } from '../workspace/queries.ts';
import { useWorkspace } from '../workspace/workspace.ts';

interface ExistingFlowDialogProps {
  onClose: () => void;
  onChosen: (flow: ApiFlow) => void;
}

/** The shared API flows of the workspace. */
export function ExistingFlowDialog({ onClose, onChosen }: ExistingFlowDialogProps) {
  const text = useText('apiTestEditor');
  const getApi = useGetApiWrapper();
  const { workspaceId, branchName } = useWorkspace();
  // This works in two stages: the outer function waits for the API, and the function it returns
  // takes the workspace and branch that are passed to query below.
  const query = useWrappedApiCall(async () => {
    const api = await getApi();
    return (workspace: string, branch: string) => reusableApiFlows(api, workspace, branch);
  });
  // Undefined flows differ from an empty list: the text for "none" needs a list of length 0, so it
  // does not show while there is no result.
  const { value: flows, isLoading, errorResponse } = query(workspaceId, branchName);
  const [filter, setFilter] = useState('');
  // Holds the very object from the list, as includes below compares by identity. A filter that
  // hides the flow disables the button, and clearing the filter enables it again with the choice
  // kept.
  const [chosen, setChosen] = useState<Flow>();
  // Case and outer spaces are ignored, so " LOG " finds "User login". A flow without a description
  // matches only a blank filter.
  const shown = (flows ?? []).filter(({ description }) =>
    (description ?? '').toLocaleLowerCase().includes(filter.trim().toLocaleLowerCase()),
  );
  return (
    <ModalDialog
      open
      onClose={onClose}
      title={text('flow.existing.title')}
      actions={
        <>
          <SecondaryButton label={text('common:button.cancel')} onClick={onClose} />
          <PrimaryButton
            label={text('flow.existing.insert')}
            disabled={!chosen || !shown.includes(chosen)}
            onClick={() => {
              // The copy is deep, so changes to the inserted flow do not reach the loaded list.
              // The button is disabled without a choice, so there is a flow to copy here.
              onChosen(structuredClone(chosen) as ApiFlow);
              onClose();
            }}
          />
        </>
      }
    >
      {isLoading && <Loading />}
      {errorResponse && <p role="alert">{text('flow.existing.error')}</p>}
      {flows?.length === 0 && <p>{text('flow.existing.none')}</p>}
      {!!flows?.length && (
        <>
          <TextField
            autoFocus
            value={filter}
            ariaLabel={text('flow.existing.filter')}
            placeholder={text('flow.existing.filter')}
            onChange={event => setFilter(event.target.value)}
            onKeyDown={goToChoices}
          />
          <ChoiceList
            ariaLabel={text('flow.existing.title')}
            items={shown}
            keyOf={({ id }) => id ?? ''}
            labelOf={({ description }) => description || text('flow.unnamed')}
            noteOf={flow =>
              text('flow.steps', { count: requestsIn((flow as ApiFlow).api_steps?.item ?? []).length })
            }
            chosen={chosen}
            onChoose={setChosen}
          />
          {!shown.length && <p>{text('flow.existing.no.match')}</p>}
        </>
      )}
    </ModalDialog>
  );
}
