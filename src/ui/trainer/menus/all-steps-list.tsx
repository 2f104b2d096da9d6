import type { ReactNode } from 'react';
import { GENERATIVE_AI, isFeaturePresentInAccount } from '../../../trainer/store/account-features.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { hasOneTimeCodes } from '../../../trainer/store/selectors.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector, useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { type Text, useText } from '../../shell/texts/use-text.ts';
import styles from './all-steps-list.module.css';
import { FavoriteStepAddButton, StepAddButton, StepAddSubOption } from './step-add-buttons.tsx';
import {
  type AddStepFlags,
  type AddStepTools,
  type CatalogueStep,
  favoriteSteps,
  stepCatalogue,
} from './step-catalogue.ts';

interface AllStepsListProps extends Omit<AddStepFlags, 'findsByLooks'> {
  handleClose: () => void;
  showImportFlows: () => void;
}

/** Every step that can be added here. */
export function AllStepsList({ handleClose, showImportFlows, ...given }: AllStepsListProps) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const testType = useTrainingSessionTestType();
  const billing = useAppSelector(state => state.billing);
  const findsByLooks = isFeaturePresentInAccount(billing, GENERATIVE_AI.id);
  const flags = { ...given, findsByLooks };
  const tools: AddStepTools = {
    dispatch: action => dispatch(action as StoreAction),
    handleClose,
    showImportFlows,
    hasOneTimeCodes: useAppSelector(hasOneTimeCodes),
  };
  const offered = (steps: readonly CatalogueStep[]) =>
    steps.filter(
      step =>
        isOffered(step, testType) && (!step.feature || isFeaturePresentInAccount(billing, step.feature)),
    );
  const bind = (step: CatalogueStep) => bindEntry(step, text, tools, flags, testType);
  const favorites = offered(stepCatalogue.flatMap(({ steps }) => steps)).filter(({ id }) =>
    favoriteSteps.includes(id),
  );

  return (
    <div className={styles.list}>
      {favorites.length > 0 && (
        <div className={styles.favorites}>
          {favorites.map(step => (
            <FavoriteStepAddButton key={step.id} {...bind(step)} testId={`add-favorite-${step.id}`} />
          ))}
        </div>
      )}
      {stepCatalogue.map(({ group, steps }) => {
        const entries = offered(steps);
        return (
          entries.length > 0 && (
            <section key={group} aria-labelledby={`add-step-${group}`}>
              <h3 id={`add-step-${group}`}>{text(`trainer.add.group.${headingOf(group, testType)}`)}</h3>
              {entries.map(step => buildStepAddEntry(step, offered(step.options ?? []), bind))}
            </section>
          )
        );
      })}
    </div>
  );
}

/** A mobile test has a device where others have a page. */
const headingOf = (group: string, testType: string): string =>
  group === 'page' && testType === 'mobile' ? 'device' : group;

/** Steps whose form is there, and which tests of the kind can have. */
function isOffered({ testTypes, path, options }: CatalogueStep, testType: string): boolean {
  if (testTypes && !testTypes.includes(testType)) return false;
  if (options) return options.some(option => isOffered(option, testType));
  return !path || hasTrainerScreen(path());
}

/** What the buttons of the menu take. */
function bindEntry(
  { id, icon, helpDoc, action, isActive }: CatalogueStep,
  text: Text,
  tools: AddStepTools,
  flags: AddStepFlags,
  testType: string,
) {
  const key = `trainer.add.${id as string}.description`;
  const description = text(`${key}.${testType}`, { defaultValue: text(key, { defaultValue: '' }) });
  return {
    title: text(`trainer.add.${id}`),
    ...(description && { description }),
    ...(icon && { icon }),
    helpDoc,
    testId: `add-${id}`,
    disabled: flags.disableEdit || isActive?.(flags) === false,
    action: () => action?.(tools),
  };
}

const buildStepAddEntry = (
  step: CatalogueStep,
  options: readonly CatalogueStep[],
  bind: (step: CatalogueStep) => ReturnType<typeof bindEntry>,
): ReactNode => (
  <StepAddButton key={step.id} {...bind(step)}>
    {options.length > 0 && options.map(option => <StepAddSubOption key={option.id} {...bind(option)} />)}
  </StepAddButton>
);
