import {
  createContext,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { classNames } from '../../kit/attributes.ts';
import { Floating } from '../../kit/floating.tsx';
import { Icon } from '../../kit/icon.tsx';
import { MenuEntries } from '../../kit/menu.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useTabIndex } from '../row/tab-stops.ts';
import styles from './step-menu.module.css';
import { useStepMenuEntries } from './step-menu-entries.ts';
import type { StepRow } from './step-rows.ts';

export interface StepMenuRequest {
  row: StepRow;
  anchor: RefObject<HTMLElement | null>;
  at?: { x: number; y: number };
  onDescribe: () => void;
  onToggled: (isOpen: boolean) => void;
}

const OpenMenu = createContext<(request?: StepMenuRequest) => void>(() => {});

/** Around the step list: its rows share one menu. */
export function StepMenu({ children }: { children: ReactNode }) {
  const [request, setRequest] = useState<StepMenuRequest>();
  return (
    <OpenMenu value={setRequest}>
      {children}
      {request && <OpenedMenu {...request} onClose={() => setRequest(undefined)} />}
    </OpenMenu>
  );
}

function OpenedMenu({
  anchor,
  at,
  onClose,
  onToggled,
  ...request
}: StepMenuRequest & { onClose: () => void }) {
  const text = useText('trainer');
  const items = useStepMenuEntries(request);
  useEffect(() => {
    onToggled(true);
    return () => onToggled(false);
  }, [onToggled]);
  return (
    <Floating {...{ anchor, at, onClose }} placement={at ? 'bottom-start' : 'bottom-end'}>
      <MenuEntries
        items={items}
        label={text('trainer.step.menu', { step: request.row.humanizedStep.visibleIndex })}
        onLeave={onClose}
        onChosen={() => {
          anchor.current?.querySelector('button')?.focus();
          onClose();
        }}
      />
    </Floating>
  );
}

/** The menu of a row, which its button opens, and a right click anywhere in it. */
export function useStepMenu(row: StepRow, onDescribe: () => void) {
  const openMenu = useContext(OpenMenu);
  const anchor = useRef<HTMLDivElement>(null);
  const [isOpen, setOpen] = useState(false);
  const request = { row, anchor, onDescribe, onToggled: setOpen };
  return {
    row,
    anchor,
    isOpen,
    toggle: () => openMenu(isOpen ? undefined : request),
    openAtPointer: (event: MouseEvent) => {
      // Selected text has a menu of its own, and so has a field.
      if (!anchor.current || String(getSelection())) return;
      event.preventDefault();
      openMenu({ ...request, at: { x: event.clientX, y: event.clientY } });
    },
  };
}

export function OpenStepMenu({ row, anchor, isOpen, toggle }: ReturnType<typeof useStepMenu>) {
  const text = useText('trainer');
  return (
    <div ref={anchor} className={classNames(styles.menu, isOpen && styles.open)}>
      <button
        type="button"
        className={styles.button}
        tabIndex={useTabIndex()}
        aria-haspopup="menu"
        aria-label={text('trainer.step.menu', { step: row.humanizedStep.visibleIndex })}
        aria-expanded={isOpen}
        onClick={toggle}
      >
        <Icon name="moreHoriz" size="sm" ariaLabel="" />
      </button>
    </div>
  );
}
