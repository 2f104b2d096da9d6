import { claimPhrase } from '../../../model/steps/index.ts';
import { AI_ASSERTION_STEPS } from '../../../trainer/store/account-features.ts';
import type { StoreAction, Thunk } from '../../../trainer/store/action.ts';
import {
  assertAgainstCookie,
  assertAgainstLocation,
  assertAgainstVariable,
  assertOnPage,
  cancelAssertionStep,
} from '../../../trainer/store/actions/assertions.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { classNames } from '../../kit/attributes.ts';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { useConditionalWrap } from '../forms/conditional-wrap.ts';
import { ElementField } from '../forms/element-field.tsx';
import { ChoiceGroup, ChoiceRow, type ChoiceRowProps, StepChoice } from '../forms/step-choice.tsx';
import { useMissingFeature } from '../forms/use-missing-features.ts';
import { GAP } from '../steps/sentence-parts.ts';
import { Gated } from '../toolbars/feature-gate.tsx';

interface AssertionControlButtonProps extends Omit<ChoiceRowProps, 'label' | 'className'> {
  menuText: string;
  bsStyle?: string;
  /** The account needs it. */
  featureFlag?: string;
}

function AssertionControlButton({ menuText, bsStyle, featureFlag, ...row }: AssertionControlButtonProps) {
  const missing = useMissingFeature(featureFlag);
  return (
    <Gated gates={{ passes: !missing, showDisabled: true, disabledTooltip: () => missing }}>
      <ChoiceRow
        {...row}
        label={menuText}
        description={missing ?? row.description}
        disabled={missing !== undefined}
        className={classNames('assertion-control-buttons', bsStyle)}
      />
    </Gated>
  );
}

/** The user picks the element in the page, or chooses here what else there is to check. */
export function AgainstWhat() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const isMobile = useAppSelector(isMobileTrainingSession);
  const { title, wrap } = useConditionalWrap();
  // Whoever adds a condition has chosen among the others before.
  const isCondition = Boolean(wrap.wrapInConditional);
  const row = (
    name: string,
    icon: ChoiceRowProps['icon'],
    choose: () => StoreAction | Thunk<unknown>,
    featureFlag?: string,
  ) => (
    <AssertionControlButton
      icon={icon}
      menuText={text(`assertion.against.${name}`)}
      description={text(`assertion.against.${name}.description`)}
      {...(featureFlag && { featureFlag })}
      onClick={() => void dispatch(choose() as StoreAction)}
    />
  );
  return (
    <StepChoice
      title={title}
      sentence={claimPhrase(wrap, GAP)}
      onCancel={() => dispatch(cancelAssertionStep())}
    >
      <ElementField />
      <ChoiceGroup heading={text('assertion.against.else')}>
        {!isCondition && (
          <>
            {!isMobile && row('location', 'browser', assertAgainstLocation)}
            {!isMobile && row('cookie', 'cookie-bite', assertAgainstCookie)}
            {row('variable', 'variable', assertAgainstVariable)}
          </>
        )}
        {row('ai', 'ai_stars_gradient', assertOnPage, AI_ASSERTION_STEPS.id)}
      </ChoiceGroup>
    </StepChoice>
  );
}
