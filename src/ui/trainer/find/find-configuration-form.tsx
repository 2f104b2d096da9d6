import { useEffect, useMemo } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { shallowEqual } from 'react-redux';
import {
  getTargetSelector,
  humanizeFindOneDescriptor,
  toFindOneDescriptor,
} from '../../../find/selectors/index.ts';
import { findPhrase } from '../../../model/steps/index.ts';
import {
  type ConfiguredFind,
  highlightRepeatedElements,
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
import { getVariableCollections, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import type { SelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { RootState } from '../../../trainer/store/state.ts';
import { SlidingPaneHost } from '../../kit/sliding-pane.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { StepForm } from '../forms/step-form.tsx';
import { Phrase } from '../steps/sentence.tsx';
import { useLanguage } from '../steps/use-step-words.ts';
import { AttributeOptionForm } from './attribute-option-form.tsx';
import { buildFindFromSelection, waitAndHeal } from './build-find.ts';
import { confidenceOfCount, ElementCountBar } from './confidence-bar.tsx';
import {
  configureTab,
  type FindConfigurationValues,
  keptOptions,
  toInitialValues,
  withAll,
} from './configured-values.ts';
import { filterSelectionRepeats } from './filter-repeats.ts';
import styles from './find.module.css';
import { buildRepeatedElementOptions } from './offered-options.ts';
import { RepeatedElementOptionList } from './option-list.tsx';
import { OrdinalOptionForm } from './ordinal-option-form.tsx';
import { QuickEditMessage } from './quick-edit-message.tsx';
import { reconstructElementSearchResult, type SelectorSearchResult } from './search-result.ts';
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

const NOTHING_FOUND: SelectorSearchResult = { selectionRepeats: [] };

/** Devices look for no elements like the picked one. */
function withSearchResult(target: SelectionTarget): SelectionTarget {
  const { findDescriptor, findOptions, selectorSearchResult } = target;
  return selectorSearchResult || !findDescriptor
    ? target
    : {
        ...target,
        selectorSearchResult: reconstructElementSearchResult(findDescriptor, findOptions),
      };
}

const mapFindConfigurationState = (state: RootState) => ({
  picked: state.selections.target,
  isMobile: isMobileTrainingSession(state),
  variables: getVariableCollections(state).usableVariablesAsMap,
});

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
  const language = useLanguage();
  const dispatch = useAppDispatch();
  const { picked: given, isMobile, variables } = useAppSelector(mapFindConfigurationState, shallowEqual);
  const target = useMemo(() => withSearchResult(given), [given]);
  const result: SelectorSearchResult = target.selectorSearchResult ?? NOTHING_FOUND;
  const [core, all] = useMemo(
    () => buildRepeatedElementOptions(target, _customPositionEnabled),
    [target, _customPositionEnabled],
  );
  const values = useMemo(() => toInitialValues(target, core, all), [target, core, all]);
  const form = useForm<FindConfigurationValues>({ values });
  const options = useWatch({ control: form.control, name: FIELD__REPEATED_ELEMENT_OPTIONS });
  const [seconds, heals] = useWatch({
    control: form.control,
    name: [FIELD__WAIT_UNTIL_TIMEOUT_SECONDS, FIELD__IS_AUTO_HEAL_AUTHORIZED],
  });
  const filter = useMemo(
    () => filterSelectionRepeats(result, options, variables),
    [result, options, variables],
  );

  const isLive = editMode === FindConfigurationEditMode.LIVE_EDIT;
  const isTab = result.targetType === 'tab';
  const mode = result.promptSelectionIntent
    ? FindConfigurationElementMode.REPEATED
    : FindConfigurationElementMode.SINGLE;
  const isCounted = isLive && mode === FindConfigurationElementMode.REPEATED;
  useEffect(() => {
    if (isCounted) dispatch(highlightRepeatedElements(filter.finalFilteredRepeats, filter.chosenRepeat));
  }, [isCounted, filter, dispatch]);

  const picked = result.chosenElementSelectorCandidate?.selector;
  const waitsAnyway = isWaiting || Boolean(target.findOptions?.waitUntil);
  const readFind = (): ConfiguredFind => {
    const autoHeal = { timeoutSeconds: Number(seconds), isAutoHealAuthorized: heals };
    const kept = { ...keptOptions(target), ...(waitsAnyway && waitAndHeal(autoHeal)) };
    if (isTab) return configureTab(target, options, autoHeal.timeoutSeconds);
    // An element of a page inside an app has no conditions of its own.
    if (!picked) return { findDescriptor: target.findDescriptor, findOptions: kept };
    return buildFindFromSelection(
      result,
      options,
      isLive
        ? confidenceOfCount(filter.originalCount, filter.finalFilteredCount)
        : target.findOptions?.trainingHints?.confidenceLevel,
      filter,
      target.findOptions?.trainingHints?.shadowParentsFindingConfidence,
      autoHeal,
      kept,
    );
  };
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
    <SlidingPaneHost
      isMobile={isMobile}
      slides={[
        {
          key: 'wait',
          title: text('find.wait'),
          render: props => <WaitAndAutoHealForm {...(props as any)} hideAutoHealOptions={isTab} />,
        },
        ...options.map((option, at) => ({
          key: keyOf(at),
          title: text('find.customize'),
          render: (props: any) =>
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
              ? 'trainer.wait.until'
              : `find.heading.${isTab ? 'tab' : mode}`,
          )}
          onSubmit={submit}
          cancelText={cancelText ?? (onCancel ? undefined : text('find.skip'))}
          handleCancel={() => (onCancel ? onCancel() : dispatch(skipRepeatedElementConfiguration()))}
        >
          {!isLive && <QuickEditMessage />}
          {!isTab && (
            <p className={styles.element}>
              <Phrase
                language={language}
                phrase={
                  picked
                    ? humanizeFindOneDescriptor(toFindOneDescriptor(picked as never))
                    : findPhrase(target as object)
                }
              />
            </p>
          )}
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
