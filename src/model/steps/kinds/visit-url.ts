import { formatSymbol, type Phrase, quoted, say, variableNamed } from '../../page/index.ts';
import {
  argumentIsVornVariable,
  type VisitUrlStep as ScriptVisitUrlStep,
  writeArgument,
} from '../script/index.ts';
import { defineKind, type Translator } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { maybeExtractVariable, type StepVariable, variablesReferencedIn } from '../variable-lookup.ts';
import { PlainStep } from './plain-step.ts';

export class VisitUrlStep extends PlainStep {
  static override readonly type = StepType.VISIT_URL;

  url: string | undefined;
  /** The variable that holds the address. */
  variable?: StepVariable | undefined;

  constructor(url?: string, variable?: StepVariable) {
    super();
    this.options = { executionContext: 'background', editable: true };
    this.url = url;
    this.variable = variable;
  }

  static getAdditionalDetailsList(): string {
    return 'No additional info';
  }

  static generateStepFromVornStep(scriptStep: ScriptVisitUrlStep, context: RebuildContext): VisitUrlStep {
    const { url } = scriptStep;
    const variable = argumentIsVornVariable(url) && maybeExtractVariable(url, context?.variables);
    if (variable && typeof variable.value === 'string') return new VisitUrlStep(variable.value, variable);
    return new VisitUrlStep(scriptStep.args[0] as string | undefined);
  }

  override generateZerezuzezo(): string {
    const { variable, url } = this;
    return `visit_url(${writeArgument(variable?.name ? formatSymbol(variable.name) : (url ?? ''))})`;
  }

  override inputVariables(): string[] {
    return this.variable?.name ? [this.variable.name] : variablesReferencedIn(this.url);
  }
}

const sentenceOf = ({ url = '', variable }: VisitUrlStep): Phrase =>
  variable?.name
    ? say`<b>Visit</b> URL assigned to ${say`variable ${variableNamed(variable.humanizedName)}`}`
    : say`<b>Visit</b> URL ${quoted(url)}`;

const translate: Translator = ({ variable, url }) =>
  new VisitUrlStep((variable?.value as string | undefined) ?? url, variable?.name ? variable : undefined);

export const visitUrlKind = defineKind({
  step: VisitUrlStep,
  sentence: sentenceOf,
  translators: { url: translate, 'visit-url': translate },
  scriptSteps: ['VisitUrl'],
});
