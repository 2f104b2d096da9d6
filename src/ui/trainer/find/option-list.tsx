/*
 * Draws one row for each condition in the form: a checkbox with the condition in words, and a
 * button that opens it for editing. The list is read from the surrounding form and not passed in,
 * so the component has to be rendered inside a form provider. Rows address their condition by its
 * index in the form's array, and the same index goes to `onCustomize`.
 */
import { useFormContext, useWatch } from 'react-hook-form';
import {
  FIELD__REPEATED_ELEMENT_OPTIONS,
  hasAttributeOptionSelected,
  isRepeatedElementAttributeOption,
  type RepeatedElementOption,
} from '../../../trainer/store/find-configuration/options.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { FormField } from '../../kit/form-field.tsx';
import { RichText } from '../../shell/texts/rich-text.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './find.module.css';
import { AttributeOptionText, OrdinalOptionText } from './option-texts.tsx';

interface RepeatedElementOptionListProps {
  /** Opens the form in which the option is made more precise. */
  onCustomize: (index: number) => void;
  /**
   * True shows the button that asks for more conditions; the list itself is not cut here, the form
   * already holds the shorter one.
   */
  moreOptionsHidden?: boolean;
  /**
   * Runs on a click on that button, which is there only while `moreOptionsHidden` is true.
   */
  handleMoreOptions?: () => void;
}

/** The conditions by which the element that is meant can be told from those like it. */
export function RepeatedElementOptionList({
  onCustomize,
  moreOptionsHidden = false,
  handleMoreOptions,
}: RepeatedElementOptionListProps) {
  const text = useText('trainer');
  const { control } = useFormContext();
  // Watching redraws the rows when a checkbox or an edited option changes the array. The index in
  // a field's name must match this array, so sorting or filtering it before drawing would tie
  // checkboxes to the wrong conditions.
  const options: RepeatedElementOption[] = useWatch({ control, name: FIELD__REPEATED_ELEMENT_OPTIONS });
  // Computed once for the whole list, since the wording of the place depends on the other rows: as
  // soon as an attribute is selected, the place counts among the matching elements only.
  const absolute = !hasAttributeOptionSelected(options);
  return (
    <div className={styles.options}>
      {options.map((option, at) => (
        <div key={option.key} className={`option-item ${styles.option}`}>
          <FormField
            _component="checkbox"
            name={`${FIELD__REPEATED_ELEMENT_OPTIONS}.${at}`}
            data-testid={`repeated-element-option[${at}]`}
          >
            {isRepeatedElementAttributeOption(option) ? (
              <AttributeOptionText option={option} />
            ) : (
              <OrdinalOptionText option={option} absolute={absolute} />
            )}
          </FormField>
          <IconButton
            size="sm"
            iconName="edit"
            ariaLabel={text('find.customize.named', {
              name: isRepeatedElementAttributeOption(option)
                ? option.selectorPropertyName
                : text('find.ordinal'),
            })}
            tooltip={text('find.customize')}
            tooltipPlacement="left"
            onClick={() => onCustomize(at)}
          />
        </div>
      ))}
      {moreOptionsHidden && (
        <button type="button" className={styles.more} onClick={handleMoreOptions}>
          <RichText namespace="trainer" textKey="find.more.options" />
        </button>
      )}
    </div>
  );
}
