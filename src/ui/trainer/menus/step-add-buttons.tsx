import { type ReactNode, useEffect, useState } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { Icon } from '../../kit/icon.tsx';
import type { IconProps } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { HelpDocsLink } from '../forms/help-docs-link.tsx';
import styles from './step-add-buttons.module.css';

interface StepAddButtonProps {
  action?: (() => void) | undefined;
  title: string;
  description?: string | undefined;
  icon?: IconProps['name'];
  /** The address of an image, in place of the icon. */
  svgIcon?: string;
  /** The topic of the help site that the step has. */
  helpDoc?: string | undefined;
  testId?: string;
  disabled?: boolean;
  defaultShowStepOptions?: boolean;
  /** Sub-options, which a click unfolds. */
  children?: ReactNode;
}

const showWhole = (options: HTMLElement | null) => options?.scrollIntoView({ block: 'nearest' });

export function StepAddButton({
  action,
  title,
  description,
  icon,
  svgIcon,
  helpDoc,
  testId,
  disabled = false,
  defaultShowStepOptions = false,
  children,
}: StepAddButtonProps) {
  const text = useText('trainer');
  const [isUnfolded, setUnfolded] = useState(defaultShowStepOptions);
  useEffect(() => setUnfolded(defaultShowStepOptions), [defaultShowStepOptions]);
  const isOpen = Boolean(children) && isUnfolded;
  return (
    <div
      className={classNames(
        'step-add-button',
        disabled && 'step-add-button--disabled',
        isOpen && !disabled && 'step-add-button--expanded',
        styles.entry,
      )}
    >
      <button
        type="button"
        disabled={disabled}
        data-testid={testId}
        className={classNames(
          'step-add-button__expanded-option',
          disabled && 'step-add-button__expanded-option--disabled',
          styles.main,
        )}
        {...(children ? { 'aria-expanded': isOpen } : {})}
        onClick={() => {
          if (children) setUnfolded(!isUnfolded);
          action?.();
        }}
      >
        {svgIcon ? <img src={svgIcon} alt="" /> : <Icon name={icon ?? 'add'} ariaLabel="" />}
        <span className={styles.words}>
          <b>{title}</b>
          {description && <span>{description}</span>}
        </span>
        {children && (
          <Icon
            name={isOpen ? 'keyboard_arrow_up' : 'keyboard_arrow_down'}
            size="sm"
            ariaLabel=""
            iconClassName={styles.caret ?? ''}
          />
        )}
      </button>
      {helpDoc && (
        <span className={styles.help}>
          <HelpDocsLink slug={helpDoc}>
            <Icon name="help_outline" size="sm" ariaLabel={text('trainer.add.help', { title })} />
          </HelpDocsLink>
        </span>
      )}
      {isOpen && (
        <div ref={showWhole} className={styles.options}>
          {children}
        </div>
      )}
    </div>
  );
}

interface StepAddSubOptionProps {
  action: () => void;
  title: string;
  description?: string | undefined;
  disabled?: boolean;
}

export const StepAddSubOption = ({ action, title, description, disabled = false }: StepAddSubOptionProps) => (
  <button type="button" className={styles.option} disabled={disabled} onClick={action}>
    <span className={styles.words}>
      <span className={styles.optionTitle}>{title}</span>
      {description && <span>{description}</span>}
    </span>
  </button>
);

/** A step that people add all the time, at the top of the menu. */
export const FavoriteStepAddButton = ({
  action,
  disabled = false,
  icon,
  testId,
  title,
}: Pick<StepAddButtonProps, 'action' | 'disabled' | 'icon' | 'testId' | 'title'>) => (
  <button
    type="button"
    disabled={disabled}
    data-testid={testId}
    className={classNames(
      'step-add-button favorite-step-add-button',
      disabled && 'step-add-button--disabled favorite-step-add-button--disabled',
      styles.favorite,
    )}
    onClick={action}
  >
    <Icon name={icon ?? 'add'} ariaLabel="" />
    {title}
  </button>
);
