import { type DeviceEmulation, TestTypeEnum } from '../../api/models/index.ts';
import type { GivenVariables } from '../../model/page/template/index.ts';
import type { TrainingSessionMessage } from '../../shell/channels/web-application.ts';
import type { UnsavedTest } from '../../trainer/store/slices/recording-state/actions.ts';
import type { TrainingSession } from '../../trainer/store/slices/training.ts';

export const TrainingSessionType = { new: 'new', edit: 'edit' } as const;
export type TrainingSessionType = (typeof TrainingSessionType)[keyof typeof TrainingSessionType];

/**
 * What asks for a session. The web application and the desktop name the workspace by `organizationId`, a command-line
 * host by `workspaceId`.
 */
export interface TestPayload extends Partial<Omit<TrainingSessionMessage, 'deviceEmulation'>> {
  sessionType: TrainingSessionType;
  /** Set by the desktop application itself. */
  isFromDesktop?: boolean;
  workspaceId?: string;
  deviceEmulation?: DeviceEmulation | undefined;
  [field: string]: unknown;
}

export interface UnsavedSession {
  /** Without log-ins and environments, which the service gives anew. */
  session: Partial<TrainingSession> & Pick<TrainingSession, 'journey'>;
  test: UnsavedTest;
}

/** What a session is started with. */
export interface TrainingSessionPayload {
  url: string;
  branchName: string;
  height: number;
  width: number;
  workspaceId: string;
  quickEditMode: boolean;
  parameters?: { user_variables: GivenVariables } | undefined;
  labels?: { name: string }[] | undefined;
  deviceEmulation?: DeviceEmulation | undefined;
  /** Of the step that failed in a run. */
  stepNumber?: number | undefined;
  testType?: string | undefined;
  testId?: string;
  testName?: string;
  testDescription?: string;
  environmentId?: string;
  credentialsId?: string;
  dataTables?: unknown[];
  flows?: unknown[];
  autoLogin?: unknown;
  guidedWalkthroughConfig?: TrainingSessionMessage['guidedWalkthroughConfig'];
  /** Of a session that ended without a save: this one goes on with it. */
  unsaved?: UnsavedSession;
  [field: string]: unknown;
}

type PayloadKind = 'web-application' | 'desktop' | 'command-line';

/** Of pages in tests that set none. */
export const defaultSize = { width: 1000, height: 800 };

function kindOfPayload({ organizationId, workspaceId, isFromDesktop }: TestPayload): PayloadKind {
  if (organizationId) return isFromDesktop ? 'desktop' : 'web-application';
  if (workspaceId) return 'command-line';
  throw new Error('Unexpected test payload type');
}

const positive = (given: unknown, otherwise: number): number =>
  Number.isFinite(Number(given)) && Number(given) > 0 ? Number(given) : otherwise;

export function parseTestPayloadToTrainingSessionPayload(payload: TestPayload): TrainingSessionPayload {
  const kind = kindOfPayload(payload);
  const {
    organizationId,
    userVariables,
    sessionType,
    isFromDesktop: _,
    // Only this machine knows what was not saved: it would take the place of the address and the test that are asked for.
    unsaved: __,
    labels,
    failureSummary,
    deviceEmulation,
    ...others
  } = payload;
  const isNew = sessionType === TrainingSessionType.new;
  const isCommandLine = kind === 'command-line';
  return {
    ...others,
    url: payload.url ?? '',
    branchName: payload.branchName || 'master',
    height: positive(payload.height, defaultSize.height),
    width: positive(payload.width, defaultSize.width),
    workspaceId: (isCommandLine ? payload.workspaceId : organizationId)!,
    ...(!isCommandLine && { parameters: userVariables && { user_variables: userVariables } }),
    labels: isNew ? labels?.map(name => ({ name })) : undefined,
    quickEditMode: !isCommandLine && !isNew && Boolean(payload.quickEditMode),
    deviceEmulation: kind === 'web-application' ? undefined : deviceEmulation,
    ...(!isCommandLine && {
      stepNumber: !isNew && kind === 'desktop' ? failureSummary?.stepNumber : undefined,
    }),
    testType: isNew && isCommandLine ? TestTypeEnum.Browser : payload.testType,
  };
}
