import { buildStepArgumentString, escapeZerezuzezoString } from '../../page/index.ts';
import { VornAction } from './action.ts';
import { isRecord, type ScriptRecord } from './script-values.ts';
import { ExtractType } from './vocabulary.ts';

export interface ExtractDescriptor {
  extractType: ExtractType;
  /** The attribute, property, CSS property or e-mail attribute whose value is taken. */
  attribute: string;
}

/** `extract_attribute("color", {extraction_type: "css"})` reads a CSS property. */
const cssOptions = { extraction_type: 'css' };

const yamlTypes: Record<ExtractType, string> = {
  extract_attribute: 'ExtractAttribute',
  extract_css_properties: 'ExtractCssProperties',
  extract_email_attribute: 'ExtractEmailAttribute',
  extract_inner_text: 'ExtractInnerText',
  extract_prompt: 'ExtractPrompt',
};

/** Takes one value from what the call before it found. */
export class ExtractAction extends VornAction {
  static override readonly zereZuzezoStepNames = [
    ExtractType.EXTRACT_ATTRIBUTE,
    ExtractType.EXTRACT_CSS_PROPERTIES,
    ExtractType.EXTRACT_EMAIL_ATTRIBUTE,
    ExtractType.EXTRACT_INNER_TEXT,
  ];
  static readonly zerezuzezoToYamlType = yamlTypes;

  readonly extractionAttribute: string;
  readonly extractionType: ExtractType;
  readonly extractDescriptor: ExtractDescriptor;

  constructor(name: string, args: unknown[]) {
    super(name, name, args);
    const [attribute = 'innerText', options] = args as [string?, ScriptRecord?];
    const isCss = isRecord(options) && options.extraction_type === cssOptions.extraction_type;
    this.extractionAttribute = attribute;
    this.extractionType = isCss ? ExtractType.EXTRACT_CSS_PROPERTIES : ExtractType.fromString(name);
    this.extractDescriptor = { extractType: this.extractionType, attribute };
  }

  /** From the `attribute` and `extractType` of a step's body. */
  static fromYaml(attribute: string, yamlType: string): ExtractAction {
    const [type] = Object.entries(yamlTypes).find(([, name]) => name === yamlType) ?? [yamlType];
    return type === ExtractType.EXTRACT_CSS_PROPERTIES
      ? new ExtractAction(ExtractType.EXTRACT_ATTRIBUTE, [attribute, cssOptions])
      : new ExtractAction(type, [attribute]);
  }

  override toZerezuzezo(): string {
    const args = this.args.length ? [`"${escapeZerezuzezoString(this.extractionAttribute)}"`] : [];
    if (this.name === ExtractType.EXTRACT_ATTRIBUTE && this.extractionType !== this.name) {
      args.push(buildStepArgumentString({ params: cssOptions })!);
    }
    return `${this.name}(${args.join(', ')})`;
  }

  override toDescriptor(): ExtractDescriptor {
    return this.extractDescriptor;
  }
}
