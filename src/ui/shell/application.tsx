/*
 * Puts the store, the look, the tab tracking, the notices and the router around the routes of
 * Main. A tab change reported below TabTracking is dispatched to the same store that the Provider
 * hands down.
 */
import { Provider } from 'react-redux';
import { BrowserRouter } from 'react-router';
import { trackSegmentEvent } from '../../trainer/store/action.ts';
import type { TrainerStore } from '../../trainer/store/store.ts';
import { NoticeStack } from '../kit/notices.tsx';
import { type TabChange, TabTracking } from '../kit/tab-group.tsx';
import { Main } from './main-routes.tsx';
import { Look } from './theme/look.tsx';

/**
 * The key wins over the label. An index without a header gives an empty object, so the event still
 * goes out, with tab undefined.
 */
const tabSelected = ({ headers, selectedTabIndex, trackingDetails }: TabChange) => {
  const { tabKey, label } = headers[selectedTabIndex] ?? {};
  return trackSegmentEvent('Desktop App Tab Selected', { ...trackingDetails, tab: tabKey ?? label });
};

/** Everything that the screens of a window rely on, around them. */
export function Application({ store }: { store: TrainerStore }) {
  return (
    <Provider store={store as never}>
      <Look>
        <TabTracking value={change => store.dispatch(tabSelected(change))}>
          <NoticeStack>
            <BrowserRouter>
              <Main />
            </BrowserRouter>
          </NoticeStack>
        </TabTracking>
      </Look>
    </Provider>
  );
}
