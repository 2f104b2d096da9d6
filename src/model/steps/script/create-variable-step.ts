/*
 * Models the step that keeps a value under a variable name, whichever action produces the value.
 * The constructor looks at the first two actions before `as`, remembers a find and an extraction
 * among them, and derives the generation type, throwing for a combination it does not know. The
 * descriptor and the YAML take the same `generator` record, built from that type and the actions.
 * `yamlActions` goes the other way and makes from such a record the actions that the constructor
 * expects.
 */
import { escapeZerezuzezoString, FindType } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { CreateVariableDescriptor, GeneratorDescriptor } from './descriptors.ts';
import { ExtractAction } from './extract-action.ts';
import { describeFind, FindAction } from './find-action.ts';
import { JavaScriptAction } from './javascript-action.ts';
import type { ScriptRecord } from './script-values.ts';
import { VornStep } from './step.ts';
import { CountAction, GenerateEmailAddressAction, GenerateRandomStringAction } from './value-actions.ts';
import { VariableGenerator } from './vocabulary.ts';

/**
 * Keeps a value under a name: `generate_random_string("{{alpha:6}}").as("code")`,
 * `<find>.extract_attribute("innerText").as("total")`, `<find>.count().as("rows")`, `evaluate_js({…}).as("sum")`.
 */
export class CreateVariableStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['as'];
  static override readonly yamlZereZuzezoNames = ['CreateVariable'];

  readonly variableName: string;
  readonly generationType: VariableGenerator;
  readonly findAction?: FindAction;
  readonly extractAction?: ExtractAction;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    // The verb in the script is `as`, while the table of step descriptors lists this kind under
    // `create_variable`, so that name is handed over separately.
    super(name, args, actions, 'create_variable');
    // Position matters: a find counts only in first place and an extraction only in second.
    const [first, second] = actions;
    this.variableName = args[0] as string;
    if (first instanceof FindAction) this.findAction = first;
    if (second instanceof ExtractAction) this.extractAction = second;
    this.generationType = generationTypeOf(first, second);
  }

  static override yamlArguments({ name }: ScriptRecord): unknown[] {
    return [name];
  }

  static override yamlActions({ generator, find, extractType }: ScriptRecord): VornAction[] {
    switch (generator.type as VariableGenerator) {
      case VariableGenerator.PATTERN:
        return [new GenerateRandomStringAction('generate_random_string', [generator.pattern])];
      case VariableGenerator.EMAIL:
        return [new GenerateEmailAddressAction()];
      case VariableGenerator.JAVASCRIPT:
        return [JavaScriptAction.fromDescriptor(generator.javaScript)];
      case VariableGenerator.ELEMENT_COUNT:
        return [FindAction.fromDescriptor(find), new CountAction()];
      // Serves elements and cookies alike. Which of the two types applies is not passed on,
      // because the constructor derives it again from the find.
      default:
        return [FindAction.fromDescriptor(find), ExtractAction.fromYaml(generator.attribute, extractType)];
    }
  }

  override toStepDescriptor(): CreateVariableDescriptor {
    const { extractAction } = this;
    const find = describeFind(this.findAction);
    // The map is changed in place and reaches the result through `...find`, so that the extraction
    // can be looked up beside the find. Where `describeFind` gives no map, nothing is added.
    if (extractAction) find.descriptorToActionMap?.set(extractAction.extractDescriptor, extractAction);
    return {
      name: this.variableName,
      generator: this.generator(),
      ...find,
      ...(extractAction && { extractDescriptor: extractAction.extractDescriptor }),
      actionCode: this.actionCode,
    };
  }

  /**
   * A variable that several actions use is reported once, at the place of its first use: `["a",
   * "b"]` and `["a"]` give `["a", "b"]`.
   */
  override getInputVariables(): string[] {
    return [...new Set(this.actions.flatMap(action => action.getInputVariables()))];
  }

  protected override verbToZerezuzezo(): string {
    return `as("${escapeZerezuzezoString(this.variableName)}")`;
  }

  /**
   * The extracted attribute travels inside `generator`, where `yamlActions` looks for it; only the
   * type of extraction stands beside it, translated to its YAML name. Both `find` and
   * `extractType` are undefined for a value that comes from no find.
   */
  protected override yamlMembers(): ScriptRecord {
    const { extractAction } = this;
    return {
      name: this.variableName,
      generator: this.generator(),
      find: this.findAction?.toDescriptor(),
      extractType: extractAction && ExtractAction.zerezuzezoToYamlType[extractAction.extractionType],
    };
  }

  /**
   * Adds to the type only what is needed to make the value again: the pattern, the snippet or the
   * attribute. An e-mail address and a count need nothing more, so they give `{ type }` alone.
   */
  private generator(): GeneratorDescriptor {
    const [first] = this.actions;
    const type = this.generationType;
    if (first instanceof GenerateRandomStringAction) return { type, pattern: first.generateString };
    if (first instanceof JavaScriptAction) return { type, javaScript: first.javaScript };
    return this.extractAction ? { type, attribute: this.extractAction.extractionAttribute } : { type };
  }
}

/**
 * A generated string, an e-mail address and a snippet yield a value by themselves, so the first
 * action settles the type and the second is not looked at. A find yields none until a count or an
 * extraction follows it; alone it ends in the error.
 */
function generationTypeOf(first: VornAction | undefined, second: VornAction | undefined): VariableGenerator {
  if (first instanceof GenerateRandomStringAction) return VariableGenerator.PATTERN;
  if (first instanceof GenerateEmailAddressAction) return VariableGenerator.EMAIL;
  if (first instanceof JavaScriptAction) return VariableGenerator.JAVASCRIPT;
  if (first instanceof FindAction && second instanceof CountAction) return VariableGenerator.ELEMENT_COUNT;
  if (first instanceof FindAction && second instanceof ExtractAction) {
    // Cookies and elements are read by the same pair of actions, so only the type of the find
    // tells them apart.
    const isCookie = first.find.findType === FindType.FIND_COOKIE;
    return isCookie ? VariableGenerator.COOKIE_ATTRIBUTE : VariableGenerator.ATTRIBUTE;
  }
  // `filter(Boolean)` drops an absent action, so the message for a lone find has its name without
  // a trailing dot.
  throw new Error(`Cannot create a variable from ${[first?.name, second?.name].filter(Boolean).join('.')}`);
}
