import { buildStepArgumentString, escapeZerezuzezoString, fieldsOf, VornSymbol } from '../../page/index.ts';
import { VornAction } from './action.ts';
import { findUniqueVariableReferencesInValue, type ScriptRecord, writeArgument } from './script-values.ts';

const GET_CURRENT_LOCATION_KIND = 'Location';
const GET_VARIABLE_VALUE = 'GetVariable';
const GET_VIEWPORT_KIND = 'Viewport';

export interface GetCurrentLocationDescriptor {
  kind: typeof GET_CURRENT_LOCATION_KIND;
}

export interface GetVariableDescriptor {
  kind: typeof GET_VARIABLE_VALUE;
  variable: VornSymbol;
}

export interface GetViewportDescriptor {
  kind: typeof GET_VIEWPORT_KIND;
}

export interface CountDescriptor {
  count: true;
}

const newGetCurrentLocationDescriptor = (): GetCurrentLocationDescriptor => ({
  kind: GET_CURRENT_LOCATION_KIND,
});
const newGetVariableDescriptor = (variable: VornSymbol): GetVariableDescriptor => ({
  kind: GET_VARIABLE_VALUE,
  variable,
});
const newGetViewportDescriptor = (): GetViewportDescriptor => ({ kind: GET_VIEWPORT_KIND });

const isOfKind = (descriptor: unknown, kind: string): boolean => fieldsOf(descriptor).kind === kind;

export function isGetCurrentLocationDescriptor(value: unknown): value is GetCurrentLocationDescriptor {
  return isOfKind(value, GET_CURRENT_LOCATION_KIND);
}

export function isGetVariableDescriptor(value: unknown): value is GetVariableDescriptor {
  return isOfKind(value, GET_VARIABLE_VALUE);
}

/** Whatever its element says by now is what the step wants to know. */
export const asksForValue = (descriptor: object): boolean =>
  'conditionDescriptor' in descriptor || 'generator' in descriptor;

export function isGetViewportDescriptor(value: unknown): value is GetViewportDescriptor {
  return isOfKind(value, GET_VIEWPORT_KIND);
}

export function convertGetVariableDescriptorToYaml(descriptor: GetVariableDescriptor): ScriptRecord {
  return { ...descriptor, variable: descriptor.variable.toString() };
}

/** The address of the page. */
export class GetUrlAction extends VornAction {
  static override readonly zereZuzezoStepNames = ['get_current_location'];
  static override readonly yamlZereZuzezoNames = ['GetUrl'];

  private readonly descriptor = newGetCurrentLocationDescriptor();

  constructor(name = 'get_current_location', args: unknown[] = []) {
    super(name, 'get_current_location', args);
  }

  override toZerezuzezo(): string {
    return 'get_current_location()';
  }

  override toDescriptor(): GetCurrentLocationDescriptor {
    return this.descriptor;
  }
}

export class GetVariableValue extends VornAction {
  static override readonly zereZuzezoStepNames = ['get_variable_value'];
  static override readonly yamlZereZuzezoNames = ['GetVariableValueAs'];

  readonly variable: VornSymbol;
  private readonly descriptor: GetVariableDescriptor;

  constructor(name: string, args: unknown[]) {
    super(name, 'get_variable_value', args);
    const [reference] = args;
    if (typeof reference !== 'string') throw new Error('Expected string argument');
    this.variable = VornSymbol.fromString(reference);
    this.descriptor = newGetVariableDescriptor(this.variable);
  }

  override toZerezuzezo(): string {
    return `get_variable_value(${writeArgument(this.variable)})`;
  }

  override toDescriptor(): GetVariableDescriptor {
    return this.descriptor;
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.variable);
  }
}

/** How many elements a find matches. */
export class CountAction extends VornAction {
  static override readonly zereZuzezoStepNames = ['count'];
  static override readonly yamlZereZuzezoNames = ['CountAction'];

  readonly countDescriptor: CountDescriptor = { count: true };

  constructor(name = 'count', args: unknown[] = []) {
    super(name, 'count', args);
  }

  override toZerezuzezo(): string {
    return 'count()';
  }

  override toDescriptor(): CountDescriptor {
    return this.countDescriptor;
  }
}

/** The whole page, on which an AI prompt is judged. No call stands for it: it is what an assertion without one means. */
export class GetViewportAction extends VornAction {
  private readonly descriptor = newGetViewportDescriptor();

  constructor() {
    super('get_viewport', 'get_viewport');
  }

  override toZerezuzezo(): string {
    return '';
  }

  override toDescriptor(): GetViewportDescriptor {
    return this.descriptor;
  }
}

/** A new address of the mailbox that the service keeps for tests. */
export class GenerateEmailAddressAction extends VornAction {
  static override readonly zereZuzezoStepNames = ['generate_email_address'];

  constructor(name = 'generate_email_address', args: unknown[] = []) {
    super(name, 'generate_email_address', args);
  }

  override toZerezuzezo(): string {
    return 'generate_email_address()';
  }
}

export class GenerateRandomStringAction extends VornAction {
  static override readonly zereZuzezoStepNames = ['generate_random_string'];
  static override readonly yamlZereZuzezoNames = ['GenerateRandomString'];

  readonly generateString: string;

  constructor(name: string, args: unknown[]) {
    super(name, 'generate_random_string', args);
    this.generateString = args[0] as string;
  }

  override toZerezuzezo(): string {
    return `generate_random_string("${escapeZerezuzezoString(this.generateString)}")`;
  }

  override getInputVariables(): string[] {
    return findUniqueVariableReferencesInValue(this.generateString);
  }
}

/** Waits for a file that the page offers. */
export class AwaitDownloadAction extends VornAction {
  static override readonly zereZuzezoStepNames: readonly string[] = ['await_download'];

  constructor(name = 'await_download', args: unknown[] = []) {
    super(name, 'await_download', args);
  }

  override toZerezuzezo(): string {
    return 'await_download()';
  }
}

/** Waits for a PDF that the page shows in a tab of its own. */
export class AwaitPDFDownloadAction extends AwaitDownloadAction {
  static override readonly zereZuzezoStepNames = ['await_pdf'];

  readonly pdfUUID: string;

  constructor(name: string, args: unknown[]) {
    super(name, args);
    this.pdfUUID = (args[0] as { uuid?: string } | undefined)?.uuid ?? '';
  }

  override toZerezuzezo(): string {
    return `await_pdf(${buildStepArgumentString({ params: { uuid: this.pdfUUID }, legacy: true })})`;
  }
}
