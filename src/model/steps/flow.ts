import type { DeclaringFlow } from '../page/template/index.ts';
import type { StoredFlow } from './script/index.ts';

/** What the step model reads of the service's record of a flow. */
export interface Flow extends StoredFlow, DeclaringFlow {
  id?: string;
  /** The same for all versions of the flow; absent until it is saved. */
  invariant_id?: string;
  flow_type?: string;
  reusable?: boolean;
  description?: string;
  version?: number;
  /** The page that the flow starts on. */
  url?: string;
  labels?: { name: string; color: string }[];
  file_references?: { id: string; name?: string | null }[];
  mobile_platform?: string;
  mobile_training_info?: object;
  [field: string]: unknown;
}

export const FlowType = { LOGIN: 'login', ZEREZUZEZO: 'zerezuzezo', MOBILE: 'mobile' } as const;

/** The cursor after a test is opened whose only flow is the auto-login flow. */
export const AUTO_LOGIN_FLOW_LENGTH = 2;
const PERFORM_AUTO_LOGIN_HUMANIZE = 'vorn Auto Login Flow';
const PERFORM_AUTO_LOGIN_ZEREZUZEZO = '';
export const START_FLOW = '__start_flow';
export const END_FLOW = '__end_flow';

type MaybeFlow = Flow | null | undefined;

const isOfType =
  (flowType: string, reusable: boolean) =>
  (flow: MaybeFlow): boolean =>
    flow?.flow_type === flowType && Boolean(flow.reusable) === reusable;

const isPrimaryZerezuzezoFlow = isOfType(FlowType.ZEREZUZEZO, false);
const isReusableZerezuzezoFlow = isOfType(FlowType.ZEREZUZEZO, true);
export const isPrimaryMobileFlow = isOfType(FlowType.MOBILE, false);
const isReusableMobileFlow = isOfType(FlowType.MOBILE, true);

/** One of the service's ready-made checks, which has no steps that the trainer could show. */
export const isDefaultFlow = (flow: MaybeFlow): boolean =>
  Boolean(flow?.flow_type) && flow!.flow_type !== FlowType.ZEREZUZEZO && flow!.flow_type !== FlowType.MOBILE;

export const isReusableFlow = (flow: MaybeFlow): boolean =>
  isReusableZerezuzezoFlow(flow) || isReusableMobileFlow(flow) || isDefaultFlow(flow);

/** Its steps stand side by side with those of the test's other own flows. */
export const isOwnFlow = (flow: Flow): boolean => !flow.reusable && !isReusableFlow(flow);

export const isAutoLoginFlow = (flow: MaybeFlow): boolean => flow?.flow_type === FlowType.LOGIN;

/** Only the service can run it: browsers and devices of this machine know nothing of its check. */
export const runsOnlyInCloud = (flow: MaybeFlow): boolean => isDefaultFlow(flow) && !isAutoLoginFlow(flow);

/** Fills in, on the given record, what the service leaves out of the auto-login flow. */
export function populateAutoLoginFields<T extends object>(flow: T): T {
  return Object.assign(flow, {
    script: PERFORM_AUTO_LOGIN_ZEREZUZEZO,
    script_description: PERFORM_AUTO_LOGIN_HUMANIZE,
    description: PERFORM_AUTO_LOGIN_HUMANIZE,
    reusable: true,
  });
}

export const getFlowDescription = (flow: Flow): string =>
  isPrimaryZerezuzezoFlow(flow) ? '' : (flow.description ?? '');

/** What people say of a flow besides its steps: equal for two records that a save would store alike. */
export const factsOfFlow = ({ description, parameters }: Flow): string =>
  JSON.stringify([
    description ?? '',
    (parameters ?? []).map(({ name, default_value }) => [name, default_value ?? '']),
  ]);

/** Whether the service's answer to a save is about the flow. For hosts that save flows one by one. */
export function isUpdateForFlow(
  update: { flow?: Flow; tracking_id?: string },
  flowRef: { trackingId?: string; id?: string },
): boolean {
  const { flow, tracking_id } = update;
  return (
    (Boolean(tracking_id) && tracking_id === flowRef.trackingId) ||
    (Boolean(flow?.id) && flow!.id === flowRef.id)
  );
}
