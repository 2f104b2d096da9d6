import type { User } from '../../../api/models/index.ts';
import type { ActionOf } from '../action.ts';
import { request } from '../background-requests.ts';
import type { Slice } from '../slice.ts';

export interface UserState {
  self?: User;
}

enum UserActionNames {
  RECEIVE_SELF = 'RECEIVE_SELF',
}

export const requestSelf = request('B_REQUEST_SELF');
export const receiveSelf = (user: User) => ({ type: UserActionNames.RECEIVE_SELF, user });

export const user: Slice<UserState> = {
  initial: () => ({}),
  cases: {
    [UserActionNames.RECEIVE_SELF]: (_, action: ActionOf<typeof receiveSelf>) => ({ self: action.user }),
  },
};
