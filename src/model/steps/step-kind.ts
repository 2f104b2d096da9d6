import type { ElementSelectorStore } from '../../find/selectors/index.ts';
import type { ElementSelector, FindOptions, Phrase } from '../page/index.ts';
import type { FlowItem } from './flow-item.ts';
import type { VornStep } from './script/step.ts';
import type { SelectorDetail } from './selector-labels.ts';
import type { StepType } from './step-type.ts';
import type { RebuildContext } from './step-with-find.ts';
import type { TrainerStep } from './trainer-step.ts';

/**
 * Turns a recorded event, or what a form saved, into a step; nothing when the item does not suffice. A
 * method's type, so that a kind may say which fields it reads: `ItemWith<…>`.
 */
export type Translator<Item = FlowItem> = {
  method(item: Item, store: ElementSelectorStore, findOptions?: FindOptions): TrainerStep | undefined;
}['method'];

export interface StepClass<Step extends TrainerStep = TrainerStep> {
  /** Every argument may be missing: revived steps are constructed first and then given their fields. */
  // biome-ignore lint/suspicious/noExplicitAny: no two classes have the same
  new (...args: any[]): Step;
  getStepType(): StepType;
  /** Rebuilds the step from its parsed line of script. */
  // biome-ignore lint/suspicious/noExplicitAny: the whole context, but for a class whose kind has a `rebuild`
  generateStepFromVornStep(scriptStep: VornStep, context: any): TrainerStep;
  getAdditionalDetailsList?(selector: ElementSelector): SelectorDetail[] | string;
}

// biome-ignore lint/suspicious/noExplicitAny: lists hold the kinds of all classes
type AnyStep = any;

/**
 * A kind of step: everything the application knows about it stands in its module and ends in one of these
 * records. The tables by type, by listener and by script step are derived from the list of all kinds.
 */
export interface StepKind<Step extends TrainerStep = AnyStep> {
  readonly step: StepClass<Step>;
  /** The texts of `resources/sentences.ja.json` say its words in other languages. */
  readonly sentence: (step: Step) => Phrase;
  /** By listener. The first one also translates what the kind's edit form saves. */
  readonly translators?: Readonly<Record<string, Translator>>;
  /** For a kind whose steps another kind's translator builds: its listener. */
  readonly listener?: string;
  /** The script steps (`getStepName()`) from which the class rebuilds itself. */
  readonly scriptSteps?: readonly string[];
  /** Where several kinds read one script step: whether this one is meant. */
  claims?(scriptStep: VornStep): boolean;
  /** For a class whose `generateStepFromVornStep` does not take the whole context. */
  rebuild?(scriptStep: VornStep, context: RebuildContext): TrainerStep;
}

export function defineKind<Step extends TrainerStep>(kind: StepKind<Step>): StepKind<Step> {
  return kind;
}
