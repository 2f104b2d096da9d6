import type { ComponentProps } from 'react';
import type { FieldValues } from 'react-hook-form';
import { SelectionPhase } from '../../../trainer/store/slices/selections.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindConfigurationForm } from '../find/find-configuration-form.tsx';
import { StepForm } from './step-form.tsx';

/** A form whose element is picked in the page: where several are alike, the question which is meant comes first. */
export function ElementStepForm<Values extends FieldValues>(props: ComponentProps<typeof StepForm<Values>>) {
  const text = useText('common');
  const isAsked = useAppSelector(({ selections }) => selections.phase === SelectionPhase.INTENT);
  return isAsked ? <FindConfigurationForm cancelText={text('button.skip')} /> : <StepForm {...props} />;
}
