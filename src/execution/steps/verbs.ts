import type { StepDescriptors } from '../../model/steps/script/index.ts';
import type { Verb } from '../step-run.ts';

/** Steps of mobile apps, which no browser runs. */
type MobileCode =
  | 'tap'
  | 'enter_text'
  | 'scroll'
  | 'set_orientation'
  | 'navigate_back'
  | 'navigate_home'
  | 'hide_keyboard'
  | 'PushFile'
  | 'installApp'
  | 'uninstallApp'
  | 'prepareSession'
  | 'openLink'
  | 'OpenApp'
  | 'create_variable_mobile';

export type WebCode = Exclude<keyof StepDescriptors, MobileCode>;

/** What runs the steps of some action codes. */
export type Verbs<Code extends WebCode> = { [Each in Code]: Verb<StepDescriptors[Each]> };
