import { Provider } from 'react-redux';
import { BrowserRouter } from 'react-router';
import type { TrainerStore } from '../../trainer/store/store.ts';
import { NoticeStack } from '../kit/notices.tsx';
import { Main } from './main-routes.tsx';
import { Look } from './theme/look.tsx';

/** Everything that the screens of a window rely on, around them. */
export function Application({ store }: { store: TrainerStore }) {
  return (
    <Provider store={store as never}>
      <Look>
        <NoticeStack>
          <BrowserRouter>
            <Main />
          </BrowserRouter>
        </NoticeStack>
      </Look>
    </Provider>
  );
}
