import { describeStep, type StepVariables, type TrainerStep } from '../../model/steps/index.ts';
import { trainerPorts } from './ports.ts';

enum CliMessageAction {
  LOG_LINE_OUTPUT = 'LOG_LINE_OUTPUT',
  TRAINER_SHUTDOWN = 'TRAINER_SHUTDOWN',
  TRAINED_TEST_SAVED = 'TRAINED_TEST_SAVED',
}

/** Tells a host that drives sessions from a command line; mostly there is none. */
const post = (action: CliMessageAction, fields: object): void =>
  trainerPorts().cli?.postMessage({ action, ...fields });

export const postLogLineToCli = (message: string | undefined, level: string): void =>
  post(CliMessageAction.LOG_LINE_OUTPUT, { message, level });

/** The sentence of a step that runs. */
export const logStepExecutionToCli = (step: TrainerStep, variables: StepVariables): void =>
  postLogLineToCli(describeStep(step, variables), 'info');

export const postShutdownMessageToCli = (shutdown = true): void =>
  post(CliMessageAction.TRAINER_SHUTDOWN, { shutdown });

export const postSavedTestEventToCli = (test: object, link: string, branch: unknown, planId?: string): void =>
  post(CliMessageAction.TRAINED_TEST_SAVED, { link, test, branch, planId });
