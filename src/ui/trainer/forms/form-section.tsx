import { type ReactNode, useState } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { FormField } from '../../kit/form-field.tsx';
import { Icon } from '../../kit/icon.tsx';
import type { Placement } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './fields.module.css';

/** A sign that explains something when it is pointed at. */
export const Help = ({ children, placement }: { children: string; placement?: Placement }) => (
  <span className={styles.sign}>
    <Icon
      name="help_outline"
      size="xs"
      ariaLabel={children}
      tooltip={children}
      {...(placement && { tooltipPlacement: placement })}
    />
  </span>
);

interface FormSectionProps {
  label?: ReactNode;
  help?: string;
  callToAction?: ReactNode;
  /** Needs no room above it. */
  isFirst?: boolean;
  children: ReactNode;
}

/** Fields that belong together. */
export const FormSection = ({ label, help, callToAction, isFirst, children }: FormSectionProps) => (
  <section className={classNames(styles.section, isFirst && styles.first)}>
    {(label || help) && (
      <h3>
        {label} {help && <Help placement="bottom">{help}</Help>}
      </h3>
    )}
    {callToAction && <p className={styles.help}>{callToAction}</p>}
    {children}
  </section>
);

/** For an element that the recorded properties don't tell apart. */
export function FindOnlyByXPathSection() {
  const text = useText('trainer');
  return (
    <FormSection
      label={text('trainer.find.only.by.xpath.section.label')}
      help={text('trainer.find.only.by.xpath.section.tooltip')}
    >
      <FormField _component="checkbox" name="onlyFindByXPath">
        {text('trainer.find.only.by.xpath.checkbox')}
      </FormField>
    </FormSection>
  );
}

/** What few people need; open from the start where something in it is set. */
export function Advanced({ isUsed = false, children }: { isUsed?: boolean; children: ReactNode }) {
  const text = useText('trainer');
  // A section does not close under the hand that has just emptied it.
  const [startsOpen] = useState(isUsed);
  return (
    <details className={styles.advanced} open={startsOpen}>
      <summary>
        <Icon name="caret-right" size="sm" ariaLabel="" />
        {text('form.advanced')}
      </summary>
      <div>{children}</div>
    </details>
  );
}
