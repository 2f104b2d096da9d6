import { useForm } from 'react-hook-form';
import { cancelSaveConflict, saveOverConflict } from '../../../trainer/store/requests/saving.ts';
import { getTrainingSessionState } from '../../../trainer/store/selectors.ts';
import type { SaveObstacle } from '../../../trainer/store/slices/training.ts';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { formatMoment } from '../../shell/texts/dates.ts';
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

const Sign = () => <Icon name="warning" ariaLabel="" iconClassName={styles.sign ?? ''} />;

function SaveConflictDialog(props: SaveConflictDialogProps) {
  const { saveObstacle } = useAppSelector(getTrainingSessionState);
  return saveObstacle?.isDeleted ? <DeletedTest {...props} /> : <ChangedTest {...props} {...saveObstacle} />;
}

/** Nobody loses anything by bringing it back. */
function DeletedTest({ handleSubmit, handleCancel }: SaveConflictDialogProps) {
  const text = useText('trainer');
  return (
    <StepForm
      form={useForm()}
      title={text('save.deleted.title')}
      picture={<Sign />}
      saveComponent={text('save.deleted.bring.back')}
      handleCancel={handleCancel}
      onSubmit={handleSubmit}
    >
      <p>{text('save.deleted.text')}</p>
    </StepForm>
  );
}

/** Somebody's work may be lost: the user says so in so many words before anything is written. */
function ChangedTest({
  handleSubmit,
  handleCancel,
  person,
  time,
}: SaveConflictDialogProps & Partial<SaveObstacle>) {
  const text = useText('trainer');
  const form = useForm({ defaultValues: { resolution: '' } });
  return (
    <StepForm
      form={form}
      title={text('save.conflict.title')}
      picture={<Sign />}
      disabled={form.watch('resolution') !== OVERWRITE}
      saveComponent={text('save.conflict.confirm')}
      handleCancel={handleCancel}
      onSubmit={handleSubmit}
    >
      <p>
        {text('save.conflict.changed')}{' '}
        {time !== undefined &&
          text(person ? 'save.conflict.by' : 'save.conflict.at', { person, time: formatMoment(time) })}
      </p>
      <p>{text('save.conflict.flows')}</p>
      <p>{text('save.conflict.both')}</p>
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
