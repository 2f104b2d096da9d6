import { getConfidenceLevel, isRepeatedElementDetected } from '../../../find/selectors/index.ts';
import {
  type FindDescriptor,
  type FindOptions,
  isFindOneDescriptor,
  isMobileElementSelector,
} from '../../../model/page/index.ts';
import { AwaitTabStep, isStepWithTab, type StepIndex } from '../../../model/steps/index.ts';
import { type StoreAction, trackSegmentEvent } from '../../../trainer/store/action.ts';
import { openFindCriteriaForm } from '../../../trainer/store/actions/finds.ts';
import {
  hasOptionsSelected,
  isRepeatedElementAttributeOption,
} from '../../../trainer/store/find-configuration/options.ts';
import { reconstructRepeatedElementOptions } from '../../../trainer/store/find-configuration/saved-options.ts';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import type { BaseButtonProps, DropdownItem } from '../../kit/types.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { Badge } from '../row/badge.tsx';
import { describeFindCriteria, describeWaitUntil } from './criteria-descriptions.tsx';
import styles from './find-criteria-badge.module.css';
import { type BadgeMode, findOfStep } from './find-of-step.ts';
import { AttributeOptionText } from './option-texts.tsx';
import { canReselect, reselectElement } from './reselect-element.ts';

const QUICK_EDIT = 'find-criteria-quick-edit';
const RESELECT = 'find-criteria-reselect-element';

interface FindCriteriaBadgeSwitchProps {
  flowStep: EditedStep;
  flowStepIndex: StepIndex;
  badgeMode: BadgeMode;
}

/** On the row of a step whose element is one of several, or is told by more than its looks. */
export function FindCriteriaBadgeSwitch({
  flowStep,
  flowStepIndex,
  badgeMode,
}: FindCriteriaBadgeSwitchProps) {
  const dispatch = useAppDispatch();
  if (badgeMode === 'none') return null;
  const choose = (key: string) => {
    const isQuick = key === QUICK_EDIT;
    dispatch(
      (isQuick
        ? openFindCriteriaForm(flowStepIndex)
        : reselectElement(flowStepIndex, flowStep)) as StoreAction,
    );
    dispatch(
      trackSegmentEvent(
        `Razarevo Find Criteria Badge ${isQuick ? 'Quick Edit' : 'Reselect Element'} Clicked`,
        {
          stepType: flowStep.stepType,
          confidenceLevel: getConfidenceLevel(flowStep.findOptions),
        },
      ),
    );
  };
  return badgeMode === 'full-menu' && canReselect(flowStepIndex, flowStep) ? (
    <FindCriteriaBadgeMenu flowStep={flowStep} handleSelect={choose} />
  ) : (
    <FindCriteriaBadge flowStep={flowStep} handleClick={() => choose(QUICK_EDIT)} />
  );
}

interface FindCriteriaBadgeMenuProps {
  flowStep: EditedStep;
  handleSelect: (key: string) => void;
}

function FindCriteriaBadgeMenu({ flowStep, handleSelect }: FindCriteriaBadgeMenuProps) {
  const text = useText('trainer');
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);
  const find = findOfStep(flowStep);
  const isChosen = find && hasOptionsSelected(reconstructRepeatedElementOptions(find.findDescriptor));
  const entry = (key: string, label: string): DropdownItem => ({
    key,
    label: text(label),
    onClick: () => handleSelect(key),
  });
  return (
    <DropupAwareDropdown
      alignRight
      id="find-criteria-edit-selector"
      className="badge-dropdown"
      menuClassName="badge-menu"
      trainerHeight={trainerHeight}
      ariaLabel={text('find.criteria.menu')}
      toggle={<FindCriteriaBadge flowStep={flowStep} />}
      head={
        isChosen &&
        find && (
          <div className={styles.aboveMenu}>
            <FindCriteria {...find} />
          </div>
        )
      }
      items={[entry(QUICK_EDIT, 'trainer.step.quick.edit'), entry(RESELECT, 'trainer.step.review.selection')]}
    />
  );
}

interface FindCriteriaBadgeProps extends Pick<BaseButtonProps, 'onClick' | 'disabled'> {
  flowStep: EditedStep;
  /** The badge can be clicked only with it, or as the toggle of a menu. */
  handleClick?: () => void;
  popoverDisabled?: boolean;
  /** Said where nothing has been chosen yet. */
  prompt?: string;
}

function FindCriteriaBadge({
  flowStep,
  handleClick,
  onClick = handleClick,
  popoverDisabled = false,
  prompt,
  ...toggle
}: FindCriteriaBadgeProps) {
  const text = useText('trainer');
  const common = { ...toggle, onClick, className: 'find-criteria-badge' };
  if (isStepWithTab(flowStep)) {
    return AwaitTabStep.hasCustomFindOptions(flowStep.tabSelector) ? (
      <Badge {...common} icon="info">
        {text('find.criteria.view')}
      </Badge>
    ) : null;
  }
  const find = findOfStep(flowStep);
  if (!find || !Object.keys(find.findOptions).length || !isFindOneDescriptor(find.findDescriptor))
    return null;
  const isChosen = hasOptionsSelected(reconstructRepeatedElementOptions(find.findDescriptor));
  // A menu that is open says more than the popover.
  const isOpen = (toggle as { 'aria-expanded'?: boolean })['aria-expanded'];
  const popover = isChosen ? <FindCriteria {...find} /> : (prompt ?? text('find.criteria.prompt'));
  return (
    <Badge
      {...common}
      icon={isChosen ? 'info' : 'graphic_eq'}
      tooltip={popoverDisabled || isOpen ? undefined : popover}
    >
      {text(isChosen ? 'find.criteria.view' : 'find.criteria.more')}
    </Badge>
  );
}

/** Read only once somebody wants to see it. */
function FindCriteria({
  findDescriptor,
  findOptions,
}: {
  findDescriptor: FindDescriptor;
  findOptions: FindOptions;
}) {
  const text = useText('trainer');
  const options = reconstructRepeatedElementOptions(findDescriptor);
  const isMobile = isMobileElementSelector(findDescriptor.selector);
  return (
    <div id="find-criteria-popover" className={styles.popover}>
      <p>{describeFindCriteria(text, findDescriptor, options, isRepeatedElementDetected(findOptions))}</p>
      {options.filter(isRepeatedElementAttributeOption).map(option => (
        <p key={option.key}>
          <AttributeOptionText option={option} />
        </p>
      ))}
      <p>{describeWaitUntil(findOptions, isMobile)}</p>
    </div>
  );
}
