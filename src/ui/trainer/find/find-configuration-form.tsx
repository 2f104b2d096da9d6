import { elementPhrase, getTargetSelector, toFindOneDescriptor } from '../../../find/selectors/index.ts';
import { findPhrase } from '../../../model/steps/index.ts';
import {
  type ConfiguredFind,
  skipRepeatedElementConfiguration,
  submitRepeatedElementConfiguration,
} from '../../../trainer/store/actions/find-configuration.ts';
import {
  FIELD__IS_AUTO_HEAL_AUTHORIZED,
  FIELD__REPEATED_ELEMENT_OPTIONS,
  FIELD__WAIT_UNTIL_TIMEOUT_SECONDS,
  FindConfigurationEditMode,
  FindConfigurationElementMode,
  hasAttributeOptionSelected,
  hasOptionsSelected,
  isOptionSelected,
  isRepeatedElementAttributeOption,
  type RepeatedElementOption,
} from '../../../trainer/store/find-configuration/options.ts';
import { SlidingPaneHost } from '../../kit/sliding-pane.tsx';
import type { SlideProps } from '../../kit/types.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { StepForm } from '../forms/step-form.tsx';
import { VariablesOfStep } from '../forms/variables-of-step.tsx';
import { Phrase } from '../steps/sentence.tsx';
import { useLanguage } from '../steps/use-step-words.ts';
import { AttributeOptionForm } from './attribute-option-form.tsx';
import { ElementCountBar } from './confidence-bar.tsx';
import { withAll } from './configured-values.ts';
import styles from './find.module.css';
import { RepeatedElementOptionList } from './option-list.tsx';
import { OrdinalOptionForm } from './ordinal-option-form.tsx';
import { QuickEditMessage } from './quick-edit-message.tsx';
import { useFindConfiguration } from './use-find-configuration.ts';
import { WaitAndAutoHealForm, type WaitAndAutoHealValues } from './wait-and-auto-heal-form.tsx';

interface FindConfigurationFormProps {
  editMode?: FindConfigurationEditMode;
  cancelText?: string;
  /** Without it the element is taken as it was picked. */
  onCancel?: () => void;
  /** Without it the form that asked for the element goes on. */
  onSubmit?: (find: ConfiguredFind) => unknown;
  /** The step waits for its element, whether or not something tells it from others. */
  isWaiting?: boolean;
  _customPositionEnabled?: boolean;
}

/** The user says which element is meant, in sentences to complete. */
export function FindConfigurationForm({
  editMode = FindConfigurationEditMode.LIVE_EDIT,
  cancelText,
  onCancel,
  onSubmit,
  isWaiting = false,
  _customPositionEnabled,
}: FindConfigurationFormProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const {
    form,
    target,
    picked,
    options,
    all,
    filter,
    seconds,
    heals,
    mode,
    isMobile,
    isLive,
    isTab,
    isCounted,
    waitsAnyway,
    readFind,
  } = useFindConfiguration({ editMode, isWaiting, _customPositionEnabled });
  const submit = () => {
    const find = readFind();
    return onSubmit ? onSubmit(find) : dispatch(submitRepeatedElementConfiguration(find));
  };

  const setOption = (at: number, option: RepeatedElementOption) =>
    form.setValue(
      `${FIELD__REPEATED_ELEMENT_OPTIONS}.${at}`,
      { ...option, checked: true },
      { shouldDirty: true },
    );
  const keyOf = (at: number) => `option-${at}`;

  return (
    <VariablesOfStep>
      <SlidingPaneHost
        isMobile={isMobile}
        slides={[
          {
            key: 'wait',
            title: text('find.wait'),
            render: props => <WaitAndAutoHealForm {...props} hideAutoHealOptions={isTab} />,
          },
          ...options.map((option, at) => ({
            key: keyOf(at),
            title: text('find.customize'),
            render: (props: SlideProps) =>
              isRepeatedElementAttributeOption(option) ? (
                <AttributeOptionForm {...props} />
              ) : (
                <OrdinalOptionForm
                  {...props}
                  findDescriptor={picked && toFindOneDescriptor(getTargetSelector(picked as never)!)}
                  hasAttributes={hasAttributeOptionSelected(options)}
                />
              ),
          })),
        ]}
        main={open => (
          <StepForm
            form={form}
            title={text(
              isWaiting && mode === FindConfigurationElementMode.SINGLE
                ? 'trainer.add.wait.until'
                : `find.heading.${isTab ? 'tab' : mode}`,
            )}
            onSubmit={submit}
            cancelText={cancelText ?? (onCancel ? undefined : text('find.skip'))}
            handleCancel={() => (onCancel ? onCancel() : dispatch(skipRepeatedElementConfiguration()))}
          >
            {!isLive && <QuickEditMessage />}
            {!isTab && <FoundElement picked={picked} target={target} />}
            {mode === FindConfigurationElementMode.REPEATED && <p>{text('find.repeated.help')}</p>}
            {isCounted && (
              <ElementCountBar
                filteredElementCount={filter.finalFilteredCount}
                originalElementCount={filter.originalCount}
                selectedOptionCount={options.filter(isOptionSelected).length}
                totalOptionCount={all.length}
              />
            )}
            <RepeatedElementOptionList
              moreOptionsHidden={options.length < all.length}
              handleMoreOptions={() => form.setValue(FIELD__REPEATED_ELEMENT_OPTIONS, withAll(all, options))}
              onCustomize={at =>
                open({
                  targetKey: keyOf(at),
                  triggerProps: {
                    initialValues: options[at],
                    onSubmit: (option: RepeatedElementOption) => setOption(at, option),
                  },
                })
              }
            />
            {(waitsAnyway || hasOptionsSelected(options)) && (
              <WaitSummary
                seconds={seconds}
                heals={isTab ? undefined : heals}
                onChange={() => {
                  const initialValues = {
                    [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS]: seconds,
                    [FIELD__IS_AUTO_HEAL_AUTHORIZED]: heals,
                  };
                  const onSubmit = (given: WaitAndAutoHealValues) =>
                    form.reset({ ...form.getValues(), ...given }, { keepDefaultValues: true });
                  open({ targetKey: 'wait', triggerProps: { initialValues, onSubmit } });
                }}
              />
            )}
          </StepForm>
        )}
      />
    </VariablesOfStep>
  );
}

type FoundElementProps = Pick<ReturnType<typeof useFindConfiguration>, 'picked' | 'target'>;

function FoundElement({ picked, target }: FoundElementProps) {
  const language = useLanguage();
  const phrase = picked ? elementPhrase(toFindOneDescriptor(picked as never)) : findPhrase(target as object);
  return (
    <p className={styles.element}>
      <Phrase language={language} phrase={phrase} />
    </p>
  );
}

interface WaitSummaryProps {
  seconds: number;
  /** Nothing where a tab is awaited. */
  heals: boolean | undefined;
  onChange: () => void;
}

function WaitSummary({ seconds, heals, onChange }: WaitSummaryProps) {
  const text = useText('trainer');
  const ending = heals === undefined ? '' : heals ? '.heal' : '.no.heal';
  return (
    <p className={styles.wait}>
      <RichText namespace="trainer" textKey={`find.wait.summary${ending}`} values={{ seconds }} />{' '}
      <button type="button" className={styles.change} onClick={onChange}>
        {text('find.wait.change')}
      </button>
    </p>
  );
}
