import type {
  AriaAttributes,
  CSSProperties,
  HTMLAttributes,
  ImgHTMLAttributes,
  MouseEvent,
  ReactElement,
  ReactNode,
  Ref,
} from 'react';
import type { UseFieldArrayReturn, UseFormReturn } from 'react-hook-form';
import type { To } from 'react-router';
import type { IconName } from './icons.ts';

/** What the kit's widgets take. Each widget stands in a file of its name: `PrimaryButton` in `buttons.tsx`. */

export type Placement =
  'top' | 'bottom' | 'left' | 'right' | 'bottom-start' | 'bottom-end' | 'top-start' | 'top-end';
export type Size = 'xs' | 'sm' | 'md' | 'lg';
type ColorRole = 'primary' | 'secondary' | 'success' | 'warning' | 'error' | 'neutral';

/** Outer and inner space, in pixels or as CSS. */
export type Spacing = Pick<
  CSSProperties,
  | 'margin'
  | 'marginLeft'
  | 'marginRight'
  | 'marginTop'
  | 'marginBottom'
  | 'padding'
  | 'paddingLeft'
  | 'paddingRight'
  | 'paddingTop'
  | 'paddingBottom'
>;

export interface IconProps extends Spacing {
  name: IconName | (string & {});
  /** Without a label the name is read out; an empty one hides the icon from screen readers. */
  ariaLabel?: string;
  dataTestId?: string;
  iconClassName?: string;
  size?: Size;
  spin?: boolean;
  onClick?: (event: MouseEvent) => void;
  tooltip?: ReactNode;
  tooltipPlacement?: Placement;
  ref?: Ref<SVGSVGElement>;
}

export interface BaseButtonProps extends Spacing, AriaAttributes {
  label?: ReactNode;
  variant?: 'contained' | 'outlined' | 'text';
  color?: ColorRole;
  size?: 'small' | 'medium' | 'large';
  startIcon?: IconProps['name'];
  endIcon?: IconProps['name'];
  onClick?: (event: MouseEvent<HTMLElement>) => void;
  onMouseDown?: (event: MouseEvent<HTMLElement>) => void;
  disabled?: boolean;
  /** A route of the window, or with `externalLink` an address that opens in the system's browser. */
  linkTo?: To;
  externalLink?: boolean;
  state?: unknown;
  fullWidth?: boolean;
  overflowDisabled?: boolean;
  tooltip?: ReactNode;
  tooltipPlacement?: Placement;
  ariaLabel?: string;
  /** {testid: "save"} becomes the attribute data-testid="save". */
  data?: Record<string, string | number | boolean>;
  action?: Ref<HTMLElement>;
  className?: string;
  id?: string;
  name?: string;
  type?: 'button' | 'submit' | 'reset';
  value?: string;
  ref?: Ref<HTMLElement>;
}

/** An icon alone; its label is what screen readers say, and the tooltip where none is given. */
export interface IconButtonProps extends Omit<BaseButtonProps, 'label' | 'size' | 'startIcon' | 'endIcon'> {
  iconName: IconProps['name'];
  label?: string;
  size?: Size;
  /** A switch that is on. */
  pressed?: boolean;
}

interface SplitButtonOption {
  key: string;
  label: ReactNode;
  onClick?: () => void;
  disabled?: boolean;
  linkTo?: To;
}

export interface SplitButtonProps {
  label: ReactNode;
  defaultOnClick?: () => void;
  defaultLinkTo?: To;
  options: SplitButtonOption[];
  popperPlacement?: Placement;
  color?: ColorRole;
  variant?: BaseButtonProps['variant'];
  size?: BaseButtonProps['size'];
  disabled?: boolean;
  tooltip?: ReactNode;
  tooltipPlacement?: Placement;
  className?: string;
  /** Attributes of the main button. */
  data?: BaseButtonProps['data'];
  ref?: Ref<HTMLDivElement>;
}

export interface LoadingProps {
  variant?: 'bouncy' | 'ai';
  message?: ReactNode;
  isFullScreen?: boolean;
  isInline?: boolean;
}

export interface ModalDialogProps {
  open: boolean;
  title?: ReactNode;
  subtitle?: ReactNode;
  children?: ReactNode;
  actions?: ReactNode;
  onClose?: () => void;
  fixedHeight?: boolean;
  fullWidth?: boolean;
  maxWidth?: 'xs' | 'sm' | 'md' | 'lg' | 'xl' | false;
  ariaLabel?: string;
  className?: string;
  closeButtonClassName?: string;
  disableScrollLock?: boolean;
  /** In milliseconds. */
  transitionDuration?: number;
}

export interface TabHeader {
  label: ReactNode;
  tabKey?: string;
  disabled?: boolean;
  selected?: boolean;
}

export interface TabGroupProps {
  headers: (string | TabHeader)[];
  /** One panel for each header. */
  children: ReactNode;
  tabVariant?: 'standard' | 'pill' | 'chip' | 'radio';
  headerVariant?: 'standard' | 'scrollable' | 'fullWidth';
  orientation?: 'horizontal' | 'vertical';
  scrollButtons?: boolean | 'auto';
  showDivider?: boolean;
  renderHiddenTabs?: boolean;
  selectedTabIndexExternal?: number;
  setSelectedTabIndexExternal?: (index: number) => void;
  trackingDetails?: Record<string, unknown>;
  contentRight?: ReactNode;
  contentRightClassName?: string;
  className?: string;
  tabPanelClassName?: string;
  ariaLabel?: string;
}

export interface ToggleSwitchProps {
  label?: ReactNode;
  checked?: boolean;
  initialToggleState?: boolean;
  onChange?: (on: boolean) => void;
  color?: ColorRole;
  type?: string;
  name?: string;
  value?: string;
  disabled?: boolean;
  ariaLabel?: string;
  className?: string;
}

export interface TagChipProps {
  label: string;
  icon?: IconProps['name'];
  iconTooltip?: string;
  avatar?: { name: string; picture?: string };
  color?: ColorRole;
  size?: 'small' | 'medium';
  variant?: 'filled' | 'outlined';
  disabled?: boolean;
  clickable?: boolean;
  onClick?: (event: MouseEvent) => void;
  onDelete?: () => void;
  ariaLabel?: string;
  className?: string;
}

export interface AlertBannerProps extends Omit<HTMLAttributes<HTMLDivElement>, 'color'> {
  children?: ReactNode;
  alertTitle?: ReactNode;
  icon?: ReactElement;
  action?: ReactElement;
  onClose?: () => void;
  color?: 'primary' | 'success' | 'warning' | 'error' | 'neutral';
  variant?: 'filled' | 'outlined';
  narrow?: boolean;
  isFixed?: boolean;
}

export interface EmptyStatePanelProps {
  title: ReactNode;
  description?: ReactNode;
  imageProps?: ImgHTMLAttributes<HTMLImageElement>;
  /** A drawing in place of an image file. */
  illustration?: ReactNode;
  primaryAction?: ReactNode;
  secondaryAction?: ReactNode;
  footer?: ReactNode;
  customClassName?: string;
}

/** One entry of a `DropupAwareDropdown`, a dividing line, or a heading over a group. */
export type DropdownItem =
  | {
      key: string;
      label: ReactNode;
      icon?: IconProps['name'];
      /** What the entry does, where its label does not say it. */
      hint?: ReactNode;
      shortcut?: string;
      onClick?: () => void;
      disabled?: boolean;
      /** A choice that is on; the menu shows a check mark. */
      checked?: boolean;
      tooltip?: ReactNode;
      danger?: boolean;
      data?: BaseButtonProps['data'];
    }
  | { key: string; divider: true }
  | { key: string; heading: ReactNode };

export interface DropupAwareDropdownProps {
  /** Height of the trainer window, `mainUI.trainerHeight`. */
  trainerHeight: number;
  /** The button that opens the menu. */
  toggle: ReactElement;
  /** Entries, or `children` for a menu with content of its own. */
  items?: DropdownItem[];
  /** What stands above the entries. */
  head?: ReactNode;
  children?: ReactNode | ((close: () => void) => ReactNode);
  id?: string;
  ariaLabel?: string;
  alignRight?: boolean;
  disabled?: boolean;
  onToggle?: (open: boolean) => void;
  className?: string;
  menuClassName?: string;
}

export interface SlidingPaneProps {
  open: boolean;
  title: ReactNode;
  onClose: () => void;
  children?: ReactNode;
  /** Per cent of the window's height or width. */
  size: number;
  type: 'bottom' | 'right';
  zIndex?: number;
  /** False for a form, which a click beside it must not throw away. */
  closesOnClickAway?: boolean;
}

/** Each pane has values of its own. */
export interface SlideTriggerProps {
  initialValues?: unknown;
  onCancel?: () => void;
  onSubmit?: (values: never) => void;
}

export interface SlideProps {
  initialValues: never;
  onCancel: () => void;
  onSubmit: (values: unknown) => void;
}

export interface SlidingPaneHostProps {
  main: (trigger: (request: { targetKey: string; triggerProps: SlideTriggerProps }) => void) => ReactNode;
  slides: { key: string; title: ReactNode; render: (props: SlideProps) => ReactNode }[];
  isMobile?: boolean;
}

export interface PairedSubmitButtonsProps {
  handleSubmit?: (event: MouseEvent<HTMLElement>) => void;
  /** Without it there is nothing to go back to, and only one button. */
  handleCancel?: ((event: MouseEvent<HTMLElement>) => void) | undefined;
  disabled?: boolean;
  /** Something is still to be filled in: the button looks disabled, and a press on it says what. */
  incomplete?: boolean;
  cancelText?: ReactNode;
  saveComponent?: ReactNode;
  saveTestId?: string;
  cancelTestId?: string;
  rowClass?: string;
}

/**
 * A field of the enclosing form (`FormProvider` of react-hook-form). What is not listed goes to the control:
 * placeholder, disabled, min, data-testid.
 */
export interface FormFieldProps {
  name: string;
  label?: ReactNode;
  /** A plain input without it. */
  _component?: 'array' | 'select' | 'checkbox' | 'radio' | 'textarea' | (string & {});
  type?: string;
  value?: unknown;
  data?: SelectOption<unknown>[];
  children?: ReactNode;
  autoFocus?: boolean;
  _render?: (operations: UseFieldArrayReturn & { form: UseFormReturn }) => ReactNode;
  _handleChange?: (name: string, value: never) => void;
  _handleBlur?: (name: string) => void;
  _handleValidateForm?: (name: string, value: never) => void;
  _className?: string;
  _controlId?: string;
  _hideErrorMessage?: boolean;
  _autosize?: boolean;
  [control: string]: unknown;
}

export interface SelectOption<Value = string> {
  value: Value;
  label: string;
  disabled?: boolean;
  [more: string]: unknown;
}

export type ConversationalPart =
  | { type: 'fixed'; value: ReactNode; classes?: string }
  | { type: 'input'; name: string; ariaLabel?: string; inputType?: string }
  | {
      type: 'select';
      name: string;
      options: SelectOption[];
      ariaLabel?: string;
      handleChange?: (name: string, option: SelectOption) => void;
    }
  | { type: 'custom'; component: ReactNode; classes?: string };
