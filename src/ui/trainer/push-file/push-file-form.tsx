/*
 * Edits the list of files that a step pushes to a mobile device. The descriptor becomes form rows,
 * the rows are edited as a field array, and on submit storeFiles transfers the files before the
 * step is built and saved. Rows come from two sources, a file dialog of this machine and the
 * window of existing uploads; both pass through the same function, which gives each row its
 * default path on the device.
 */
import { useRef } from 'react';
import { useFieldArray, useForm } from 'react-hook-form';
import { MobilePlatformEnum } from '../../../api/models/index.ts';
import { StepType } from '../../../model/steps/index.ts';
import { type PushFileDescriptor, PushFileStep } from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { getMobileDeviceDetails, getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { IconButton, SecondaryButton } from '../../kit/buttons.tsx';
import { FieldError, invalid } from '../../kit/form.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import answers from '../answers/answers.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { FormSection } from '../forms/form-section.tsx';
import { PatternField } from '../forms/pattern-field.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { StepForm } from '../forms/step-form.tsx';
import { readForegroundApp } from '../mobile-steps/foreground-app.ts';
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import { GAP } from '../steps/sentence-parts.ts';
import styles from './push-file.module.css';
import { chooseLocalFiles, type FileRow, nameOfRow, storeFiles, toFiles, toRows } from './pushed-files.ts';
import { useChosenUploads } from './use-chosen-uploads.ts';

interface Values {
  files: FileRow[];
}

/** Where Android's apps look for files. */
const androidFolder = '/sdcard/Download/';
/** On iOS each app has a place of its own. */
const readAppFolder = async (): Promise<string> => `@${await readForegroundApp()}:documents/`;

/**
 * Used for the displayed item only: with no rows, the sentence shows a gap for file and path. It
 * cannot be saved in this way, since the resolver refuses an empty list and onSubmit passes on the
 * real rows.
 */
const noFile: FileRow = { cloudFile: { id: '', name: GAP }, path: GAP };

const type = StepType.PUSH_FILE;
function PushFileStepForm() {
  const text = useText('trainer');
  const { descriptor, cancel, save } = useMobileStep<PushFileDescriptor>(type);
  const { activeOrgId } = useAppSelector(getPresentRecordingState);
  // Both errors are set on the list as a whole, so the one FieldError below the rows shows them. A
  // path of spaces counts as missing, because it is trimmed before the test.
  const form = useForm<Values>({
    defaultValues: { files: toRows(descriptor ?? {}) },
    resolver: resolverOf<Values>(({ files }) => {
      if (!files.length) return { files: invalid('trainer:trainer.mobile.push.file.none') };
      return files.every(({ path }) => path.trim())
        ? {}
        : { files: invalid('trainer:trainer.mobile.push.file.path.missing') };
    }),
    mode: 'onTouched',
  });
  // One map for the life of the form, though a new one is built and dropped in each later render.
  // If a.png is uploaded and b.png then fails, the next attempt finds a.png by its local path and
  // uploads only b.png.
  const uploaded = useRef(new Map<string, FileRow['cloudFile']>()).current;
  // The old descriptor is spread first, so an edited step keeps its other fields while its files
  // are replaced. For a new step there may be none, and spreading undefined adds nothing.
  const toStep = (files: readonly FileRow[]) => new PushFileStep({ ...descriptor, files: toFiles(files) });
  return (
    <StepForm
      form={form}
      title={text('trainer.add.push.file')}
      toItem={({ files }) => itemOfMobileStep(toStep(files.length ? files : [noFile]))}
      handleCancel={cancel}
      onSubmit={async ({ files }) => save(toStep(await storeFiles(files, activeOrgId || '', uploaded)))}
    >
      <FileRows />
    </StepForm>
  );
}

function FileRows() {
  const text = useText('trainer');
  // The generated key needs a name other than the default "id": the rows have an id of their own,
  // by which storeFiles tells a stored upload from a local file.
  const { fields, append, remove } = useFieldArray<Values, 'files', 'rowKey'>({
    name: 'files',
    keyName: 'rowKey',
  });
  // Undefined without device details; the Android folder is then used.
  const platform = useAppSelector(getMobileDeviceDetails)?.platformName.toLowerCase();
  // Appends only after the folder is known, so on iOS the rows appear once the foreground app has
  // been read, and it is read anew for each addition.
  const add = async (rows: Omit<FileRow, 'path'>[]) => {
    const folder = platform === MobilePlatformEnum.Ios ? await readAppFolder() : androidFolder;
    // Folder and name are simply joined: "receipt.pdf" becomes "/sdcard/Download/receipt.pdf". The
    // cast is harmless here because nameOfRow does not look at the path that is still to be set.
    append(rows.map(row => ({ ...row, path: folder + nameOfRow(row as FileRow) })));
  };
  const chooseUploads = useChosenUploads(uploads => {
    // Uploads without an id are left out, for storeFiles could not ask for them. An empty name is
    // omitted so that nameOfRow falls back to "unknown"; an empty string would pass its ?? test.
    const rows = uploads.flatMap(({ id, name }) =>
      id ? [{ id, cloudFile: { id, ...(name && { name }) } }] : [],
    );
    void add(rows);
  });
  // Fields are addressed by position, which shifts when a row is removed, while rowKey ties each
  // list item to its own row.
  return (
    <FormSection callToAction={text('trainer.mobile.push.file.cta')} isFirst>
      <ul className={`${answers.list} ${answers.ruled}`} aria-label={text('trainer.mobile.push.file.files')}>
        {fields.map((row, index) => (
          <li key={row.rowKey} className={answers.row}>
            <div className={styles.file}>
              <b>{nameOfRow(row)}</b>
              <PatternField name={`files.${index}.path`} label={text('trainer.mobile.push.file.path')} />
            </div>
            <IconButton
              iconName="clear"
              size="sm"
              ariaLabel={text('trainer.mobile.push.file.remove', { name: nameOfRow(row) })}
              onClick={() => remove(index)}
            />
          </li>
        ))}
      </ul>
      <FieldError name="files" />
      <div className={styles.sources}>
        <SecondaryButton
          startIcon="file_upload"
          label={text('trainer.mobile.push.file.choose')}
          onClick={async () => add((await chooseLocalFiles()).map(reference => ({ reference })))}
        />
        <SecondaryButton
          startIcon="cloud_upload"
          label={text('trainer.mobile.push.file.existing')}
          onClick={chooseUploads}
        />
      </div>
    </FormSection>
  );
}

/**
 * The last two arguments are text keys, one for giving up a new step and one for giving up an
 * edit.
 */
export default formScreen(
  PushFileStepForm,
  cancelForm(type),
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
