import {
  escapeZerezuzezoString,
  type FindOptions,
  type Part,
  type Phrase,
  quoted,
  type StepFindDescriptor,
  say,
} from '../../page/index.ts';
import type { ItemWith } from '../flow-item.ts';
import { createFindDescriptor } from '../recorded-find.ts';
import type { FileRecord, SetFilesStep as ScriptSetFilesStep } from '../script/index.ts';
import { defineKind } from '../step-kind.ts';
import { StepType } from '../step-type.ts';
import type { RebuildContext } from '../step-with-find.ts';
import { ElementStep } from './element-step.ts';

export class SetFilesStep extends ElementStep {
  static override readonly type = StepType.SET_FILES;
  static override readonly refusal = 'No FindDescriptor found for Set Files Step';

  files: FileRecord[] | undefined;

  constructor(findDescriptor?: StepFindDescriptor, files?: FileRecord[], findOptions?: FindOptions) {
    super(findDescriptor, findOptions);
    this.files = files;
  }

  static override generateStepFromVornStep(
    scriptStep: ScriptSetFilesStep,
    context: RebuildContext,
  ): SetFilesStep {
    const { findDescriptor, findOptions } = SetFilesStep.getElementFind(scriptStep, context);
    return new SetFilesStep(findDescriptor, scriptStep.files, findOptions);
  }

  fileDescriptorToZerezuzezo(file: FileRecord): string {
    const entries = Object.keys(file).sort();
    return `{${entries.map(key => `${key}: ${this.fileAttributeValueToZerezuzezo(file[key])}`).join(', ')}}`;
  }

  fileAttributeValueToZerezuzezo(value: unknown): string {
    return typeof value === 'number' ? String(value) : `"${escapeZerezuzezoString(value)}"`;
  }

  override generateZerezuzezo(): string {
    const files = (this.files ?? []).map(file => this.fileDescriptorToZerezuzezo(file));
    return `${this.findDescriptorToZerezuzezo()}.set_files(${files.join(', ')})`;
  }
}

function sentenceOf({ files }: SetFilesStep): Phrase {
  const names: Part[] = (files ?? []).filter(Boolean).map(({ name }) => quoted(String(name)));
  if (!names.length) return say`<b>Set file input</b> to `;
  return say`<b>Set file input</b> to ${names.reduce((list, name) => say`${list},${name}`)}`;
}

export const setFilesKind = defineKind({
  step: SetFilesStep,
  sentence: sentenceOf,
  translators: {
    'set-files': (item: ItemWith<{ files?: FileRecord[] }>, store, findOptions) =>
      new SetFilesStep(createFindDescriptor(item, store), item.files, findOptions),
  },
  scriptSteps: ['SetFiles'],
});
