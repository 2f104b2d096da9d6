import { zodResolver } from '@hookform/resolvers/zod';
import { useMemo } from 'react';
import { useForm } from 'react-hook-form';
import { getRootPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { createBranchAndSwitch } from '../../../trainer/store/requests/saving.ts';
import { FormField } from '../../kit/form-field.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { TrainerErrorBoundary } from '../errors/trainer-error-boundary.tsx';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import { StepForm } from '../forms/step-form.tsx';
import { type BranchName, branchNameRules } from './branch-name.ts';

export default function CreateBranchScreen() {
  const text = useText('common');
  const dispatch = useAppDispatch();
  const { branches } = useAppSelector(state => state.branches);
  const leave = () => dispatch(trainerNavigation(getRootPath()));
  return (
    <TrainerErrorBoundary escapeFunction={leave} escapeMessage={text('button.cancel')}>
      <CreateBranchDialog
        branchNameIsValid={name => branches.every(branch => branch.name !== name)}
        handleCancel={leave}
        handleSubmit={async ({ branchName }) => {
          await dispatch(createBranchAndSwitch(branchName));
          leave();
        }}
      />
    </TrainerErrorBoundary>
  );
}

interface CreateBranchDialogProps {
  /** False: there is a branch of that name. */
  branchNameIsValid: (name: string) => boolean;
  handleSubmit: (values: BranchName) => unknown;
  handleCancel: () => void;
}

export function CreateBranchDialog({
  branchNameIsValid,
  handleSubmit,
  handleCancel,
}: CreateBranchDialogProps) {
  const text = useText('test');
  const rules = useMemo(() => branchNameRules(branchNameIsValid), [branchNameIsValid]);
  const form = useForm<BranchName>({
    defaultValues: { branchName: '' },
    mode: 'onChange',
    resolver: zodResolver(rules),
  });
  const { isValid, isSubmitting } = form.formState;
  return (
    <StepForm
      form={form}
      title={text('create.branch.title')}
      disabled={!isValid || isSubmitting}
      handleCancel={handleCancel}
      onSubmit={handleSubmit}
    >
      <p>
        {text('create.branch.description')}{' '}
        <HelpDocsLink slug="branches-and-version-control">
          {text('create.branch.description.learn.more')}
        </HelpDocsLink>
      </p>
      <FormField name="branchName" label={text('create.branch.name')} required autoFocus />
    </StepForm>
  );
}
