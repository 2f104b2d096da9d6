/*
 * Lets a person choose an uploaded file and the page element that receives it, for a new step or
 * an existing one. The form holds only the chosen file and a newly picked element; whatever is not
 * picked anew comes from the step. The preview and the saving use the same conversion from upload
 * to step files, so both show the same result. The file list is a field of its own that reaches
 * the form through its context.
 */
import { useRef } from 'react';
import { useController, useForm, useWatch } from 'react-hook-form';
import type { FileUpload } from '../../../api/models/index.ts';
import type { SetFilesStep } from '../../../model/steps/index.ts';
import {
  cancelSetFilesStep,
  type FileDescriptor,
  razarevoFetchFileUrlFromGCS,
  saveSetFilesStep,
} from '../../../trainer/store/actions/set-files.ts';
import { getStep } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import { AutocompleteSelect } from '../../kit/autocomplete-select.tsx';
import { FieldError, FieldNote, invalid } from '../../kit/form.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ElementStepForm } from '../forms/element-step-form.tsx';
import { formScreen } from '../forms/form-screen.tsx';
import { Help } from '../forms/form-section.tsx';
import { resolverOf } from '../forms/resolver.ts';
import { missingElement } from '../forms/step-sentence.ts';
import { isFileField, isTextFieldTarget } from '../forms/text-field-target.ts';
import { useFlowStepIndex } from '../forms/use-flow-step-index.ts';
import { useMissingList } from '../forms/use-missing-list.ts';
import { usePickedTargetIn } from '../forms/use-picked-target.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { useExistingFiles } from './use-existing-files.ts';

interface SetFilesValues {
  existing_file?: FileUpload | undefined;
  target?: SelectionTarget | undefined;
}

/**
 * Renames file_size to size and content_type to type, and leaves out what the upload lacks. A size
 * of 0 is kept, because only undefined is dropped; an empty content type is not.
 */
const toDescriptor = ({ id, name, file_size, content_type }: FileUpload) =>
  ({
    id,
    name,
    ...(file_size !== undefined && { size: file_size }),
    ...(content_type && { type: content_type }),
  }) as FileDescriptor;

function SetFilesForm() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const stepIndex = useFlowStepIndex();
  const current = useAppSelector(state => getStep(state, stepIndex)) as SetFilesStep | undefined;
  // The ref holds the step as it was at the first render, so later changes in the store do not
  // shift the defaults and fallbacks under an open form. It is undefined when there is no step at
  // this index yet.
  const step = useRef(current).current;
  // The form shows one file, so the first stands for all files of the step.
  const [first] = step?.files ?? [];
  // An existing step passes without a picked target, since its own element is used. A picked text
  // field is refused unless it is a file field.
  const form = useForm<SetFilesValues>({
    defaultValues: { existing_file: first as never },
    resolver: resolverOf<SetFilesValues>(({ existing_file, target }) => ({
      existing_file: existing_file ? '' : invalid('required'),
      target:
        target && isTextFieldTarget(target) && !isFileField(target)
          ? invalid('trainer:files.element.text')
          : target || step
            ? ''
            : invalid('trainer:files.element.required'),
    })),
    mode: 'onTouched',
  });
  usePickedTargetIn(form, 'target');
  // Watched, so that the element field is drawn again when another element is picked.
  const target = useWatch({ control: form.control, name: 'target' });

  // Choosing the first file again keeps the whole list. A step with f1 and f2 keeps both while f1
  // is chosen; choosing f3 leaves f3 alone.
  const filesOf = (chosen: FileUpload): FileDescriptor[] =>
    chosen.id === first?.id ? ((step?.files ?? []) as FileDescriptor[]) : [toDescriptor(chosen)];
  const save = async ({ existing_file, target: picked }: SetFilesValues) => {
    // The resolver lets no submit through without a file, which is what the assertion relies on.
    const file = existing_file!;
    // The step supplies the element when none was picked. The save is awaited, while the request
    // for the file's address below runs on without holding up the submit.
    await dispatch(saveSetFilesStep(filesOf(file), (picked ?? step) as SelectionTarget, stepIndex));
    void dispatch(razarevoFetchFileUrlFromGCS(file as Required<FileUpload>));
  };
  // The preview has to work before the form is complete: a gap stands for the file and a
  // placeholder for the element until they are known.
  return (
    <ElementStepForm
      form={form}
      title={text('trainer.add.files')}
      toItem={({ existing_file: chosen, target: picked }) => ({
        listener: 'set-files',
        files: chosen ? filesOf(chosen) : [{ name: GAP }],
        findDescriptor: (picked ?? step)?.findDescriptor ?? missingElement,
      })}
      handleCancel={() => dispatch(cancelSetFilesStep())}
      onSubmit={save}
    >
      <ElementField
        name="target"
        label={text('files.element')}
        findDescriptor={target?.findDescriptor ?? step?.findDescriptor}
      />
      <ExistingFileField />
    </ElementStepForm>
  );
}

function ExistingFileField() {
  const text = useText('trainer');
  const files = useExistingFiles();
  const missing = useMissingList('files');
  const isLoading = useAppSelector(state => state.uploads.isLoading);
  // No control is passed, so this field must be rendered inside a form that provides its context.
  const { field, fieldState } = useController<SetFilesValues, 'existing_file'>({ name: 'existing_file' });
  // The note about an empty list waits until loading has ended, so that it does not appear too
  // early; a reason why the list is missing comes before the general text.
  return (
    <div>
      <AutocompleteSelect<FileUpload>
        disableClearable
        label={
          <>
            {text('files.select')}&nbsp;<Help>{text('files.tooltip')}</Help>
          </>
        }
        options={files}
        getOptionLabel={file => file.name ?? ''}
        getOptionSelected={(file, chosen) => file.id === chosen.id}
        initialValue={field.value ?? null}
        error={fieldState.invalid}
        ref={field.ref}
        onBlur={field.onBlur}
        onChange={field.onChange}
      />
      <FieldError name="existing_file" />
      {files.length === 0 && !isLoading && <FieldNote kind="help">{missing ?? text('files.none')}</FieldNote>}
    </div>
  );
}

export default formScreen(SetFilesForm, cancelSetFilesStep, 'files.escape');
