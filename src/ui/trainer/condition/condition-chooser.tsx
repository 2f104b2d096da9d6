import { say } from '../../../model/page/index.ts';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import {
  addAssertionStep,
  assertAgainstCookie,
  assertAgainstLocation,
  assertAgainstVariable,
} from '../../../trainer/store/actions/assertions.ts';
import { addFindStep } from '../../../trainer/store/actions/finds.ts';
import {
  getAssertionCreationPath,
  getCustomFindCreationPath,
  getRootPath,
  getSnippetCreationPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import {
  CONDITIONAL_TYPE_ELSEIF,
  CONDITIONAL_TYPE_IF,
  type ConditionalType,
  cancelConditionalStep,
  setConditionalWrapState,
} from '../../../trainer/store/slices/recording-state/conditionals.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector, useIsEditInApp } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import fields from '../forms/fields.module.css';
import { formScreen } from '../forms/form-screen.tsx';
import { ChoiceGroup, ChoiceRow, type ChoiceRowProps, StepChoice } from '../forms/step-choice.tsx';
import { GAP } from '../steps/sentence-parts.ts';

type Step = StoreAction | Thunk<unknown>;

interface Choice {
  name: string;
  icon: ChoiceRowProps['icon'];
  /** The page has to be at hand. */
  needsPage?: boolean;
  /** Apps have none. */
  isOfBrowser?: boolean;
  /** The form that asks for it. */
  path: () => string;
  open: () => readonly Step[];
}

const openAssertion = () => trainerNavigation(getAssertionCreationPath());

const groups: readonly { heading: string; choices: readonly Choice[] }[] = [
  {
    heading: 'page',
    choices: [
      {
        name: 'element',
        icon: 'click',
        needsPage: true,
        path: getAssertionCreationPath,
        open: () => [addAssertionStep()],
      },
      {
        name: 'location',
        icon: 'browser',
        needsPage: true,
        isOfBrowser: true,
        path: getAssertionCreationPath,
        open: () => [assertAgainstLocation(), openAssertion()],
      },
      {
        name: 'cookie',
        icon: 'cookie-bite',
        needsPage: true,
        isOfBrowser: true,
        path: getAssertionCreationPath,
        open: () => [assertAgainstCookie(), openAssertion()],
      },
    ],
  },
  {
    heading: 'data',
    choices: [
      {
        name: 'variable',
        icon: 'variable',
        path: getAssertionCreationPath,
        open: () => [assertAgainstVariable(), openAssertion()],
      },
    ],
  },
  {
    heading: 'code',
    choices: [
      {
        name: 'find',
        icon: 'find',
        isOfBrowser: true,
        path: getCustomFindCreationPath,
        open: () => [addFindStep()],
      },
      {
        name: 'javascript',
        icon: 'code',
        isOfBrowser: true,
        path: getSnippetCreationPath,
        open: () => [trainerNavigation(getSnippetCreationPath())],
      },
    ],
  },
];

/** Back to the list first: what the form shows does not change under the user's eyes. */
const cancelConditional = (): Thunk => dispatch => {
  dispatch(trainerNavigation(getRootPath()));
  dispatch(cancelConditionalStep());
};

/** Each answer leads to a form of its own, whose step then opens the branch. */
function ConditionChooser({ conditionalType }: { conditionalType: ConditionalType }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const editInApp = useIsEditInApp();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const isElseIf = conditionalType === CONDITIONAL_TYPE_ELSEIF;
  const choose = async (choice: Choice) => {
    dispatch(setConditionalWrapState(conditionalType));
    // The form opens with what it is about.
    for (const step of choice.open()) await dispatch(step as StoreAction);
  };
  return (
    <StepChoice
      title={text('trainer.add.conditions')}
      sentence={isElseIf ? say`<b>ELSE IF</b> ${GAP}` : say`<b>IF</b> ${GAP}`}
      onCancel={() => dispatch(cancelConditional())}
    >
      <p className={fields.help}>{text(isElseIf ? 'condition.help.else.if' : 'condition.help')}</p>
      {groups.map(({ heading, choices }) => {
        const offered = choices.filter(
          ({ isOfBrowser, path }) => !(isMobile && isOfBrowser) && hasTrainerScreen(path()),
        );
        return (
          offered.length > 0 && (
            <ChoiceGroup
              key={heading}
              heading={text(`condition.group.${isMobile && heading === 'page' ? 'device' : heading}`)}
            >
              {offered.map(choice => {
                const isRefused = editInApp && choice.needsPage === true;
                const description = isRefused
                  ? 'condition.needs.page'
                  : `condition.${choice.name}.description`;
                return (
                  <ChoiceRow
                    key={choice.name}
                    icon={choice.icon}
                    label={text(`condition.${choice.name}`)}
                    description={text(description)}
                    disabled={isRefused}
                    onClick={() => void choose(choice)}
                  />
                );
              })}
            </ChoiceGroup>
          )
        );
      })}
    </StepChoice>
  );
}

const chooserFor = (conditionalType: ConditionalType) =>
  formScreen(
    () => <ConditionChooser conditionalType={conditionalType} />,
    cancelConditional,
    'condition.escape',
  );

export const IfChooser = chooserFor(CONDITIONAL_TYPE_IF);
export const ElseIfChooser = chooserFor(CONDITIONAL_TYPE_ELSEIF);
