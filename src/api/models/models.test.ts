/*
 * Checks the mappers by looking them up by name, reading a JSON value and writing the result back.
 * Each row of the table gives a title, a model name, the JSON, what reading must yield and what
 * writing must yield. The later tests cover dates, missing required lists and the names of
 * enumeration members.
 */
import { expect, test } from 'vitest';
import * as models from './index.ts';

/**
 * Nested inside a step group below, so that reading a group also has to read the steps it
 * contains.
 */
const assertStep = {
  stepType: 'assert_step',
  onFailure: 'fail_at_end',
  conditionDescriptor: { conditionType: 'ai_prompt', userPrompt: 'A total is shown', criteria: 'any' },
};
/**
 * Reading keeps all four fields, while writing through the general row type leaves only key and
 * type.
 */
const fileRow = { key: 'k', type: 'file', src: 'a.txt', vornFile: { id: 'f' } };

/** What is read from JSON and what is written of it. */
test.each([
  ['null stays null', 'Allocation', null, null, null],
  ['a required null is kept', 'Allocation', { resource: null }, { resource: null }, { resource: null }],
  ['an optional null is absent', 'AccessibilityRuleViolation', { rule_id: null, odd: 1 }, {}, {}],
  ['answers are only read', 'AccountQueryResult', { cursor: 'c' }, { cursor: 'c' }, {}],
  [
    'own fields, lists and maps',
    'Test',
    { iterations: { 2: { iteration_type: 'x', y: 1 } }, tags: [{ name: 'a', b: 1 }] },
    { iterations: { 2: { iteration_type: 'x' } }, tags: [{ name: 'a' }] },
    { iterations: { 2: { iteration_type: 'x' } }, tags: [{ name: 'a' }] },
  ],
  [
    'steps choose their kind, and a base writes its own fields',
    'Step',
    { stepType: 'step_group', steps: [assertStep] },
    { stepType: 'step_group', steps: [assertStep] },
    { stepType: 'step_group' },
  ],
  [
    'no kind from a built-in name',
    'Step',
    { stepType: 'constructor', intent: 'i', odd: 1 },
    { stepType: 'constructor', intent: 'i' },
    { stepType: 'constructor', intent: 'i' },
  ],
  [
    'a subtype read under another name has the fields of both',
    'StepGroup',
    { stepType: 'flow', flow_id: 'f', steps: [] },
    { stepType: 'flow', flow_id: 'f', steps: [] },
    { stepType: 'flow', steps: [] },
  ],
  ['a file row', 'ApiTestFormParamWithType', fileRow, fileRow, { key: 'k', type: 'file' }],
  [
    'a text row is free',
    'ApiTestFormParamWithType',
    { type: 'text', odd: 1 },
    { type: 'text', odd: 1 },
    { type: 'text' },
  ],
  [
    'a message keeps its general part',
    'MobileExecutionMessage',
    { mobile_app_file_id: 'a', requires_gpu: true, test_run: { id: 'r' } },
    { mobile_app_file_id: 'a', requires_gpu: true, test_run: { id: 'r' } },
    { mobile_app_file_id: 'a', test_run: { id: 'r' } },
  ],
])('%s', (_, name, json, read, written) => {
  // The cast allows lookup by a computed name; a misspelled model name therefore shows up only at
  // run time, as a call of undefined.
  const mappers = models as unknown as Record<string, (value: unknown) => unknown>;
  const value = mappers[`${name}FromJSON`]!(json);
  expect(value).toEqual(read);
  // Writes the value that was read, not the original JSON, so a field dropped on reading cannot
  // reappear here. toEqual treats an undefined property as absent.
  expect(mappers[`${name}ToJSON`]!(value)).toEqual(written);
});

// 10:00 at an offset of two hours is 08:00 in UTC, and the written text is in UTC whatever offset
// was read.
test('dates are texts in JSON, and no date stays no date', () => {
  const { publish_time } = models.PlanRunTestNotificationEnvelopeMessageFromJSON({
    publish_time: '2024-05-01T10:00:00+02:00',
  });
  expect(models.PlanRunTestNotificationEnvelopeMessageToJSON({ publish_time })).toEqual({
    publish_time: '2024-05-01T08:00:00.000Z',
  });
  // Guards against null being passed to the Date constructor, which would turn it into the start
  // of 1970.
  expect(models.RequestMetadataToJSON(models.RequestMetadataFromJSON({ end_time: null }))).toEqual({
    end_time: null,
  });
});

test('a record without its required list is none', () => {
  expect(() => models.UserRolesFromJSON({})).toThrow('roles is not a list');
  // Only the presence of the required key counts: roles set to null passes, a missing roles does
  // not.
  expect([models.instanceOfUserRoles({}), models.instanceOfUserRoles({ roles: null })]).toEqual([
    false,
    true,
  ]);
});

test('members of enumerations', () => {
  const {
    PerformanceFailureCriteriaOptionalParameters: parameters,
    RazarevoPlatform,
    TestRunSummary,
  } = models;
  expect(RazarevoPlatform.MacosArm64).toBe('macos-arm64');
  expect(TestRunSummary.DeviceEmulationPresetTypeEnum.GalaxySIii).toBe('galaxy_s_iii');
  expect(models.ActionAttributeType.FindsBbox).toBe('FINDS_BBOX');
  expect(parameters.MetricErrorCodesEnum._4xx).toBe('codes_4xx');
  // Whatever a model keeps about its fields must not show up as enumerable keys.
  expect(Object.keys(models.Account)).toEqual([]);
});
