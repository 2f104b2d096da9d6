import type { FindOptions, TabSelector } from '../../../model/page/index.ts';
import type { AnyFind, ReleaseArgs, TrainerStep } from '../../../model/steps/index.ts';
import type { KeyPress } from '../../../model/steps/script/index.ts';
import type { SelectorSearchResult } from '../../../trainer/store/find-configuration/search-result.ts';
import type { VariableRecord } from '../../../trainer/store/slices/variables.ts';

/** A step as forms read and change it: its kind says which of these it has. */
export interface EditedStep extends TrainerStep {
  findDescriptor?: AnyFind;
  findOptions?: FindOptions | undefined;
  selectorSearchResult?: SelectorSearchResult | undefined;
  /** With what the user has said of the tab. */
  tabSelector?: (TabSelector & { configuration?: object }) | undefined;
  assertionTarget?: string;
  inputValue?: string;
  keyInfoArray?: KeyPress[];
  variable?: VariableRecord | undefined;
  isHtml5?: boolean;
  releaseArgs?: ReleaseArgs;
  place?: ReleaseArgs['place'];
  tagName?: string;
}
