import type { Phrase } from '../../model/page/index.ts';
import { type Flow, sentenceOfScript } from '../../model/steps/index.ts';
import { importFlowSteps } from '../../model/steps/script/index.ts';
import type { FlowRecord } from './records.ts';

/**
 * What each step of a flow does, by its script: whoever runs a test sees that, and not what somebody has written beside
 * it. Nothing for steps that the trainer cannot read.
 */
export function sentencesOf(flow: FlowRecord): (Phrase | undefined)[] {
  try {
    return importFlowSteps(flow as Flow).map(step => sentenceOfScript(step));
  } catch {
    return [];
  }
}
