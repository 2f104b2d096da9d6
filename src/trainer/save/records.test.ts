import { expect, test } from 'vitest';
import { EchoStep, WaitStep } from '../../model/steps/index.ts';
import { PushFileStep, TapStep, VornStepAdapter } from '../../model/steps/script/index.ts';
import { buildFlowObjectForApi } from './flow-record.ts';
import { buildJourneyObjectForApi, type TestParts } from './test-record.ts';

const flow = { inputVariables: [], outputVariables: [], reusable: false, workspaceId: 'w' };

test('a mobile flow keeps its steps as records, which keep their ids, and tells the files that it sends', () => {
  const files = [{ file: { id: 'f', name: 'a.png' }, path: '/x' }];
  const tap = new VornStepAdapter(new TapStep({ type: 'tap' } as never));
  const push = new VornStepAdapter(new PushFileStep({ files } as never));
  const wait = new WaitStep(5);
  wait.setDisabled(true);
  const build = () =>
    buildFlowObjectForApi({ ...flow, flowType: 'mobile', version: 0, steps: [tap, push, push, wait] });
  const record = build();
  expect(record).toMatchObject({
    version: 0,
    json_steps: { steps: [{ Tap: { type: 'tap' } }, {}, {}, { Wait: { milliseconds: 5, disabled: true } }] },
    file_references: [
      { id: 'f', name: 'a.png' },
      { id: 'f', name: 'a.png' },
    ],
  });
  expect(record).not.toHaveProperty('script');
  const idOf = ({ json_steps }: any) => json_steps.steps[0].Tap.id;
  expect(idOf(build())).toBe(idOf(record));
});

test('a web flow keeps its script, and its variables without their namespace', () => {
  const inputVariables = [{ name: 'user.a', defaultValue: 1 }, { name: 'user.b' }];
  const steps = [new EchoStep('hi')];
  const record = buildFlowObjectForApi({ ...flow, flowType: 'zerezuzezo', steps, inputVariables });
  expect(record).toEqual({
    organization_id: 'w',
    flow_type: 'zerezuzezo',
    reusable: false,
    script: 'echo("hi")',
    variables: { inputs: [{ name: 'a', default_value: '1' }, { name: 'b' }], outputs: [] },
  });
});

const parts: TestParts = {
  test: {},
  flows: [
    { id: 'own', invariant_id: 'o' },
    { id: 'x', invariant_id: 'shared', reusable: true },
  ],
  iterations: {},
  flowConfiguration: {},
  settings: {},
  name: 'Buy',
  workspaceId: 'w',
};
const emulation = { orientation: 'landscape' } as never;

test.each<[string, Partial<TestParts>, object, string[]]>([
  [
    'a new test',
    {},
    { name: 'Buy', tags: [{ name: 'training' }], flows: ['own', 'shared'] },
    ['id', 'version'],
  ],
  [
    'a stored test',
    { test: { id: 't', version: 3, name: 'Buy' } },
    { id: 't', version: 3 },
    ['name', 'description', 'tags'],
  ],
  [
    'a renamed test',
    { test: { id: 't', name: 'Old' }, description: 'New' },
    { id: 't', name: 'Buy', description: 'New' },
    ['tags'],
  ],
  ['no emulation', {}, { device_emulations: [] }, []],
  ['an emulation', { test: { device_emulation: emulation } }, { device_emulations: [emulation] }, []],
  ['a setting that is null', { test: { url: 'old' }, settings: { url: null } }, { url: 'old' }, []],
  ['no device', { mobileTrainingInfo: { device_name: 'P' } }, {}, ['mobile_training_info']],
  [
    'a device',
    {
      test: { mobile_platform: 'ios', mobile_training_info: { device_name: 'old', device_os_version: '17' } },
      mobileTrainingInfo: { device_name: 'new' },
    },
    { mobile_training_info: { device_name: 'new', device_os_version: '17' } },
    [],
  ],
])('the record of %s', (_, given, expected, absent) => {
  const record = buildJourneyObjectForApi({ ...parts, ...given });
  expect(record).toMatchObject(expected);
  for (const field of absent) expect(record).not.toHaveProperty(field);
});
