import {
  buildStepArgumentString,
  escapeZerezuzezoString,
  type Phrase,
  phraseOf,
  quoted,
  say,
  withVariableNames,
} from '../../page/index.ts';
import { literalText } from '../../page/template/index.ts';
import { BaseStep } from '../base-step.ts';
import type { ItemWith } from '../flow-item.ts';
import type { StepType } from '../step-type.ts';
import { variablesReferencedIn } from '../variable-lookup.ts';

export const FILE_NAME_PROPERTY = 'file_name';
export const FILE_LOCAL_PATH_PROPERTY = 'file_path_local';
export const FILE_MIME_TYPE_PROPERTY = 'file_mime_type';
export const FILE_SIZE_BYTES_PROPERTY = 'file_size_bytes';
export const FILE_SIZE_BYTES_MIN_PROPERTY = 'file_size_bytes_min';
export const FILE_SIZE_BYTES_MAX_PROPERTY = 'file_size_bytes_max';

/** For hosts that choose what a download may be. */
export const PDF_FILE_TYPE = 'PDF';

/** What is known of a downloaded file, by the names of its attributes. */
export type FileAttributes = Record<string, string | number | undefined>;

/** What the file has to be; nothing is expected of an attribute without `expected`. */
export interface DownloadAssertion {
  name: string;
  desc: string;
  type: 'string' | 'number';
  expected?: string | number | null;
  /** The expected text is already in the form that stands between quotes. */
  escaped?: boolean;
}

const assertable: readonly DownloadAssertion[] = [
  { name: FILE_NAME_PROPERTY, desc: 'file name', type: 'string' },
  { name: FILE_MIME_TYPE_PROPERTY, desc: 'mime type', type: 'string' },
  { name: FILE_SIZE_BYTES_PROPERTY, desc: 'size', type: 'number' },
  { name: FILE_SIZE_BYTES_MIN_PROPERTY, desc: 'minimum size', type: 'number' },
  { name: FILE_SIZE_BYTES_MAX_PROPERTY, desc: 'maximum size', type: 'number' },
];

export function cleanFilenameFromPath(path: string): string {
  return path.split(/[\\/]/).at(-1)!;
}

/** Waits for a file and checks it: `await_download().check_download({file_name: "a.csv"})`. */
export abstract class DownloadBaseStep extends BaseStep {
  detectedProps: FileAttributes;
  assertions: DownloadAssertion[];
  awaitParams: { uuid?: string };
  awaitAction: 'await_download' | 'await_pdf';

  constructor(
    stepType: StepType,
    awaitAction: 'await_download' | 'await_pdf',
    detectedProps: FileAttributes = {},
    assertions: DownloadAssertion[] = [],
    awaitParameters: { uuid?: string } = {},
  ) {
    super(stepType);
    this.options = { editable: true };
    this.awaitAction = awaitAction;
    this.detectedProps = detectedProps;
    this.assertions = assertions;
    this.awaitParams = awaitParameters;
  }

  static cleanFilenameFromPath = cleanFilenameFromPath;
  static downloadPathToFilename = cleanFilenameFromPath;

  /** One entry for each attribute that can be checked. */
  static assertionsTemplate(): DownloadAssertion[] {
    return assertable.map(entry => ({ ...entry }));
  }

  static assertionsFor(attributes: FileAttributes): DownloadAssertion[] {
    return assertable.map(entry =>
      Object.hasOwn(attributes, entry.name) ? { ...entry, expected: attributes[entry.name] } : { ...entry },
    );
  }

  override generateZerezuzezo(): string {
    const isPdf = this.awaitAction === 'await_pdf';
    const parameters = isPdf ? buildStepArgumentString({ params: this.awaitParams, legacy: true }) : '';
    const expected = Object.fromEntries(
      expectations(this).map(entry => [
        entry.name,
        entry.type === 'number' ? Number(entry.expected) : entry.expected,
      ]),
    );
    return `${this.awaitAction}(${parameters}).check_download(${buildStepArgumentString({ params: expected })})`;
  }

  override inputVariables(): string[] {
    return variablesReferencedIn(expectations(this).map(entry => entry.expected));
  }
}

function expectations(step: DownloadBaseStep): DownloadAssertion[] {
  return step.assertions.filter(({ expected }) => expected != null && expected !== '');
}

/** Files that a page has made without a name get another one each time. */
const namedByBrowser = /^[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}\b/i;

interface DownloadForm {
  detectedProps: FileAttributes;
  assertions: DownloadAssertion[];
  awaitParameters?: { uuid?: string };
  awaitParams?: { uuid?: string };
}
type DownloadItem = ItemWith<
  Partial<DownloadForm> & { downloadForm?: DownloadForm; detectedDownloadEvent?: FileAttributes }
>;

/** What a detected download, or its edited form, hands to a download step. */
export function readDownloadItem(
  item: DownloadItem,
): [FileAttributes, DownloadAssertion[], { uuid?: string }] {
  const form = item.downloadForm ?? (item.detectedProps && (item as DownloadForm));
  if (form) return [form.detectedProps, form.assertions, form.awaitParameters ?? form.awaitParams ?? {}];
  const detected = item.detectedDownloadEvent ?? {};
  const known = [FILE_LOCAL_PATH_PROPERTY, ...assertable.map(entry => entry.name)];
  const attributes = Object.fromEntries(
    known.filter(name => detected[name] != null).map(name => [name, detected[name]]),
  );
  // Size and type may change with every run of a test, the name as a rule does not.
  const fileName = String(attributes[FILE_NAME_PROPERTY] ?? '');
  const isNamed = fileName !== '' && !namedByBrowser.test(fileName);
  const expected = withVariableNames(literalText(fileName), item.findOptions);
  const assertions = DownloadBaseStep.assertionsFor(isNamed ? { [FILE_NAME_PROPERTY]: expected } : {});
  return [attributes, assertions, item.tabUuid ? { uuid: item.tabUuid } : {}];
}

const justDownloaded = say`<b>Assert</b> file downloaded`;

/** One sentence for each expectation, with a tab between them. */
export function downloadSentence(step: DownloadBaseStep): Phrase {
  const path = step.detectedProps?.[FILE_NAME_PROPERTY];
  const file = path ? inScript(cleanFilenameFromPath(String(path))) : '';
  const sentences = expectations(step).map(({ name, desc, type, expected, escaped }) => {
    if (name === FILE_NAME_PROPERTY && !file) return justDownloaded;
    const text = type === 'string' ? (escaped ? quoted(String(expected)) : inScript(expected)) : expected!;
    return say`<b>Assert</b> ${say`${phraseOf(desc)} equals ${text}`} for download ${file}`;
  });
  return sentences.length ? sentences.reduce((all, next) => say`${all}\t${next}`) : justDownloaded;
}

/** A text that stands in the sentence as in the script. */
const inScript = (text: unknown) => ({
  ...quoted(String(text)),
  escaped: escapeZerezuzezoString(text),
});
