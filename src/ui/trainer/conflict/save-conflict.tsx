import { useForm } from 'react-hook-form';
import { cancelSaveConflict, saveOverConflict } from '../../../trainer/store/requests/saving.ts';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { StepForm } from '../forms/step-form.tsx';
import styles from './save-conflict.module.css';

const OVERWRITE = 'overwrite';

export default function SaveConflictScreen() {
  const text = useText('common');
  const dispatch = useAppDispatch();
  return (
    <TrainerErrorBoundary escapeFunction={cancelSaveConflict} escapeMessage={text('button.cancel')}>
      <SaveConflictDialog
        handleCancel={cancelSaveConflict}
        handleSubmit={() => void dispatch(saveOverConflict())}
      />
    </TrainerErrorBoundary>
  );
}

interface SaveConflictDialogProps {
  handleSubmit: () => void;
  handleCancel: () => void;
}

/** Somebody's work may be lost: the user says so in so many words before anything is written. */
function SaveConflictDialog({ handleSubmit, handleCancel }: SaveConflictDialogProps) {
  const text = useText('trainer');
  const form = useForm({ defaultValues: { resolution: '' } });
  return (
    <StepForm
      form={form}
      title={text('save.conflict.title')}
      picture={<Icon name="warning" ariaLabel="" iconClassName={styles.sign ?? ''} />}
      disabled={form.watch('resolution') !== OVERWRITE}
      saveComponent={text('save.conflict.confirm')}
      handleCancel={handleCancel}
      onSubmit={handleSubmit}
    >
      <p>{text('save.conflict.changed')}</p>
      <p>{text('save.conflict.flows')}</p>
      <FormField
        name="resolution"
        _component="radio"
        value={OVERWRITE}
        autoFocus
        data-testid="save-my-changes-radio"
      >
        <b className={styles.choice}>{text('save.conflict.overwrite')}</b>
        {text('save.conflict.overwrite.description')}
      </FormField>
    </StepForm>
  );
}
