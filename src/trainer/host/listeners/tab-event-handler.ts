import type { GetState } from '../../store/action.ts';
import { CoreTrainerApis } from '../../store/apis/standalone-app-apis.ts';
import type { TabId, TabInfo } from '../../store/slices/training-context.ts';
import type { TrainingContext } from '../training-context.ts';

/** The tab that the user brings to the front becomes the session's active tab. */
export class TabEventHandler {
  readonly name = 'Tab Event Handler';
  readonly trainingContext: TrainingContext;
  readonly getState: GetState;
  registered = false;

  constructor(trainingContext: TrainingContext, getState: GetState) {
    this.trainingContext = trainingContext;
    this.getState = getState;
    CoreTrainerApis.tabs.onActivated.addListener(({ tabId }: { tabId: TabId }) => {
      if (this.registered) this.trainingContext.setActiveTab(tabId);
    });
    this.register();
  }

  register(): void {
    this.registered = true;
  }
  unregister(): void {
    this.registered = false;
  }
}

/** Tabs that open beside the session's own may have to join it. */
export class SecondaryTabEventHandler {
  readonly name = 'Secondary Tab Event Handler';

  constructor(trainingContext: TrainingContext) {
    CoreTrainerApis.tabs.onUpdated.addListener((_tabId: TabId, _change: object, tab: TabInfo) =>
      trainingContext.trackSecondaryTab(tab),
    );
  }
}
