import type { ReactNode } from 'react';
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

interface StepChoiceProps {
  title: string;
  sentence: string;
  onCancel: () => void;
  children: ReactNode;
}

/** What comes before a form: one press on an answer leads on. */
export function StepChoice({ title, sentence, onCancel, children }: StepChoiceProps) {
  const text = useText('common');
  useEscapeKey(onCancel);
  return (
    <div className={frame.form}>
      <StepHeading title={title} sentence={sentence} />
      <div ref={useFocusInside()} tabIndex={-1} className={frame.body}>
        {children}
      </div>
      <div className={frame.buttons}>
        <SecondaryButton fullWidth label={text('button.cancel')} onClick={onCancel} />
      </div>
    </div>
  );
}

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
