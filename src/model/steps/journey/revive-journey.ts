import { ElementSelectorStore } from '../../../find/selectors/index.ts';
import { fieldsOf } from '../../page/index.ts';
import { revive } from '../kinds.ts';
import { FlowSteps } from './flow-steps.ts';
import { JourneyFlows } from './journey-flows.ts';

/** Makes a live test again of one that was stored or came from another process; a live one stays as it is. */
export function reviveJourneyFlows(record: unknown): JourneyFlows {
  if (record instanceof JourneyFlows) return record;
  const journey = new JourneyFlows();
  const { steps = [], importedFlowInfo = {}, flowSelectors } = fieldsOf(record);
  journey.steps = steps.map(revive);
  for (const [key, info] of Object.entries<JourneyFlows['importedFlowInfo'][string]>(importedFlowInfo)) {
    const flowSteps = new FlowSteps(info.flowSteps.steps.map(revive));
    journey.importedFlowInfo[key] = { ...info, flowSteps };
  }
  journey.flowSelectors = Object.assign(new ElementSelectorStore(), flowSelectors);
  return journey;
}
