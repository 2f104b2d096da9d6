import type { DeviceEmulation } from '../../api/models/index.ts';
import type { TestJourney } from '../../execution/contract.ts';
import { toScenario } from '../../model/page/template/index.ts';
import type { Flow } from '../../model/steps/index.ts';
import type { TrainedJourney } from '../../trainer/store/slices/training.ts';
import type { TrainingSessionPayload } from './test-payload.ts';

function emulated({ deviceEmulation }: TrainingSessionPayload) {
  if (!deviceEmulation) return {};
  const { orientation, device_config } = deviceEmulation;
  const record = { orientation, device_config } as DeviceEmulation;
  return { device_emulation: record, device_emulations: [record] };
}

/** The row of a data table, or plain values, that whoever starts the session has chosen. */
export const givenParametersOf = ({ parameters }: TrainingSessionPayload): TrainedJourney['parameters'] =>
  parameters && { user_variables: toScenario(parameters.user_variables) };

/** A test that the service does not have yet, as a session takes it. */
export function buildNewTestRecord(payload: TrainingSessionPayload, journeyFlows: Flow[]): TrainedJourney {
  return {
    autoLogin: payload.autoLogin as boolean,
    datatables: payload.dataTables,
    description: payload.testDescription,
    flows: payload.flows ?? [],
    journeyFlows,
    labels: payload.labels,
    name: payload.testName,
    parameters: givenParametersOf(payload),
    test_type: payload.testType,
    ...(payload.platform !== undefined && { mobile_platform: payload.platform }),
    ...emulated(payload),
  } as TrainedJourney;
}

/** The same, as the test browser takes it. */
export const buildNewTestJourneyRecord = (payload: TrainingSessionPayload): TestJourney => ({
  is_latest: true,
  version: 0,
  variant_last_updated_by_id: '',
  default: false,
  source_control_tags: { [payload.branchName]: 0 },
  enabled: true,
  test_type: payload.testType,
  datatables: payload.dataTables,
  device_emulations: [],
  organization_id: payload.workspaceId,
  ...emulated(payload),
});
