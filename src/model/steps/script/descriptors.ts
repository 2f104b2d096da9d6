import type {
  EmailConfiguration,
  EmailSelector,
  FindElementDescriptor,
  InlineSnippetDescriptor,
  MobileFindDescriptor,
  PropertyPreferences,
  ReusableSnippetDescriptor,
  TabSelector,
} from '../../page/index.ts';
import type { VornAction } from './action.ts';
import type { ConditionDescriptor } from './condition-action.ts';
import type { EntryArgs } from './entry-args.ts';
import type { ExtractDescriptor } from './extract-action.ts';
import type { JavaScriptActionDescriptor } from './javascript-action.ts';
import type { KeyPress } from './key-press.ts';
import type {
  CreateVariableMobileDescriptor,
  EnterTextDescriptor,
  MobileStepDescriptor,
  OpenLinkDescriptor,
  PackageDescriptor,
  PushFileDescriptor,
  ScrollStepDescriptor,
  SetOrientationDescriptor,
  TapDescriptor,
  UninstallAppDescriptor,
} from './mobile-descriptors.ts';
import type { HoldArgs, ReleaseArgs } from './pointer-steps.ts';
import type { PressArgs } from './press-args.ts';
import type {
  CountDescriptor,
  GetCurrentLocationDescriptor,
  GetVariableDescriptor,
  GetViewportDescriptor,
} from './value-actions.ts';
import type { ObservationScope, OnFailure, VariableGenerator } from './vocabulary.ts';

/** From the descriptors inside a step's descriptor, by identity, to the actions that gave them. */
export type DescriptorToActionMap = Map<object, VornAction>;

/** What runs a step. `StepDescriptors` holds the record of every kind. */
export interface StepDescriptor {
  actionCode?: string;
  find?: object;
  descriptorToActionMap?: DescriptorToActionMap;
}

/** A step whose verb is not known: the call as it was read. */
export interface UnknownStepDescriptor extends StepDescriptor {
  args: unknown[];
  actions: VornAction[];
}

export interface ElementStepDescriptor extends StepDescriptor {
  find: FindElementDescriptor;
  descriptorToActionMap: DescriptorToActionMap;
}

export interface PressDescriptor extends ElementStepDescriptor, PressArgs {}

export interface ClickAndHoldDescriptor extends ElementStepDescriptor, HoldArgs {
  /** The drag is simulated with the page's own drag events. */
  isHtml5: boolean;
}

export interface ReleaseDescriptor extends ElementStepDescriptor, ReleaseArgs {}

export interface SendKeysDescriptor extends ElementStepDescriptor {
  keys: KeyPress[];
}

/** The option to choose, by the first of its members that is set; -1 as `index` clears the selection. */
export interface SelectOptions {
  /** Counted from 0. */
  index?: number;
  value?: string;
  text?: string;
  /** Counted from 1. */
  position?: number | string;
  /** The list was opened with a press, of which what lies around it has heard. */
  isPressed?: boolean;
  selector_type?: string;
  uuid?: string;
}

export interface SelectDescriptor extends ElementStepDescriptor {
  selectOptions: SelectOptions;
  selectOptionType: 'exact' | 'any';
}

/** What is known of a file, its name among it. */
export interface FileRecord {
  id?: string;
  name?: string;
  size?: number;
  type?: string;
  [attribute: string]: string | number | undefined;
}

export interface SetFilesDescriptor extends ElementStepDescriptor {
  files: FileRecord[];
}

export interface EnterTextOnPageDescriptor extends ElementStepDescriptor, EntryArgs {
  /** May hold template expressions; a reference alone stands for a variable. */
  text: string;
}

export interface OpenEmailDescriptor extends StepDescriptor {
  /** The identifier that the tab with the e-mail gets. */
  tab: string | undefined;
  selector: EmailSelector;
  configuration?: EmailConfiguration;
  findType: 'FindEmail';
}

/** "root" is the page's top frame, "initial" the session's first tab. */
export type SwitchTarget = { frame: 'root' | FindElementDescriptor } | { tab: 'initial' | TabSelector };

export interface SwitchContextDescriptor extends StepDescriptor {
  switch: SwitchTarget;
  find?: FindElementDescriptor;
}

export interface AccessibilityCheckConfig {
  tags?: string[];
  rules?: string[];
  disabledRules?: string[];
  failOn?: { severity?: string };
  bypassCors?: boolean;
  runInMainFrame?: boolean;
  disabledRulesOnIframes?: string[];
}

/** Without a find the whole frame is checked. */
export interface AccessibilityCheckDescriptor extends StepDescriptor {
  checkConfig?: AccessibilityCheckConfig;
  find?: FindElementDescriptor;
}

/** Where the value that a condition judges comes from. */
type ValueSourceDescriptor =
  | FindElementDescriptor
  | MobileFindDescriptor
  | GetCurrentLocationDescriptor
  | GetVariableDescriptor
  | GetViewportDescriptor;

/** The value is found, then narrowed by the extraction or the count, then judged by the condition. */
export interface ValueCheckDescriptor extends StepDescriptor {
  find: ValueSourceDescriptor;
  extractDescriptor?: ExtractDescriptor;
  countDescriptor?: CountDescriptor;
  conditionDescriptor: ConditionDescriptor;
  descriptorToActionMap: DescriptorToActionMap;
}

export interface AssertDescriptor extends ValueCheckDescriptor {
  onFailure: OnFailure;
  observationScope?: ObservationScope;
}

/** A condition is the check of a value, or a snippet whose result has to count as true. */
export type ConditionalDescriptor = ValueCheckDescriptor | ConditionalSnippetDescriptor;

interface ConditionalSnippetDescriptor extends StepDescriptor {
  javaScript: JavaScriptActionDescriptor;
  descriptorToActionMap: DescriptorToActionMap;
}

export interface WaitDescriptor extends StepDescriptor {
  milliseconds: number;
}

export interface VisitUrlDescriptor extends StepDescriptor {
  /** May hold variable references; the address they give is checked again when the step runs. */
  url: string;
}

export interface Navigation {
  navigation: string;
  /** Where the page had saved by then what was changed before. */
  savedTo?: string;
}

export type NavigateDescriptor = StepDescriptor & Navigation;

export interface ViewportSize {
  width?: number;
  height?: number;
}

export interface SetViewportDescriptor extends StepDescriptor {
  size: ViewportSize | undefined;
}

export interface EchoDescriptor extends StepDescriptor {
  value: string;
}

export interface CookieOptions {
  domain?: string;
  path?: string;
  expires?: number;
  httpOnly?: boolean;
  secure?: boolean;
  sameSite?: string;
  url?: string;
}

export interface SetCookieDescriptor extends StepDescriptor {
  name: string;
  value: string;
  options: CookieOptions;
}

export interface RemoveCookieDescriptor extends StepDescriptor {
  name: string;
}

export interface AwaitedTab extends TabSelector {
  configuration?: { propertyPreferences?: PropertyPreferences };
}

export interface AwaitTabDescriptor extends StepDescriptor {
  tab: AwaitedTab;
}

export interface DownloadCheckDescriptor extends StepDescriptor {
  /** The tab that shows the PDF; absent for a file that is downloaded. */
  pdfUUID?: string;
  /** What the file has to be: its name, type and size by the names of its attributes. */
  fileAttributes: Record<string, string | number>;
}

/** How the value of a created variable is made. */
export interface GeneratorDescriptor {
  type: VariableGenerator;
  pattern?: string;
  attribute?: string;
  javaScript?: JavaScriptActionDescriptor['javaScript'];
}

export interface CreateVariableDescriptor extends StepDescriptor {
  name: string;
  generator: GeneratorDescriptor;
  /** The element, or the cookie, that the value is taken from. */
  find?: FindElementDescriptor;
  extractDescriptor?: ExtractDescriptor;
}

export interface EvaluateFlowDescriptor extends StepDescriptor {
  descriptor: Record<string, unknown>;
  config?: Record<string, unknown>;
}

export interface ResponseAssertion {
  source?: string;
  target?: string;
  assertion: string;
  value?: unknown;
}

export interface OutputVariable {
  name: string;
  source?: string;
  target?: string;
}

/** A request or query with what is asserted on its result and taken from it. */
export interface RequestRecord extends StepDescriptor {
  assertions?: ResponseAssertion[];
  variables?: OutputVariable[];
  options?: { onFailure?: OnFailure; [option: string]: unknown };
  [member: string]: unknown;
}

/** What is asked of a database: a snippet of SQL. */
export interface DatabaseQueryRecord extends RequestRecord {
  snippet?: InlineSnippetDescriptor | ReusableSnippetDescriptor;
}

export interface HttpRequest {
  url?: string;
  method?: string;
  headers?: { name: string; value: string }[];
  body?: string;
  authorization?: { type: string; properties: Record<string, string> };
}

export interface HttpRequestRecord extends RequestRecord, HttpRequest {}

/** The descriptor of every kind of step, by the action code that the step reports (`getActionCode`). */
export interface StepDescriptors {
  click: PressDescriptor;
  double_click: PressDescriptor;
  hover: PressDescriptor;
  right_click: PressDescriptor;
  enter_auth_code: ElementStepDescriptor;
  click_and_hold: ClickAndHoldDescriptor;
  release: ReleaseDescriptor;
  send_keys: SendKeysDescriptor;
  select: SelectDescriptor;
  set_files: SetFilesDescriptor;
  enter_text_on_page: EnterTextOnPageDescriptor;
  open_email: OpenEmailDescriptor;
  switch_context_to: SwitchContextDescriptor;
  accessibility_check: AccessibilityCheckDescriptor;

  assert: AssertDescriptor;
  conditional_if: ConditionalDescriptor;
  conditional_else_if: ConditionalDescriptor;
  conditional_else: StepDescriptor;
  conditional_end: StepDescriptor;

  wait: WaitDescriptor;
  visit_url: VisitUrlDescriptor;
  navigate: NavigateDescriptor;
  set_viewport: SetViewportDescriptor;
  echo: EchoDescriptor;
  set_cookie: SetCookieDescriptor;
  remove_cookie: RemoveCookieDescriptor;
  clear_cookies: StepDescriptor;
  await_tab: AwaitTabDescriptor;
  await_uploads: StepDescriptor;
  check_download: DownloadCheckDescriptor;

  create_variable: CreateVariableDescriptor;
  evaluate_js: JavaScriptActionDescriptor;
  evaluate_flow: EvaluateFlowDescriptor;
  database_query: DatabaseQueryRecord;
  send_http_request: HttpRequestRecord;

  tap: TapDescriptor;
  enter_text: EnterTextDescriptor;
  scroll: ScrollStepDescriptor;
  set_orientation: SetOrientationDescriptor;
  navigate_back: MobileStepDescriptor;
  navigate_home: MobileStepDescriptor;
  hide_keyboard: MobileStepDescriptor;
  PushFile: PushFileDescriptor;
  installApp: PackageDescriptor;
  uninstallApp: UninstallAppDescriptor;
  prepareSession: MobileStepDescriptor;
  openLink: OpenLinkDescriptor;
  OpenApp: PackageDescriptor;
  create_variable_mobile: CreateVariableMobileDescriptor;
}
