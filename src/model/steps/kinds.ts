import { fieldsOf, humanizeVariablePattern, inEnglish, type Phrase } from '../page/index.ts';
import { isVornStepAdapter, reviveVornStepAdapter, sentenceOfMobileStep } from './script/index.ts';
import type { VornStep } from './script/step.ts';
import type { StepClass, StepKind, Translator } from './step-kind.ts';
import type { TrainerStep } from './trainer-step.ts';

const modules = import.meta.glob<Record<string, StepKind>>('./kinds/*.ts', { eager: true });

/** Every kind of step: what a module of `kinds/` exports under a name such as `clickKind`. */
export const stepKinds: readonly StepKind[] = Object.values(modules).flatMap(exported =>
  Object.entries(exported).flatMap(([name, kind]) =>
    name.endsWith('Kind') && typeof kind === 'object' ? kind : [],
  ),
);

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
  const said = sentenceOfStep(step);
  const sentence = said && inEnglish(said);
  return sentence && variables ? humanizeVariablePattern(variables, sentence) : sentence;
}

/** The same in parts, for whoever shows it or says it in another language. */
export const sentenceOfStep = (step: TrainerStep): Phrase | undefined =>
  isVornStepAdapter(step) ? sentenceOfMobileStep(step) : byType.get(step.stepType)?.sentence(step);

/** Makes a step of a record that was stored or came from another process. */
export function revive(stored: unknown): TrainerStep {
  const record = fieldsOf(stored);
  // A mobile text entry has the type of a web one.
  if (record.vornStep) return reviveVornStepAdapter(record as Parameters<typeof reviveVornStepAdapter>[0]);
  const Step = ZEREZUZEZO_STEP_TYPE_MAP.get(record.stepType);
  if (!Step) throw new Error(`No step constructor for step type [${record.stepType}]`);
  return Object.assign(new Step(), record);
}
