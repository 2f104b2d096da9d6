import type { Plan } from '../../../../api/models/index.ts';
import type { ItemDefinition } from '../../../../api-tests/document/request-steps.ts';
import type { ApiTestFormValues } from '../../../../api-tests/document/types.ts';
import type { ApiTestEditorWindow } from '../../../../api-tests/editor-window/contract.ts';
import type { SuppliedVariables } from '../../../../api-tests/saving/load-test.ts';

/** What both kinds of editor window hand to the editor. */
export interface EditorProperties {
  initialValues: ApiTestFormValues;
  editorWindow: ApiTestEditorWindow;
  workspaceId: string;
  initialBranch: string;
  suppliedVariables: SuppliedVariables;
  /** The test as another branch has it; a new test is on none. */
  loadFromBranch?: (branchName: string) => Promise<ApiTestFormValues>;
  planForNewTest?: Plan | undefined;
  /** The user's words, and what makes steps of them. */
  generation?: { intent: string; generate: (intent: string) => Promise<{ steps: ItemDefinition[] }> };
}
