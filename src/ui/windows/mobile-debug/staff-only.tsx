import type { ReactNode } from 'react';
import type { User } from '../../../api/models/index.ts';
import { getApiWrapper, useWrappedApiCall } from '../../shell/api-wrapper.ts';

type Person = Pick<User, 'email' | 'email_verified'>;

/** Anybody may claim an address: only one that is verified counts. */
export const isStaffUser = ({ email, email_verified }: Person, staffEmailDomain: string): boolean =>
  email_verified === true && (email ?? '').endsWith(`@${staffEmailDomain}`);

/** For the people who build vorn; nothing for everybody else. */
export function StaffOnly({ children }: { children: ReactNode }) {
  const isStaff = useWrappedApiCall(async () => {
    const { users } = await getApiWrapper();
    return async (staffEmailDomain: string) => isStaffUser(await users.getSelf(), staffEmailDomain);
  });
  const { value } = isStaff(window.__vorn_envConfig.staffEmailDomain);
  return value ? children : null;
}
