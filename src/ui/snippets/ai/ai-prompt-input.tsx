import type { CSSProperties, KeyboardEvent } from 'react';
import { classNames } from '../../kit/attributes.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { LabsChip, LabsFeatureType } from '../../kit/chips.tsx';
import { Icon } from '../../kit/icon.tsx';
import { Loading } from '../../kit/loading.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import styles from './ai.module.css';
import { PromptTextField, type PromptTextFieldProps } from './prompt-text-field.tsx';

export interface AiPromptInputProps extends Omit<PromptTextFieldProps, 'value' | 'onChange' | 'onKeyDown'> {
  prompt: string;
  setPrompt?: (prompt: string) => void;
  handleChange?: (prompt: string) => void;
  handleKeyDown?: (event: KeyboardEvent<unknown>) => void;
  isSubmitting?: boolean;
  earlyAccess?: boolean;
  /** The sign stands beside the first line of a text with several. */
  alignTop?: boolean;
  inputStyle?: CSSProperties;
}

/** Where people say what the AI shall write. */
export function AiPromptInput({
  prompt,
  setPrompt,
  handleChange,
  handleKeyDown,
  isSubmitting = false,
  disabled = false,
  earlyAccess = false,
  alignTop = false,
  inputStyle,
  inputProps,
  ...field
}: AiPromptInputProps) {
  const text = useText('genai');
  const isDisabled = isSubmitting || disabled;
  return (
    <PromptTextField
      {...field}
      value={prompt}
      onChange={handleChange}
      onKeyDown={handleKeyDown}
      disabled={isDisabled}
      inputProps={{ ...inputProps, style: inputStyle }}
      {...(earlyAccess && {
        label: <LabsChip featureType={LabsFeatureType.EarlyAccess} label disabled={isDisabled} />,
      })}
      startAdornment={
        <span className={classNames(styles.sign, alignTop && styles.top)}>
          {isSubmitting ? (
            <Loading variant="ai" isInline />
          ) : (
            <Icon
              name="ai_stars_gradient"
              size="sm"
              ariaLabel="Vorn GenAI Logo"
              iconClassName={(disabled && styles.dimmed) || ''}
            />
          )}
        </span>
      }
      endAdornment={
        prompt && (
          <IconButton
            iconName="clear"
            size="xs"
            ariaLabel={text('genai.prompt.clear.prompt')}
            disabled={isDisabled}
            onClick={() => setPrompt?.('')}
          />
        )
      }
    />
  );
}
