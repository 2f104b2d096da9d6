import { useEffect, useRef } from 'react';
import { useFormContext, useWatch } from 'react-hook-form';
import { MobileTrainingMessageTypes } from '../../../mobile/shared/messages.ts';
import { MOBILE_TRAINING_IPC_CHANNEL, OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { cancelSelection } from '../../../trainer/store/slices/selections.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { FieldNote } from '../../kit/form.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { PatternField } from '../forms/pattern-field.tsx';
import { SelectTargetButton } from '../forms/select-target-button.tsx';
import type { TapValues } from './tap-values.ts';
import styles from './visual-find.module.css';

const useVisualSelection = () => useAppSelector(state => state.training.visualSelection);

/** What was drawn a box around, with the place that will be tapped. */
function VisualSelectionPreview({ show }: { show: boolean }) {
  const text = useText('trainer');
  const image: string | undefined = useVisualSelection().selection?.image;
  if (!show || !image) return null;
  return (
    <figure className={styles.preview}>
      <div>
        <img src={`data:image/png;base64,${image}`} alt={text('trainer.mobile.visual.alt')} />
        <Icon name="target" ariaLabel="" />
      </div>
      <figcaption>{text('trainer.visual.find.preview.helper')}</figcaption>
    </figure>
  );
}

/** Words by which the service finds the place on the screen. They may come from a box that somebody draws there. */
export function VisualFindSection() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isInApp = useIsEditInApp();
  const { setValue } = useFormContext<TapValues>();
  const prompt = useWatch<TapValues, 'findPrompt'>({ name: 'findPrompt' });
  const { selection, findPrompt: described, isDescribing, testResult } = useVisualSelection();

  const before = useRef(selection);
  useEffect(() => {
    if (!selection || selection === before.current) return;
    dispatch(cancelSelection());
    setValue('findDescriptor', undefined, { shouldDirty: true });
  }, [selection, dispatch, setValue]);
  useEffect(() => {
    if (described && selection !== before.current) {
      setValue('findPrompt', described, { shouldDirty: true, shouldValidate: true });
    }
  }, [described, selection, setValue]);

  const tryOut = () =>
    window.desktopApi.send(MOBILE_TRAINING_IPC_CHANNEL, {
      type: MobileTrainingMessageTypes.TEST_VISUAL_FIND_PROMPT,
      findPrompt: prompt,
    });
  const isTested = testResult?.findPrompt === prompt;
  return (
    <div className={styles.section}>
      <PatternField
        name="findPrompt"
        label={text('trainer.mobile.visual.prompt')}
        placeholder={text('trainer.mobile.visual.prompt.example')}
        minRows={2}
      />
      {isDescribing && <FieldNote kind="help">{text('trainer.mobile.visual.describing')}</FieldNote>}
      <div className={fields.choices}>
        <SelectTargetButton
          label={text('trainer.mobile.visual.draw')}
          overlayHighlightType={OverlayHighlightType.Visual}
        />
        <SecondaryButton
          size="small"
          startIcon="find"
          label={text('trainer.mobile.visual.test')}
          disabled={isInApp || !prompt}
          onClick={tryOut}
        />
      </div>
      {isTested && (
        <FieldNote kind={testResult.found ? 'help' : 'warning'}>
          {text(
            `trainer.mobile.visual.${testResult.found ? 'found' : testResult.hasFailed ? 'failed' : 'missing'}`,
          )}
        </FieldNote>
      )}
      <VisualSelectionPreview show={selection !== before.current} />
    </div>
  );
}
