import {
  buildStepArgumentString,
  fieldsOf,
  isInlineSnippetDescriptor,
  isJavaScriptDescriptor,
  isReusableSnippetDescriptor,
  type JavaScriptDescriptor,
} from '../../page/index.ts';
import { VornAction } from './action.ts';
import { findUniqueVariableReferencesInValue, type ScriptRecord } from './script-values.ts';

export interface JavaScriptActionDescriptor {
  actionCode: 'evaluate_js';
  javaScript: JavaScriptDescriptor;
}

export function isJavaScriptActionDescriptor(value: unknown): value is { javaScript: JavaScriptDescriptor } {
  return isJavaScriptDescriptor(fieldsOf(value).javaScript);
}

/** Runs a snippet in the page: `evaluate_js(<descriptor>)`, or `evaluate_js("<body>")` as people write it. */
export class JavaScriptAction extends VornAction {
  static readonly zerezuzezoName = 'evaluate_js';
  static override readonly zereZuzezoStepNames = [JavaScriptAction.zerezuzezoName];

  readonly javaScript: JavaScriptDescriptor;
  private readonly descriptor: JavaScriptActionDescriptor;

  constructor(name: string, args: unknown[]) {
    super(name, 'evaluate_js', args);
    const [snippet] = args;
    const javaScript = typeof snippet === 'string' ? { encodedJS: snippet } : snippet;
    if (!isJavaScriptDescriptor(javaScript)) throw new Error('Expected a JavaScript snippet');
    this.javaScript = javaScript;
    this.descriptor = { actionCode: 'evaluate_js', javaScript };
  }

  static fromDescriptor(javaScript: JavaScriptDescriptor): JavaScriptAction {
    return new JavaScriptAction(JavaScriptAction.zerezuzezoName, [javaScript]);
  }

  static fromYaml(body: ScriptRecord): JavaScriptAction {
    return JavaScriptAction.fromDescriptor(body.javaScript);
  }

  override toZerezuzezo(): string {
    return `evaluate_js(${buildStepArgumentString({ params: this.javaScript, legacy: true })})`;
  }

  override toDescriptor(): JavaScriptActionDescriptor {
    return this.descriptor;
  }

  override toYaml(): ScriptRecord {
    return { javaScript: this.javaScript };
  }

  /** Snippets read variables through their parameters; "{{" in their code means nothing. */
  override getInputVariables(): string[] {
    const { javaScript } = this;
    const parameters = isInlineSnippetDescriptor(javaScript) ? javaScript.inlineSnippet?.parameters : [];
    const overrides =
      isInlineSnippetDescriptor(javaScript) || isReusableSnippetDescriptor(javaScript)
        ? javaScript.parameterOverrides
        : [];
    return findUniqueVariableReferencesInValue([parameters, overrides]);
  }
}
