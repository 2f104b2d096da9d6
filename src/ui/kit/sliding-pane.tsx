import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react';
import { useText } from '../shell/texts/use-text.ts';
import { classNames } from './attributes.ts';
import { IconButton } from './buttons.tsx';
import styles from './sliding-pane.module.css';
import type { SlideTriggerProps, SlidingPaneHostProps, SlidingPaneProps } from './types.ts';

const slideMs = 160;

/** A form or a menu that slides in over what the window shows, which can't be used until it is closed. */
export function SlidingPane({
  open,
  title,
  onClose,
  children,
  size,
  type,
  zIndex,
  closesOnClickAway = true,
}: SlidingPaneProps) {
  const text = useText('common');
  const titleId = useId();
  const panel = useRef<HTMLDialogElement>(null);
  const isShown = useLinger(open, slideMs);
  // What slides out still looks as it did.
  const content = useRef(children);
  if (open) content.current = children;

  // Taken before a field of the pane can have the keyboard.
  const opener = useRef<Element>(null);
  if (!open) opener.current = null;
  else opener.current ??= document.activeElement;
  useEffect(() => {
    if (!open) return;
    const before = opener.current as HTMLElement | null;
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus();
    return () => before?.focus?.();
  }, [open]);

  if (!isShown) return null;
  const extent = type === 'bottom' ? { height: `${size}%` } : { width: `${size}%` };
  return (
    // What slides out takes no click that is meant for what lies below.
    <div className={classNames(styles.root, !open && styles.leaving)} style={{ zIndex }} inert={!open}>
      <div className={styles.backdrop} onPointerDown={() => closesOnClickAway && onClose()} />
      <dialog
        open
        ref={panel}
        tabIndex={-1}
        aria-modal
        aria-labelledby={titleId}
        className={classNames(styles.panel, styles[type])}
        style={extent}
        onKeyDown={event => {
          if (event.key === 'Escape' && !event.nativeEvent.isComposing && !event.defaultPrevented) {
            // What lies below stays open.
            event.preventDefault();
            onClose();
          }
          keepInside(event);
        }}
      >
        <header className={styles.header}>
          {typeof title === 'string' ? <h2 id={titleId}>{title}</h2> : <div id={titleId}>{title}</div>}
          <IconButton iconName="close" ariaLabel={text('sliding.close.label')} onClick={onClose} />
        </header>
        <div className={styles.content}>{content.current}</div>
      </dialog>
    </div>
  );
}

/** True from the moment something opens until its way out has been seen. */
function useLinger(open: boolean, afterwardsMs: number): boolean {
  const [isShown, setShown] = useState(open);
  useEffect(() => {
    if (open) return setShown(true);
    const timer = setTimeout(() => setShown(false), afterwardsMs);
    return () => clearTimeout(timer);
  }, [open, afterwardsMs]);
  return open || isShown;
}

const focusable =
  'button:not(:disabled), a[href], input:not(:disabled), textarea:not(:disabled), [tabindex="0"]';

/** The Tab key goes round inside the pane. */
function keepInside(event: KeyboardEvent<HTMLElement>): void {
  if (event.key !== 'Tab') return;
  const controls = [...event.currentTarget.querySelectorAll<HTMLElement>(focusable)];
  const [from, to] = event.shiftKey ? [controls[0], controls.at(-1)] : [controls.at(-1), controls[0]];
  if (document.activeElement !== from && document.activeElement !== event.currentTarget) return;
  if (document.activeElement === event.currentTarget && !event.shiftKey) return;
  event.preventDefault();
  to?.focus();
}

/** How much of the window a pane takes, in per cent. */
const paneSizes = { mobile: 45, browser: 95 };

/** Shows at most one of its panes, the one that `main` has asked for last. */
export function SlidingPaneHost({ main, slides, isMobile = false }: SlidingPaneHostProps) {
  const [request, setRequest] = useState<{ targetKey: string; triggerProps: SlideTriggerProps }>();
  const close = () => setRequest(undefined);
  return (
    <>
      {main(setRequest)}
      {slides.map(({ key, title, render }) => (
        <SlidingPane
          key={`sliding-pane-${key}`}
          open={request?.targetKey === key}
          title={title}
          onClose={close}
          closesOnClickAway={false}
          type={isMobile ? 'right' : 'bottom'}
          size={isMobile ? paneSizes.mobile : paneSizes.browser}
        >
          {request?.targetKey === key &&
            render({
              initialValues: request.triggerProps.initialValues as never,
              onCancel: () => {
                request.triggerProps.onCancel?.();
                close();
              },
              onSubmit: values => {
                request.triggerProps.onSubmit?.(values as never);
                close();
              },
            })}
        </SlidingPane>
      ))}
    </>
  );
}
