import { messageOf } from '../../model/page/index.ts';
import type { VornStepAdapter } from '../../model/steps/script/index.ts';
import type { MobileStepResult } from './contract.ts';
import { getCurrentTestEnvAndDriver } from './environment.ts';
import { verbs } from './steps.ts';

/** Carries a step out on the device of the session. Never rejects: the message says what went wrong. */
export async function runSingleStepForMobileDuringRecording(
  step: VornStepAdapter,
): Promise<MobileStepResult> {
  const { vornStep } = step;
  try {
    const verb = verbs[vornStep.getActionCode()];
    if (!verb) throw new Error(`vorn cannot run "${vornStep.getStepName()}" steps on a device.`);
    const { env, driver } = getCurrentTestEnvAndDriver();
    await verb(vornStep.descriptor, { env, driver });
    return { success: true, message: vornStep.stepDescription() };
  } catch (error) {
    return { success: false, message: messageOf(error) };
  }
}
