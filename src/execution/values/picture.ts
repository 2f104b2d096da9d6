import type { FindElementDescriptor } from '../../model/page/index.ts';
import { isGetViewportDescriptor, type ValueCheckDescriptor } from '../../model/steps/script/index.ts';
import { awaitAnswersToLastStep } from '../answers-to-step.ts';
import { reach } from '../finding/reach.ts';
import type { Box } from '../page-host/contract.ts';
import type { StepRun } from '../step-run.ts';

/** Of the element, or of what the window shows of the page, once the page has drawn what the last step has asked for. */
export async function takePicture(
  find: ValueCheckDescriptor['find'],
  run: StepRun,
  findMs: number | undefined,
): Promise<string> {
  await awaitAnswersToLastStep(run);
  const capture = async (box?: Box): Promise<string> => {
    const { data } = await run.frame.page().makeCDPCall<{ data: string }>('Page.captureScreenshot', {
      format: 'png',
      ...(box && { clip: { ...box, scale: 1 }, captureBeyondViewport: false }),
    });
    return data;
  };
  if (isGetViewportDescriptor(find)) return capture();
  return run.onElement(
    find as FindElementDescriptor,
    async target => capture((await reach(run, target, 'place', 'look at')).box),
    // What it says is in the picture, and may be something else by now.
    { read: { kind: 'text', name: '' }, ...(findMs !== undefined && { patienceMs: findMs }) },
  );
}
