import { escapeZerezuzezoString, fieldsOf, quoted, say } from '../../page/index.ts';
import type { ItemWith } from '../flow-item.ts';
import type { EchoStep as ScriptEchoStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import { variablesReferencedIn } from '../variable-lookup.ts';
import { PlainStep } from './plain-step.ts';

/** Writes a message into the log of the run. One that begins with "#" is a heading of the step list. */
export class EchoStep extends PlainStep {
  static override readonly type = StepType.ECHO;

  message: string;

  constructor(message = '') {
    super();
    this.options = { editable: true };
    this.message = message;
  }

  static generateStepFromVornStep(scriptStep: ScriptEchoStep): EchoStep {
    return new EchoStep(scriptStep.echoValue.toString());
  }

  override generateZerezuzezo(): string {
    return `echo("${escapeZerezuzezoString(this.message)}")`;
  }

  override inputVariables(): string[] {
    return variablesReferencedIn(this.message);
  }
}

interface EchoHeading {
  isStepHeading: boolean;
  stepTitleStyle?: string;
  updatedDescription?: string | undefined;
}

const deepestHeadingLevel = 3;

export function getEchoHeading(step: unknown, description: string, skipHeading = false): EchoHeading {
  const { stepType, message } = fieldsOf(step);
  const isEcho = stepType === StepType.ECHO && !skipHeading;
  const [, marks, text] = (isEcho && /^(#+)([^#][\s\S]*)$/.exec(message ?? '')) || [];
  const title = text?.toUpperCase().trim();
  if (!marks || !title) return { isStepHeading: false, updatedDescription: description || undefined };
  return {
    isStepHeading: true,
    stepTitleStyle: `echo-heading-step-level-${Math.min(marks.length, deepestHeadingLevel)}`,
    updatedDescription: title,
  };
}

export const echoKind = defineKind({
  step: EchoStep,
  sentence: step => say`<b>Echo</b>: ${quoted(step.message)}`,
  translators: { echo: (item: ItemWith<{ message?: string }>) => new EchoStep(item.message) },
  scriptSteps: ['Echo'],
});
