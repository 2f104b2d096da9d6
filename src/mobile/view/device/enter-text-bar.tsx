import { type FormEvent, memo, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { enterKey } from '../../../model/steps/script/index.ts';
import { classNames } from '../../../ui/kit/attributes.ts';
import { IconButton } from '../../../ui/kit/buttons.tsx';
import { Icon } from '../../../ui/kit/icon.tsx';
import { useText } from '../../../ui/shell/texts/use-text.ts';
import styles from './enter-text-bar.module.css';

const ENTER_TEXT_ID = 'mobile-training-enter-text';

export interface TypedText {
  /** What has been typed for the field that has the focus, before the finger leaves it. */
  deliver(): void;
}

interface EnterTextBarProps {
  ref?: Ref<TypedText>;
  disabled?: boolean;
  /** What is typed goes into a password field. */
  isSecureFieldActive: boolean;
  /** A field of the app waits for a text. */
  isAwaited: boolean;
  onEnterText: (entered: { text: string }) => void;
  onActiveChange: (isActive: boolean) => void;
}

/** The person's own keyboard, for the field that has the focus on the device. */
export const EnterTextBar = memo(function EnterTextBar({
  ref,
  disabled = false,
  isSecureFieldActive,
  isAwaited,
  onEnterText,
  onActiveChange,
}: EnterTextBarProps) {
  const text = useText('trainer');
  const [typed, setTyped] = useState('');
  const [isHidden, setHidden] = useState(isSecureFieldActive);
  useEffect(() => setHidden(isSecureFieldActive), [isSecureFieldActive]);

  const input = useRef<HTMLInputElement>(null);
  // Who types elsewhere in the window goes on there.
  useEffect(() => {
    if (isAwaited && !document.activeElement?.matches('input, textarea')) input.current?.focus();
  }, [isAwaited]);

  const isKey = !typed && isAwaited;
  const enter = (entered: string) => {
    onEnterText({ text: entered });
    setTyped('');
  };
  useImperativeHandle(ref, () => ({ deliver: () => typed && isAwaited && enter(typed) }));
  const send = (event: FormEvent) => {
    event.preventDefault();
    if (typed || isKey) enter(typed || enterKey);
  };
  return (
    <form className={classNames(styles.bar, disabled && styles.dimmed)} onSubmit={send}>
      <Icon name="keyboard" size="sm" ariaLabel="" />
      <input
        ref={input}
        id={ENTER_TEXT_ID}
        type={isHidden ? 'password' : 'text'}
        autoComplete="off"
        value={typed}
        disabled={disabled}
        aria-label={text('trainer.mobile.enter.text')}
        placeholder={text('trainer.mobile.enter.text')}
        onChange={({ target }) => setTyped(target.value)}
        onFocus={() => onActiveChange(true)}
        onBlur={() => onActiveChange(false)}
      />
      <IconButton
        iconName={isHidden ? 'visibility_off' : 'visibility'}
        size="sm"
        disabled={disabled}
        ariaLabel={text(`trainer.mobile.enter.text.${isHidden ? 'show' : 'hide'}`)}
        onMouseDown={event => event.preventDefault()}
        onClick={() => setHidden(!isHidden)}
      />
      <IconButton
        iconName="clear"
        size="sm"
        disabled={disabled || !typed}
        ariaLabel={text('trainer.mobile.enter.text.clear')}
        onMouseDown={event => event.preventDefault()}
        onClick={() => setTyped('')}
      />
      <button
        type="submit"
        className={styles.send}
        disabled={disabled || !(typed || isKey)}
        aria-label={text(`trainer.mobile.enter.text.${isKey ? 'key' : 'send'}`)}
        // The keyboard stays in the bar for the next text.
        onMouseDown={event => event.preventDefault()}
      >
        <Icon name={isKey ? 'keyboardReturn' : 'arrowUpward'} ariaLabel="" />
      </button>
    </form>
  );
});
