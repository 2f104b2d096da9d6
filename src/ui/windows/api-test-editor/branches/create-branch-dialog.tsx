import { zodResolver } from '@hookform/resolvers/zod';
import { useForm } from 'react-hook-form';
import { messageOf } from '../../../../model/page/reporting.ts';
import { helpAddress } from '../../../../trainer/store/actions/web-application.ts';
import { PrimaryButton } from '../../../kit/buttons.tsx';
import { Form } from '../../../kit/form.tsx';
import { FormField } from '../../../kit/form-field.tsx';
import { ModalDialog } from '../../../kit/modal-dialog.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { type BranchName, branchNameRules } from '../../../trainer/branch/branch-name.ts';

interface CreateBranchDialogProps {
  isFree: (branchName: string) => boolean;
  createBranch: (branchName: string) => Promise<unknown>;
  onClose: () => void;
}

export function CreateBranchDialog({ isFree, createBranch, onClose }: CreateBranchDialogProps) {
  const text = useText('test');
  const form = useForm<BranchName>({
    defaultValues: { branchName: '' },
    mode: 'onChange',
    resolver: zodResolver(branchNameRules(isFree)),
  });
  const { isValid, isSubmitting } = form.formState;
  const submit = async ({ branchName }: BranchName) => {
    try {
      await createBranch(branchName);
      onClose();
    } catch (error) {
      form.setError('branchName', { message: messageOf(error) });
    }
  };
  return (
    <ModalDialog
      open
      maxWidth="sm"
      title={text('create.branch.title')}
      onClose={onClose}
      actions={
        <PrimaryButton
          label={text('common:button.save')}
          disabled={!isValid || isSubmitting}
          onClick={() => void form.handleSubmit(submit)()}
        />
      }
    >
      <Form form={form} onSubmit={submit}>
        <p>
          {text('create.branch.description')}{' '}
          <a href={helpAddress('branches-and-version-control')} target="_blank" rel="noreferrer">
            {text('create.branch.description.learn.more')}
          </a>
        </p>
        <FormField name="branchName" label={text('create.branch.name')} placeholder="new-branch" autoFocus />
      </Form>
    </ModalDialog>
  );
}
