/** The kinds of steps. The values travel with every step and stand in stored state, so they stay as they are. */
export const StepType = {
  EXECUTE_FLOW: 'execute_flow',
  ACCESSIBILITY_CHECK: 'accessibility-check',
  ASSERTION: 'assertion',
  ASSERT_VARIABLE: 'assert-variable',
  AWAIT_TAB: 'await-tab',
  AWAIT_UPLOAD: 'await-uploads',
  AWAIT_DOWNLOAD: 'await_download',
  CLEAR_COOKIES: 'clear-cookies',
  CLICK: 'click',
  CLICK_HOLD: 'click_hold',
  CONDITIONAL_ELSE: 'conditional_else',
  CONDITIONAL_END: 'conditional_end',
  CREATE_VARIABLE: 'create_variable',
  DATABASE_QUERY: 'database_query',
  DOWNLOAD: 'download',
  DOWNLOAD_PDF: 'download-pdf',
  DOUBLE_CLICK: 'double_click',
  ECHO: 'echo',
  ENTER_AUTH_CODE: 'enter_auth_code',
  ENTER_TEXT: 'enter_text',
  EVALUATE_JS: 'evaluate-js',
  HIDE_KEYBOARD: 'hide_keyboard',
  HOVER: 'hover',
  KEYPRESS: 'keypress',
  OPEN_APP: 'open-app',
  OPEN_EMAIL: 'open-email',
  OPEN_DEEP_LINK: 'deep-link',
  PREPARE_SESSION: 'prepare-session',
  PUSH_FILE: 'push-file',
  NAVIGATE_BACK: 'navigate_back',
  NAVIGATE_HOME: 'navigate_home',
  NAVIGATION: 'navigation',
  RELEASE: 'release',
  REMOVE_COOKIE: 'remove-cookie',
  RIGHT_CLICK: 'right_click',
  SCROLL: 'scroll',
  SELECT: 'select',
  SEND_HTTP_REQUEST: 'send-http-request',
  SET_COOKIE: 'set-cookie',
  SET_FILES: 'set-files',
  SET_ORIENTATION: 'set_orientation',
  SET_VIEWPORT: 'viewport',
  SWITCH_CONTEXT: 'switch-context-to',
  TAP: 'tap',
  VIEWPORT: 'viewport',
  VISIT_URL: 'visit_url',
  WAIT: 'wait',
} as const;
export type StepType = (typeof StepType)[keyof typeof StepType];

/** Step types that stand for structure rather than for something the user did. */
export const UTIL_STEP_TYPES: readonly StepType[] = [StepType.EXECUTE_FLOW];

/** ELSE and END: nothing is done there that could go wrong. */
export const onlyMarksBranch = ({ stepType }: { stepType?: string | undefined }): boolean =>
  stepType === StepType.CONDITIONAL_ELSE || stepType === StepType.CONDITIONAL_END;
