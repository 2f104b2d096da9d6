import { RollbarUtil } from '../../../model/page/index.ts';
import { CoreTrainerApis } from '../../store/apis/standalone-app-apis.ts';
import type { FrameId, TabId } from '../../store/slices/training-context.ts';
import type { RecordTrainedStep } from '../recorder.ts';
import { trainingContext } from '../training-context.ts';

export interface WebNavigationEvent {
  tabId: TabId;
  frameId: FrameId;
  url: string;
  transitionType: string;
  transitionQualifiers: string[];
  /** Of a page that had saved by itself before it was left. */
  savedTo?: string | undefined;
}

/** Addresses that somebody types, and reloads, become steps. */
export class WebNavigationEventHandler {
  readonly name = 'Web Navigation Event Handler';
  private readonly record: RecordTrainedStep;

  constructor(record: RecordTrainedStep) {
    this.record = record;
  }

  register(): void {
    CoreTrainerApis.webNavigation.onCommitted.addListener(this.handle);
    CoreTrainerApis.webNavigation.onHistoryStateUpdated.addListener(this.handle);
  }
  unregister(): void {
    CoreTrainerApis.webNavigation.onCommitted.removeListener(this.handle);
    CoreTrainerApis.webNavigation.onHistoryStateUpdated.removeListener(this.handle);
  }

  readonly handle = (event: WebNavigationEvent): void => {
    const { tabId, frameId, transitionQualifiers } = event;
    if (!trainingContext.isTrackedTab(tabId)) return;
    if (transitionQualifiers.includes('forward_back')) {
      RollbarUtil.info('Detected an unsupported forward_back event during training');
      return;
    }
    const navigation = navigationOf(event);
    if (!navigation) return;
    void this.record({ action: 'record', listener: 'navigation', ...navigation }, { frameId, tabId });
  };
}

function navigationOf({ transitionType, transitionQualifiers, url, savedTo }: WebNavigationEvent) {
  const isTyped =
    transitionType === 'typed' ||
    (transitionType === 'link' && transitionQualifiers.includes('from_address_bar'));
  if (isTyped) return { type: 'typed_url', url };
  return transitionType === 'reload' ? { type: 'reload', savedTo } : undefined;
}
