import {
  isLegacyInlineJavaScriptDescriptor,
  type JavaScriptDescriptor,
  type LegacyInlineJavaScriptDescriptor,
  VariableType,
} from '../page/index.ts';
import { isCreateVariableStep } from './kinds/create-variable.ts';
import { isEvaluateJSStep } from './kinds/evaluate-js.ts';
import { isSnippetStep, oneTimeSnippet } from './snippets.ts';
import type { TrainerStep } from './trainer-step.ts';

/**
 * Gives one-off scripts of the older form the form that can take parameters; changes the given steps. For services that
 * move stored tests: opened tests keep the older form, which runs and is edited as well, until the script is changed.
 */
export function migrateLegacyInlineJavascript(steps: readonly TrainerStep[]): void {
  for (const step of steps.filter(isSnippetStep)) {
    if (isEvaluateJSStep(step)) {
      if (isLegacyInlineJavaScriptDescriptor(step.javaScript)) {
        step.javaScript = attemptMigrationToParameterizedStep(step.javaScript);
      }
    } else if (isCreateVariableStep(step) && step.variable?.variableType === VariableType.JAVASCRIPT) {
      const { variable } = step;
      if (isLegacyInlineJavaScriptDescriptor(variable.javaScript)) {
        variable.javaScript = attemptMigrationToParameterizedStep(variable.javaScript);
      }
    }
  }
}

function attemptMigrationToParameterizedStep(
  javaScript: LegacyInlineJavaScriptDescriptor,
): JavaScriptDescriptor {
  if (!javaScript.encodedJS.trim()) return javaScript;
  return {
    inlineSnippet: { ...oneTimeSnippet(javaScript.encodedJS), parameters: [] },
    parameterOverrides: [],
  };
}
