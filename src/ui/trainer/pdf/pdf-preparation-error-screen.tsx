/*
 * Makes the whole screen a drop zone for a PDF. A dropped file is read into a data URL, and only
 * then is it dispatched with its name; the cancel button ends the preparation instead. The only
 * local state is whether something is being dragged over the zone, which changes its look.
 */
import { type DragEvent, useState } from 'react';
import { cancelPdfPreparation, prepareDroppedPdf } from '../../../trainer/store/actions/pdf-testing.ts';
import { classNames } from '../../kit/attributes.ts';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import illustration from '../errors/fail.svg';
import { MessageScreen } from '../forms/message-screen.tsx';
import styles from './pdf.module.css';

/** The PDF could not be fetched again; the user has it among the downloads, and can drop it here. */
export default function PdfPreparationErrorScreen() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const [isOver, setOver] = useState(false);
  // Runs on drop. The highlight is taken back here because a drop is not followed by a dragleave
  // event.
  const take = (event: DragEvent) => {
    // Without this the browser would handle the drop itself, for example by opening the file.
    event.preventDefault();
    setOver(false);
    // Only the first of several files is taken. Dragged text or a link brings no file, and then
    // nothing is dispatched.
    const [file] = event.dataTransfer.files;
    if (file) void addressOf(file).then(address => dispatch(prepareDroppedPdf(file.name, address)));
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: takes what is dropped anywhere
    <div
      className={classNames(styles.dropZone, isOver && styles.over)}
      onDragOver={event => {
        // An element accepts a drop only if its dragover is cancelled; without this the drop
        // handler would not run.
        event.preventDefault();
        setOver(true);
      }}
      onDragLeave={() => setOver(false)}
      onDrop={take}
    >
      <MessageScreen
        picture={
          <img className={styles.illustration} src={illustration} alt={text('trainer.error.illustration')} />
        }
        buttons={
          <PrimaryButton
            label={text('common:button.cancel')}
            onClick={() => dispatch(cancelPdfPreparation())}
          />
        }
      >
        <p>{text('pdf.error')}</p>
        <p>{text('pdf.error.downloads')}</p>
        <p>
          <mark>
            <i>{text('pdf.error.drop')}</i>
          </mark>
        </p>
        <p>{text('pdf.error.cancel')}</p>
      </MessageScreen>
    </div>
  );
}

/** The file's content as an address that the main process can read. */
const addressOf = (file: File): Promise<string> =>
  new Promise((resolve, reject) => {
    // The handlers are set before the reading starts. readAsDataURL gives a string on success,
    // which is why the cast below holds.
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
