import type { User } from '../../api/models/index.ts';

/** The fields of the service's account record that the in-app guides are told. */
interface GuideAccount {
  id?: string | null | undefined;
  created_time?: unknown;
  name?: string | null | undefined;
  vorn_plan_type?: string | null | undefined;
}

/** Who sees the in-app guides, and in which workspace. */
export function generatePendoIdentity(
  user: Partial<User> | undefined,
  locale: string | undefined,
  appEnvironment: string,
  appVersion: string,
  account: GuideAccount | undefined,
  workspaceId: string | undefined,
) {
  return {
    visitor: {
      id: user?.id ?? 'unknown',
      email: user?.email ?? 'unknown',
      full_name: user?.name ?? 'unknown',
      appEnvironment,
      appVersion,
      locale: locale ?? 'unknown',
    },
    account: {
      id: account?.id ?? 'unknown',
      creationDate: account?.created_time,
      is_paying: account?.vorn_plan_type !== 'trial',
      name: account?.name ?? 'unknown',
      plan: account?.vorn_plan_type ?? 'unknown',
      workspaceId,
    },
  };
}
export type GuideIdentity = ReturnType<typeof generatePendoIdentity>;
