/*
 * Lists the actions that the find forms offer for a step, depending on its present type. Each
 * option pairs a step type with the recorder's name for it and a label. The switch narrows the
 * choice to types that can replace the present one, and the feature filter then drops those that
 * the account lacks.
 */
import { getStepTypeToListener, type StepFeature, StepType } from '../../../model/steps/index.ts';
import type { AccountFeature } from '../slices/billing.ts';

/** What a step can do to its element, as the find forms offer it. */
export interface FindActionType {
  value: StepType;
  /** What the recorder calls it. */
  action: string;
  label: string;
  /** The account feature without which it is not offered. */
  feature?: StepFeature;
}

/**
 * A step type for which the recorder has no name of its own goes by the type itself.
 */
const actionType = (value: StepType, label: string): FindActionType => ({
  value,
  action: getStepTypeToListener(value) ?? value,
  label,
});

/** What a step of that type may do instead. */
export function getFindActionTypes(
  stepType: string | undefined,
  features: readonly AccountFeature[],
): FindActionType[] {
  const click = actionType(StepType.CLICK, 'Click');
  const clickAndHold = actionType(StepType.CLICK_HOLD, 'Click and hold');
  const doubleClick = actionType(StepType.DOUBLE_CLICK, 'Double click');
  const enterText = actionType(StepType.ENTER_TEXT, 'Enter text');
  const hover = actionType(StepType.HOVER, 'Hover');
  const keyPress = actionType(StepType.KEYPRESS, 'Press keys');
  const release = actionType(StepType.RELEASE, 'Release');
  const rightClick = actionType(StepType.RIGHT_CLICK, 'Right click');
  const offer = (...types: FindActionType[]) => filterActionTypesByFeatureGate(types, features);
  // Entering text, pressing keys and setting files stay what they are. The pointer actions can be
  // exchanged for one another, but not for text or keys, which a pointer step does not have. Any
  // other type, undefined included, gets all eight options.
  switch (stepType) {
    case StepType.ENTER_TEXT:
      return [enterText];
    case StepType.KEYPRESS:
      return [keyPress];
    case StepType.SET_FILES:
      return [actionType(StepType.SET_FILES, 'Set files')];
    case StepType.CLICK:
    case StepType.CLICK_HOLD:
    case StepType.DOUBLE_CLICK:
    case StepType.HOVER:
    case StepType.RELEASE:
      return offer(click, clickAndHold, doubleClick, hover, release, rightClick);
    default:
      return offer(click, clickAndHold, doubleClick, enterText, hover, keyPress, release, rightClick);
  }
}

/**
 * An option without a feature passes for every account; one with a feature needs an account
 * feature of the same id.
 */
const filterActionTypesByFeatureGate = (
  types: readonly FindActionType[],
  features: readonly AccountFeature[],
): FindActionType[] =>
  types.filter(({ feature }) => !feature || features.some(({ id }) => id === feature.id));
