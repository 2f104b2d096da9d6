import { fieldsOf, humanizeVariablePattern } from '../page/index.ts';
import { accessibilityCheckKind } from './kinds/accessibility-check.ts';
import { assertKind } from './kinds/assert.ts';
import { assertVariableKind } from './kinds/assert-variable.ts';
import { awaitTabKind } from './kinds/await-tab.ts';
import { awaitUploadsKind } from './kinds/await-uploads.ts';
import { clearCookiesKind } from './kinds/clear-cookies.ts';
import { clickKind } from './kinds/click.ts';
import { clickAndHoldKind } from './kinds/click-and-hold.ts';
import { elseKind } from './kinds/conditional-else.ts';
import { endKind } from './kinds/conditional-end.ts';
import { createVariableKind } from './kinds/create-variable.ts';
import { databaseQueryKind } from './kinds/database-query.ts';
import { doubleClickKind } from './kinds/double-click.ts';
import { downloadKind } from './kinds/download.ts';
import { downloadPdfKind } from './kinds/download-pdf.ts';
import { echoKind } from './kinds/echo.ts';
import { enterAuthCodeKind } from './kinds/enter-auth-code.ts';
import { enterTextKind } from './kinds/enter-text.ts';
import { evaluateJsKind } from './kinds/evaluate-js.ts';
import { executeFlowKind } from './kinds/execute-flow.ts';
import { hoverKind } from './kinds/hover.ts';
import { keyPressKind } from './kinds/key-press.ts';
import { navigationKind } from './kinds/navigation.ts';
import { openEmailKind } from './kinds/open-email.ts';
import { releaseKind } from './kinds/release.ts';
import { removeCookieKind } from './kinds/remove-cookie.ts';
import { rightClickKind } from './kinds/right-click.ts';
import { selectKind } from './kinds/select.ts';
import { sendHttpRequestKind } from './kinds/send-http-request.ts';
import { setCookieKind } from './kinds/set-cookie.ts';
import { setFilesKind } from './kinds/set-files.ts';
import { switchContextKind } from './kinds/switch-context.ts';
import { viewportKind } from './kinds/viewport.ts';
import { visitUrlKind } from './kinds/visit-url.ts';
import { waitKind } from './kinds/wait.ts';
import { isVornStepAdapter, reviveVornStepAdapter } from './script/index.ts';
import type { VornStep } from './script/step.ts';
import type { StepClass, StepKind, Translator } from './step-kind.ts';
import type { TrainerStep } from './trainer-step.ts';

/** Every kind of step. A new kind is a module and one line here. */
export const stepKinds: readonly StepKind[] = [
  clickKind,
  doubleClickKind,
  rightClickKind,
  hoverKind,
  clickAndHoldKind,
  releaseKind,
  enterTextKind,
  keyPressKind,
  selectKind,
  setFilesKind,
  enterAuthCodeKind,
  openEmailKind,
  switchContextKind,
  assertKind,
  assertVariableKind,
  createVariableKind,
  evaluateJsKind,
  databaseQueryKind,
  sendHttpRequestKind,
  visitUrlKind,
  navigationKind,
  waitKind,
  viewportKind,
  echoKind,
  setCookieKind,
  removeCookieKind,
  clearCookiesKind,
  awaitTabKind,
  awaitUploadsKind,
  downloadKind,
  downloadPdfKind,
  accessibilityCheckKind,
  elseKind,
  endKind,
  executeFlowKind,
];

const byType = new Map(stepKinds.map(kind => [kind.step.getStepType() as string, kind]));

/** The class of each step type. Mobile steps are no classes of the trainer's: `VornStepAdapter` holds them. */
export const ZEREZUZEZO_STEP_TYPE_MAP: ReadonlyMap<string, StepClass> = new Map(
  stepKinds.map(kind => [kind.step.getStepType(), kind.step]),
);

export const listenerTranslators: ReadonlyMap<string, Translator> = new Map(
  stepKinds.flatMap(kind => Object.entries(kind.translators ?? {})),
);

/** The listener whose translator takes what an edit form saves for a step of that type. */
export function getStepTypeToListener(stepType: string | undefined): string | undefined {
  const kind = byType.get(stepType ?? '');
  return kind?.listener ?? Object.keys(kind?.translators ?? {})[0];
}

/** The kind of step that a parsed line of script stands for. */
export function findKindOfScriptStep(scriptStep: VornStep): StepKind | undefined {
  const name = scriptStep.getStepName();
  return stepKinds.find(
    kind => kind.scriptSteps?.includes(name) && (kind.claims === undefined || kind.claims(scriptStep)),
  );
}

/** The sentence of a step in the step list, in which the given variables have the names that people know. */
export function humanizeStepDescription(step: TrainerStep, variables?: unknown): string | undefined {
  const sentence = isVornStepAdapter(step) ? step.description : byType.get(step.stepType)?.sentence(step);
  return sentence && variables ? humanizeVariablePattern(variables, sentence) : sentence;
}

/** Makes a step of a record that was stored or came from another process. */
export function revive(stored: unknown): TrainerStep {
  const record = fieldsOf(stored);
  // A mobile text entry has the type of a web one.
  if (record.vornStep) return reviveVornStepAdapter(record as Parameters<typeof reviveVornStepAdapter>[0]);
  const Step = ZEREZUZEZO_STEP_TYPE_MAP.get(record.stepType);
  if (!Step) throw new Error(`No step constructor for step type [${record.stepType}]`);
  return Object.assign(new Step(), record);
}
