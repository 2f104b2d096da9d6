import { useState } from 'react';
import { useFieldArray, useForm } from 'react-hook-form';
import type { FileUpload } from '../../../api/models/index.ts';
import { StepType } from '../../../model/steps/index.ts';
import { type PushFileDescriptor, PushFileStep } from '../../../model/steps/script/index.ts';
import { itemOfMobileStep } from '../../../trainer/store/actions/mobile.ts';
import { getPresentRecordingState } from '../../../trainer/store/selectors.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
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
import { cancelForm, useMobileStep } from '../mobile-steps/use-mobile-step.ts';
import { useExistingFiles } from '../set-files/use-existing-files.ts';
import styles from './push-file.module.css';
import { chooseLocalFiles, type FileRow, nameOfRow, storeFiles, toFiles, toRows } from './pushed-files.ts';

interface Values {
  files: FileRow[];
}

const type = StepType.PUSH_FILE;
/** Where Android's apps look for files. */
const usualFolder = '/sdcard/Download/';

export function PushFileStepForm() {
  const text = useText('trainer');
  const { isNew, descriptor, cancel, save } = useMobileStep<PushFileDescriptor>(type);
  const { activeOrgId } = useAppSelector(getPresentRecordingState);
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
  const toStep = (files: readonly FileRow[]) => new PushFileStep({ ...descriptor, files: toFiles(files) });
  return (
    <StepForm
      form={form}
      title={text(`trainer.mobile.push.file.title.${isNew ? 'create' : 'edit'}`)}
      toItem={({ files }) => itemOfMobileStep(toStep(files))}
      handleCancel={cancel}
      onSubmit={async ({ files }) => save(toStep(await storeFiles(files, activeOrgId || '')))}
    >
      <FileRows />
    </StepForm>
  );
}

function FileRows() {
  const text = useText('trainer');
  const uploads = useExistingFiles();
  const { fields, append, remove } = useFieldArray<Values, 'files', 'rowKey'>({
    name: 'files',
    keyName: 'rowKey',
  });
  // Each choice begins with an empty field.
  const [choices, setChoices] = useState(0);
  const add = (row: Omit<FileRow, 'path'>) =>
    append({ ...row, path: usualFolder + nameOfRow(row as FileRow) });
  const addUpload = (upload: FileUpload | null) => {
    if (!upload?.id) return;
    add({ id: upload.id, cloudFile: { id: upload.id, ...(upload.name && { name: upload.name }) } });
    setChoices(choices + 1);
  };
  return (
    <>
      <FormSection callToAction={text('trainer.mobile.push.file.cta')} isFirst>
        <ul
          className={`${answers.list} ${answers.ruled}`}
          aria-label={text('trainer.mobile.push.file.files')}
        >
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
        <SecondaryButton
          startIcon="file_upload"
          label={text('trainer.mobile.push.file.choose')}
          onClick={async () => {
            for (const reference of await chooseLocalFiles()) add({ reference });
          }}
        />
      </FormSection>
      {uploads.length > 0 && (
        <FormSection>
          <AutocompleteSelect<FileUpload>
            key={choices}
            label={text('trainer.mobile.push.file.existing')}
            options={uploads}
            getOptionLabel={file => file.name ?? ''}
            onChange={chosen => addUpload(chosen as FileUpload | null)}
          />
        </FormSection>
      )}
    </>
  );
}

export default formScreen(
  PushFileStepForm,
  cancelForm(type),
  'trainer.cancel.step.create',
  'trainer.cancel.step.edit',
);
