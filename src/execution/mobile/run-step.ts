import type { VornStep, VornStepAdapter } from '../../model/steps/script/index.ts';
import { type StepResult, StepStatus } from '../contract.ts';
import type { MobileStepResult } from './contract.ts';

/** What runs the steps of the session that there is. */
interface MobileExecutionContext {
  execute(step: VornStep): Promise<StepResult>;
  /** The step that runs now ends as skipped, unless it has begun to act. */
  stopActiveStep(): void;
  /** The step that runs now waits for nothing any more that is not there. */
  hurry(): void;
  close(): Promise<void>;
}

let current: MobileExecutionContext | undefined;

export function setMobileExecutionContext(context: MobileExecutionContext): void {
  current = context;
}

export const getMobileExecutionContext = (): MobileExecutionContext | undefined => current;

export function getMobileExecutorOrThrow(): MobileExecutionContext {
  if (!current) throw new Error('The device is not ready: no mobile training session runs.');
  return current;
}

/** Carries out what a gesture has recorded. A step that fails says why; only without a device this rejects. */
export async function runSingleStepForMobileDuringRecording(
  step: VornStepAdapter,
): Promise<MobileStepResult> {
  const { status, logInfo, said, isUnsupported } = await getMobileExecutorOrThrow().execute(step.vornStep);
  const reason = { ...(said && { said }), ...(isUnsupported && { isUnsupported }) };
  return { success: status === StepStatus.Passed, message: logInfo, ...reason };
}

/** Ends what the steps have begun beside the device. */
export async function maybeShutdownTestExecutionContext(): Promise<void> {
  const ending = current;
  current = undefined;
  await ending?.close();
}
