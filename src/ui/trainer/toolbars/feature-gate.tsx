import { cloneElement, isValidElement, type ReactNode } from 'react';
import { getMissingFeatureIds } from '../../../trainer/store/account-features.ts';
import { BaseButton } from '../../kit/buttons.tsx';
import { Tip } from '../../kit/tip.tsx';
import type { BaseButtonProps, Placement } from '../../kit/types.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';

/** A condition on which a control depends. */
interface Gate {
  passes: boolean;
  /** Else the control is not there at all. */
  showDisabled?: boolean | undefined;
  /** Says why the control is disabled. */
  disabledTooltip?: (() => ReactNode) | undefined;
}

interface GateState {
  featureDisabled: boolean;
  /** The gate has a tooltip of its own. */
  tooltipDisabled: boolean;
}

interface GatedProps {
  /** One of them is enough. */
  gates: Gate | readonly Gate[];
  render?: ((state: GateState) => ReactNode) | undefined;
  tooltipPlacement?: Placement | undefined;
  children?: ReactNode;
}

export function Gated({ gates, render, tooltipPlacement = 'bottom', children }: GatedProps) {
  const all = [gates].flat();
  const closed = all.some(gate => gate.passes) ? undefined : all[0];
  if (!closed) return render ? render({ featureDisabled: false, tooltipDisabled: false }) : children;
  if (!closed.showDisabled) return null;
  const tooltip = closed.disabledTooltip?.();
  return (
    <Tip text={tooltip} placement={tooltipPlacement}>
      {render ? render({ featureDisabled: true, tooltipDisabled: Boolean(tooltip) }) : children}
    </Tip>
  );
}

interface FeatureGateProps extends Omit<GatedProps, 'gates'> {
  missingFeatureIds: readonly string[];
  /** The control is there only while a feature is missing. */
  invertBehavior?: boolean;
  showDisabled?: boolean | undefined;
  disabledTooltipProducer?: ((missingFeatureIds: readonly string[]) => ReactNode) | undefined;
  /** What else is given goes to the control. */
  [property: string]: unknown;
}

/** A control that needs features of the workspace's account. */
function FeatureGate({
  missingFeatureIds,
  invertBehavior = false,
  showDisabled,
  disabledTooltipProducer,
  render,
  tooltipPlacement,
  children,
  ...properties
}: FeatureGateProps) {
  const gate: Gate = {
    passes: (missingFeatureIds.length === 0) !== invertBehavior,
    showDisabled,
    disabledTooltip: disabledTooltipProducer && (() => disabledTooltipProducer(missingFeatureIds)),
  };
  return (
    <Gated gates={gate} render={render} tooltipPlacement={tooltipPlacement}>
      {isValidElement(children) ? cloneElement(children, properties) : children}
    </Gated>
  );
}

/** The same for features by their ids, whether the account has them or not. */
function AccountFeatureGate({
  featureFlag,
  ...gate
}: Omit<FeatureGateProps, 'missingFeatureIds'> & { featureFlag: readonly string[] }) {
  const billing = useAppSelector(state => state.billing);
  return <FeatureGate {...gate} missingFeatureIds={getMissingFeatureIds(billing, featureFlag)} />;
}

interface FeatureGatedButtonProps extends BaseButtonProps {
  featureFlag: readonly string[];
  showDisabled?: boolean;
  disabledTooltipProducer?: (missingFeatureIds: readonly string[]) => ReactNode;
  tooltipText?: ReactNode;
  children?: ReactNode;
}

export function FeatureGatedButton({
  disabled = false,
  featureFlag,
  showDisabled,
  disabledTooltipProducer,
  tooltipText,
  tooltipPlacement,
  children,
  ...button
}: FeatureGatedButtonProps) {
  return (
    <AccountFeatureGate
      {...{ featureFlag, showDisabled, disabledTooltipProducer, tooltipPlacement }}
      render={({ featureDisabled, tooltipDisabled }: GateState) => (
        <BaseButton
          {...button}
          label={children ?? button.label}
          disabled={disabled || featureDisabled}
          tooltip={tooltipDisabled ? undefined : tooltipText}
          {...(tooltipPlacement && { tooltipPlacement })}
        />
      )}
    />
  );
}
