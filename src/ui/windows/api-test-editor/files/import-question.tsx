import { DangerButton, PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';

/** In place of the flow's requests, or in a flow of its own behind them. */
export type Place = 'here' | 'behind';

interface ImportQuestionProps {
  /** Of the requests that are there. */
  count: number;
  answer: (place?: Place) => void;
}

export function ImportQuestion({ count, answer }: ImportQuestionProps) {
  const text = useText('apiTestEditor');
  return (
    <ModalDialog
      open
      maxWidth="sm"
      title={text('import.where')}
      onClose={() => answer()}
      actions={
        <>
          <SecondaryButton label={text('common:button.cancel')} onClick={() => answer()} />
          <DangerButton label={text('import.replace', { count })} onClick={() => answer('here')} />
          <PrimaryButton label={text('import.behind')} onClick={() => answer('behind')} />
        </>
      }
    >
      {text('import.where.details', { count })}
    </ModalDialog>
  );
}
