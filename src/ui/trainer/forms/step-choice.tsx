import type { ReactNode } from 'react';
import type { Phrase } from '../../../model/page/index.ts';
import { classNames } from '../../kit/attributes.ts';
import { SecondaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import type { IconName } from '../../kit/icons.ts';
import { useEscapeKey } from '../../kit/use-escape-key.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './step-choice.module.css';
import frame from './step-form.module.css';
import { StepHeading } from './step-heading.tsx';
import { useFocusInside } from './trainer-form-body.tsx';

interface CancelPanelProps {
  head?: ReactNode;
  cancelText?: ReactNode;
  onCancel: () => void;
  /** The one button that leads on. */
  action?: ReactNode;
  children: ReactNode;
}

/** In place of a form where there is nothing to save yet. */
export function CancelPanel({ head, cancelText, onCancel, action, children }: CancelPanelProps) {
  const text = useText('common');
  useEscapeKey(onCancel);
  return (
    <div className={frame.form}>
      {head}
      <div ref={useFocusInside()} tabIndex={-1} className={frame.body}>
        {children}
      </div>
      <div className={classNames(frame.buttons, frame.pair)}>
        <SecondaryButton fullWidth label={cancelText ?? text('button.cancel')} onClick={onCancel} />
        {action}
      </div>
    </div>
  );
}

interface StepChoiceProps extends Omit<CancelPanelProps, 'head'> {
  title: string;
  sentence: Phrase | undefined;
}

/** What comes before a form: one press on an answer leads on. */
export const StepChoice = ({ title, sentence, ...panel }: StepChoiceProps) => (
  <CancelPanel {...panel} head={<StepHeading title={title} sentence={sentence} />} />
);

/** Something about no step yet. */
export const TitledCancelPanel = ({
  title,
  children,
  ...panel
}: Omit<CancelPanelProps, 'head'> & { title: ReactNode }) => (
  <CancelPanel {...panel}>
    <h2>{title}</h2>
    {children}
  </CancelPanel>
);

export const ChoiceGroup = ({ heading, children }: { heading: string; children: ReactNode }) => (
  <section className={styles.group}>
    <h3>{heading}</h3>
    {children}
  </section>
);

export interface ChoiceRowProps {
  icon: IconName;
  label: ReactNode;
  description?: ReactNode;
  disabled?: boolean;
  className?: string;
  onClick: () => void;
}

export const ChoiceRow = ({ icon, label, description, disabled, className, onClick }: ChoiceRowProps) => (
  <button type="button" disabled={disabled} className={classNames(styles.row, className)} onClick={onClick}>
    <Icon name={icon} ariaLabel="" />
    <span>
      <b>{label}</b>
      {description && <small>{description}</small>}
    </span>
    <Icon name="caret-right" size="sm" ariaLabel="" />
  </button>
);
