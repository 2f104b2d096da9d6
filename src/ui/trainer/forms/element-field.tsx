import { useEffect, useRef } from 'react';
import { getFoundTargetSelector } from '../../../find/selectors/index.ts';
import type { OverlayHighlightType } from '../../../mobile/shared/vocabulary.ts';
import { isMobileElementSelector, say } from '../../../model/page/index.ts';
import { findPhrase } from '../../../model/steps/index.ts';
import { isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { FieldError } from '../../kit/form.tsx';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Phrase } from '../steps/sentence.tsx';
import { useLanguage } from '../steps/use-step-words.ts';
import styles from './fields.module.css';
import { MobileElementDetails } from './mobile-element-details.tsx';
import { SelectTargetButton } from './select-target-button.tsx';
import { usePickedTarget } from './use-picked-target.ts';

interface ElementFieldProps {
  /** In place of the words for what was picked. */
  phrase?: string | undefined;
  /** Of the element that has been picked. */
  findDescriptor?: object | undefined;
  label?: string;
  /** Of the field whose error stands below. */
  name?: string;
  /** For an address, a cookie or an e-mail, which nobody can point at. */
  isFixed?: boolean;
  labelTestId?: string;
  /** Which elements of an app are offered. */
  highlightType?: OverlayHighlightType | undefined;
}

/** What the step works on, and the way to pick something else in the page. */
export function ElementField({
  phrase,
  findDescriptor,
  label,
  name,
  isFixed = false,
  labelTestId,
  highlightType,
}: ElementFieldProps) {
  const text = useText('trainer');
  const language = useLanguage();
  const selector = findDescriptor && getFoundTargetSelector(findDescriptor as never);
  const isPicking = useAppSelector(state => state.selections.displayingOverlay);
  const isMobile = useAppSelector(isMobileTrainingSession);
  const place = useRef<HTMLDivElement>(null);
  const picked = usePickedTarget();
  // On the button, Enter would have people pick once more; in the form it saves.
  useEffect(() => {
    if (!picked || !place.current?.contains(document.activeElement)) return;
    place.current.closest<HTMLElement>('[tabindex="-1"]')?.focus();
  }, [picked]);
  return (
    <div ref={place}>
      <span className={styles.label} data-testid={labelTestId}>
        {label ?? text('trainer.find.target')}
      </span>
      <div className={styles.element}>
        {isPicking ? (
          <span role="status">{text(isMobile ? 'form.element.picking.mobile' : 'form.element.picking')}</span>
        ) : findDescriptor ? (
          <span className={styles.picked}>
            <Phrase phrase={phrase ? say`${phrase}` : findPhrase({ findDescriptor })} language={language} />
          </span>
        ) : (
          <span className={styles.empty}>{text('form.element.none')}</span>
        )}
        {!isFixed && (
          <SelectTargetButton
            cancelLabel={text('form.element.stop')}
            {...(highlightType && { overlayHighlightType: highlightType })}
            label={text(findDescriptor ? 'form.element.another' : 'trainer.wait.until.select')}
          />
        )}
      </div>
      {!isPicking && isMobileElementSelector(selector) && <MobileElementDetails selector={selector} />}
      {name && <FieldError name={name} />}
    </div>
  );
}
