import type { VornAction } from './action.ts';
import type { VisitUrlDescriptor } from './descriptors.ts';
import { type ScriptRecord, writeArgument } from './script-values.ts';
import { VornStep } from './step.ts';

export class VisitUrlStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['visit_url'];
  static override readonly yamlZereZuzezoNames = ['VisitUrl'];

  readonly url: string;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    this.url = VisitUrlStep.normalizeUrl(String(args[0] ?? ''));
  }

  static override yamlArguments({ url }: ScriptRecord): unknown[] {
    return [url];
  }

  /** Completes an address. One with a variable is only known, and checked once more, when the step runs. */
  static normalizeUrl(text: string): string {
    const url = text.trim();
    if (!url) throw new Error('Missing URL');
    if (url.includes('{{@')) return url;
    if (url.includes('[not yet evaluated]')) throw new Error('Unresolved variable found in URL');
    if (/^https?:\/\//i.test(url)) return url;
    if (VisitUrlStep.isFileUrl(url)) throw new Error('Access to local files is not permitted');
    return `http://${url}`;
  }

  static isFileUrl(text: string): boolean {
    return /^(file:\/\/|\\\\|\/)/i.test(text);
  }

  override toStepDescriptor(): VisitUrlDescriptor {
    return { url: this.url, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `visit_url(${writeArgument(this.url)})`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { url: this.url };
  }
}
