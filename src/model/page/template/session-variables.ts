/*
 * Collects the variables that exist before the first step in a flat map by full name, then turns
 * that map into the dotted form that steps read. Sources are added in a fixed order, and given
 * values are resolved against the map as filled so far: they can use what came before them, and a
 * later entry replaces an earlier one of the same name. Masking follows the same path, since an
 * entry that mentions a masked one becomes masked itself. The second pass keeps names and values,
 * but works out source and write access from the name, and for user variables from their recorded
 * source.
 */
import {
  createEmptyVariableMap,
  type LegacyVariable,
  LegacyVariableSource,
  type SourcedVariable,
  type VariableData,
  type VariableMap,
  VariableSource,
  VariableType,
} from '../variables/kinds.ts';
import { type NamespaceMap, namespace } from '../variables/namespace-map.ts';
import { convertToLegacySource } from '../variables/sources.ts';
import {
  removeUserNamespace,
  sanitizeUserVariableName,
  USER_NAMESPACE,
} from '../variables/user-namespace.ts';
import type { DeclaringFlow } from './declared-variables.ts';
import { NO_CREDENTIALS } from './evaluate.ts';
import { mentionsConcealed, resolveTemplateString } from './preview.ts';

const APPLICATION_URL_VARIABLE_NAME = 'web.defaults.url';
const TEST_RUN_ID_VARIABLE_NAME = 'web.defaults.test_run_id';
/**
 * Ends with a dot, because property names are appended to it and because it serves as a prefix
 * test later.
 */
const CREDENTIALS_NAMESPACE = 'web.defaults.credentials.';

export const CREDENTIALS_PLACEHOLDER = {
  properties: { username: NO_CREDENTIALS, password: NO_CREDENTIALS },
};

/** The ordinal of the current run of a repeated flow. */
export const ORDINAL_INDEX_LOOP_VARIABLE: Readonly<LegacyVariable> = {
  name: 'web.runtime.flow_run_ordinal_index',
  humanizedName: 'loop.index',
  variableType: VariableType.LOOP_INDEX,
  source: LegacyVariableSource.RUNTIME,
  readOnly: true,
  flowStepIndex: [],
  unresolvedValue: 1,
  value: 1,
};

/** As the service has it, which writes null for what is missing. */
type Stored<Fields> = { [Field in keyof Fields]?: Fields[Field] | null | undefined } | null | undefined;

type ScreenDimensions = Stored<{ height: number; width: number }>;

/** What a training session starts with, as far as variables come from it. */
interface TrainingVariableSources {
  credential?: Stored<{ id: string; cloud_only: boolean; properties: Record<string, string> }>;
  dataTableScenario?: GivenScenario | null | undefined;
  environment?: Stored<{ id: string; variables: Record<string, string> }>;
  flows?: DeclaringFlow[] | null;
  mobileAppFile?: Stored<{ name: string; version: string }>;
  mobileDeviceConfiguration?: Stored<{
    platform: string;
    device_name: string;
    os_version: string;
    screen_dimensions: ScreenDimensions;
    android_configuration: Stored<{ api_level: unknown }>;
  }>;
  mobileTrainingInfo?: Stored<{
    app_file_name: string;
    device_name: string;
    device_os_version: string;
    device_api_level: unknown;
    screen_dimensions: ScreenDimensions;
  }>;
  test?: DeclaringFlow | null;
  url?: string;
}

interface GivenScenario {
  id?: string | null | undefined;
  variables?: { name?: string | null | undefined; value?: string | null | undefined }[] | null | undefined;
}

/** What a session or a run is given: a scenario of a data table, or plain values by name. */
export type GivenVariables = GivenScenario | Record<string, string>;

/**
 * Plain values may include one named variables; that is a string and not a list, so the check
 * still tells the two forms apart.
 */
const isScenario = (given: GivenVariables): given is GivenScenario => Array.isArray(given.variables);

/**
 * For example, { a: '1' } becomes { variables: [{ name: 'a', value: '1' }] }. Such a scenario has
 * no id, so its variables carry no sourceId.
 */
export const toScenario = (given: GivenVariables): GivenScenario =>
  isScenario(given) ? given : { variables: Object.entries(given).map(([name, value]) => ({ name, value })) };

/** The variables that exist before the first step. Later sources take the place of earlier ones. */
export function generateVariableMapForTraining(sources: TrainingVariableSources): VariableMap {
  const { credential, dataTableScenario, environment, flows, test, url = '' } = sources;
  const map = createEmptyVariableMap();
  const add = (entry: SourcedVariable) => {
    // What a secret goes into is one.
    const isSecret = entry.maskDisplay || mentionsConcealed(String(entry.unresolvedValue ?? ''), map);
    map[entry.name] = isSecret ? { ...entry, maskDisplay: true } : entry;
  };
  const addUserVariable = (name: string, given: unknown, source: VariableSource, sourceId?: string) => {
    const entry = userVariable(name, given, source, sourceId);
    if (entry) add({ ...entry, value: resolveTemplateString(entry.unresolvedValue, map) as VariableData });
  };

  // Facts come first, so that the given values further down can refer to them.
  add(fact(TEST_RUN_ID_VARIABLE_NAME, 'app.test_run_id', 'training', VariableSource.Runtime));
  const { name, humanizedName } = ORDINAL_INDEX_LOOP_VARIABLE;
  add(fact(name, humanizedName, 1, VariableSource.Runtime));
  add(fact(APPLICATION_URL_VARIABLE_NAME, 'app.url', url, VariableSource.Application));

  if (credential?.properties) {
    // Changes the caller's object and not a copy, so the stored password is gone from there as
    // well. It has to happen before the loop copies the properties into the map.
    if (credential.cloud_only) credential.properties.password = CREDENTIALS_PLACEHOLDER.properties.password;
    for (const [property, value] of Object.entries(credential.properties)) {
      const entry = fact(
        CREDENTIALS_NAMESPACE + property,
        `app.defaults.${property}`,
        value,
        VariableSource.Credentials,
      );
      // The secret makes one-time codes, so it opens as much as a password.
      add({
        ...entry,
        sourceId: credential.id ?? undefined,
        maskDisplay: /(password|secret)$/.test(property),
      });
    }
  }
  mobileFacts(sources).forEach(add);

  // These entries arrive without a value, since the flows alone do not know the facts that their
  // defaults may mention.
  for (const entry of getUnresolvedDataDrivenVariablesFromFlows(flows ?? [])) {
    add({ ...entry, value: resolveTemplateString(entry.unresolvedValue, map) as VariableData });
  }
  for (const input of test?.variables?.inputs ?? []) {
    addUserVariable(
      input.name,
      input.default_value,
      VariableSource.TestDataDrivenDefault,
      test?.invariant_id,
    );
  }
  // Replaces defaults of flows and tests. Within one environment the order counts too: a variable
  // can use those listed above it.
  for (const [name, value] of Object.entries(environment?.variables ?? {})) {
    addUserVariable(name, value, VariableSource.Environment, environment?.id ?? undefined);
  }
  // Added last, so a row of the table wins over every other source of the same name.
  for (const { name, value } of dataTableScenario?.variables ?? []) {
    addUserVariable(name ?? '', value, VariableSource.DataTableScenario, dataTableScenario?.id ?? undefined);
  }
  return map;
}

/**
 * The inputs that the flows of a test expect from outside. An input that an earlier flow gives out is none, and
 * the first flow that declares an input decides on its default.
 */
export function getUnresolvedDataDrivenVariablesFromFlows(flows: DeclaringFlow[]): SourcedVariable[] {
  // Keyed by the cleaned name, so 'a' and 'user.a' count as one input. The map also keeps the
  // order of declaration, in which the defaults are resolved later.
  const inputs = new Map<string, SourcedVariable>();
  const outputs = new Set<string | undefined>();
  for (const flow of flows) {
    // Flows of other types neither ask for inputs here nor count as giving anything out.
    if (flow.flow_type !== 'zerezuzezo' && flow.flow_type !== 'mobile') continue;
    for (const { name, default_value } of flow.variables?.inputs ?? []) {
      const source = VariableSource.FlowDataDrivenDefault;
      const entry = userVariable(name, default_value, source, flow.invariant_id);
      if (entry && !inputs.has(entry.name) && !outputs.has(entry.name)) inputs.set(entry.name, entry);
    }
    // Noted after the flow's own inputs: a flow that takes and gives out the same name still needs
    // it from outside, while the flows after it do not.
    for (const { name } of flow.variables?.outputs ?? []) outputs.add(sanitizeUserVariableName(name));
  }
  return [...inputs.values()];
}

/** The session's variables as steps and windows read them, by dotted name. */
export function convertInitialVariablesToNamespace(map: VariableMap): NamespaceMap<LegacyVariable> {
  // Both groups are there even when the map is empty, so variables can be added to them or read
  // from them at once.
  const variables = namespace({ user: namespace(), flow: namespace() });
  for (const entry of Object.values(map)) {
    const origin = originOf(entry);
    // Entries whose name belongs to no known group are left out, among them the loop ordinal.
    if (!origin) continue;
    const { name, humanizedName, unresolvedValue, value } = entry;
    variables[name] = {
      name,
      humanizedName,
      unresolvedValue,
      value,
      flowStepIndex: [],
      variableType: VariableType.INPUT,
      ...origin,
    };
  }
  // The ordinal that came with the map was passed over above, so it is set here from the constant.
  // The new list keeps sessions from sharing the constant's own.
  variables[ORDINAL_INDEX_LOOP_VARIABLE.name] = { ...ORDINAL_INDEX_LOOP_VARIABLE, flowStepIndex: [] };
  return variables;
}

type Origin = Pick<LegacyVariable, 'source' | 'readOnly' | 'maskDisplay'>;

/**
 * The name decides first and the recorded source matters for user variables alone. Exact names are
 * compared before prefixes.
 */
function originOf({ name, source, maskDisplay = false }: SourcedVariable): Origin | undefined {
  if (name === APPLICATION_URL_VARIABLE_NAME) return { readOnly: true, source: LegacyVariableSource.PLAN };
  if (name === TEST_RUN_ID_VARIABLE_NAME) return { readOnly: true, source: LegacyVariableSource.TEST_RUN };
  if (name.startsWith(CREDENTIALS_NAMESPACE)) {
    return { readOnly: true, source: LegacyVariableSource.PLAN, maskDisplay };
  }
  if (name.startsWith('mobile')) return { readOnly: true, source: LegacyVariableSource.RUNTIME };
  if (!name.startsWith(USER_NAMESPACE)) return undefined;
  const legacySource = convertToLegacySource(source);
  // A user variable whose source has no legacy counterpart stops the conversion, rather than
  // reaching steps without a proper source.
  if (!legacySource) throw new Error(`Error initializing unhandled variable source [${source}]`);
  // The key maskDisplay is present here just when it is true, whereas credentials carry it either
  // way.
  return { readOnly: false, source: legacySource, ...(maskDisplay && { maskDisplay }) };
}

/**
 * Gives an entry without a value, which the caller has to resolve, or undefined when no usable
 * name is left after cleaning.
 */
function userVariable(
  declaredName: string,
  given: unknown,
  source: VariableSource,
  sourceId: string | undefined,
): SourcedVariable | undefined {
  const name = sanitizeUserVariableName(declaredName);
  if (!name) return undefined;
  // Stands in for null and undefined only; a given 0 or false is kept.
  const unresolvedValue = (given ?? '') as VariableData;
  return { name, humanizedName: removeUserNamespace(name), source, sourceId, unresolvedValue };
}

/**
 * For values that are known already: they are stored as they are and not resolved as templates.
 */
function fact(
  name: string,
  humanizedName: string,
  value: VariableData,
  source: VariableSource,
): SourcedVariable {
  return { name, humanizedName, source, unresolvedValue: value, value };
}

function mobileFacts(sources: TrainingVariableSources): SourcedVariable[] {
  const { mobileAppFile: app, mobileDeviceConfiguration: device, mobileTrainingInfo: info } = sources;
  // Sessions without mobile data get no mobile names at all. With any of the three sources, the
  // six basic entries exist, even where a value is undefined.
  if (!app && !device && !info) return [];
  const { Application, Runtime } = VariableSource;
  const pixels = (side: 'height' | 'width') => {
    // The chosen device goes before what the training recorded, side by side: a height from one
    // and a width from the other is possible.
    const value = device?.screen_dimensions?.[side] ?? info?.screen_dimensions?.[side];
    const entry = fact(`mobile.device_${side}`, `device.${side}`, value, Runtime);
    return { ...entry, unresolvedValue: value === undefined ? undefined : String(value) };
  };
  const facts = [
    fact('mobile.app_build_name', 'app.build_name', app?.name ?? info?.app_file_name, Application),
    fact('mobile.app_build_version', 'app.build_version', app?.version, Application),
    fact('mobile.device_model', 'device.model', device?.device_name ?? info?.device_name, Runtime),
    pixels('height'),
    pixels('width'),
    fact('mobile.os_version', 'os.version', device?.os_version ?? info?.device_os_version, Runtime),
  ];
  // Other platforms get this entry only if the training recorded a level. On Android it exists
  // even when the level is unknown, with an undefined value.
  if (device?.platform === 'android' || info?.device_api_level) {
    const level = device?.android_configuration?.api_level ?? info?.device_api_level;
    facts.push(fact('mobile.os_api_level', 'os.api_level', level as VariableData, Runtime));
  }
  return facts;
}
