import type { ReactNode } from 'react';
import { getEchoHeading, StepType, type TrainerStep } from '../../../model/steps/index.ts';
import { ECHO_INTENT_PREFIX } from '../../../trainer/store/requests/ai.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';

const intentPattern = new RegExp(`^${ECHO_INTENT_PREFIX}\\s*(\\S.*)`);

interface EchoStepDisplay {
  echoStepType: 'standard' | 'heading' | 'start-task';
  /** Sets the size of a heading. */
  headingClassName?: string | undefined;
  /** Takes the place of the step's description. */
  updatedDescription?: ReactNode;
}

/** How the step list shows an echo step; nothing for other steps, or when `skip` is set. */
export function getEchoStepDisplay(
  step: (TrainerStep & { message?: string }) | undefined,
  description: string,
  skip = false,
): EchoStepDisplay | undefined {
  if (skip || step?.stepType !== StepType.ECHO) return undefined;
  const heading = getEchoHeading(step, description);
  if (heading.isStepHeading) {
    return {
      echoStepType: 'heading',
      headingClassName: heading.stepTitleStyle,
      updatedDescription: heading.updatedDescription,
    };
  }
  const [, task] = intentPattern.exec(step.message ?? '') ?? [];
  if (!task) return { echoStepType: 'standard', updatedDescription: description || undefined };
  return {
    echoStepType: 'start-task',
    updatedDescription: <RichText namespace="trainer" textKey="trainer.task" values={{ task }} />,
  };
}
