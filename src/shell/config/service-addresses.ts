/**
 * Where the service answers. `npm start` sets every variable to the local service's addresses; for a hosted
 * service it is enough to set the first three, since the others have a usual place below them.
 */
const variables = {
  api: 'VORN_API_URL',
  identity: 'VORN_IDENTITY_URL',
  webApplication: 'VORN_WEB_APP_URL',
  /** The page on which new users take the guided tour. */
  walkthrough: 'VORN_WALKTHROUGH_URL',
  clientId: 'VORN_CLIENT_ID',
  staticFiles: 'VORN_STATIC_URL',
  updates: 'VORN_UPDATES_URL',
  /** Of the local service alone: with it the application shows whose log-ins it begins. */
  logInKey: 'VORN_LOG_IN_KEY',
} as const;

export type ServiceAddresses = Record<keyof typeof variables, string>;

/** The client identifier under which the identity provider knows the desktop application. */
export const AUTH0_CLIENT_ID = 'Kq2WnR7tYp4XcJ9hGz3UaLs6VbE1Mf8D';

export function serviceAddresses(environment: NodeJS.ProcessEnv): ServiceAddresses {
  const given = (name: keyof typeof variables) => environment[variables[name]]?.replace(/\/+$/, '');
  // Names of this domain reach nobody: without addresses the application has no service, not a stranger's.
  const webApplication = given('webApplication') || 'https://app.vorn.example';
  const staticFiles = given('staticFiles') || `${webApplication}/static`;
  return {
    api: given('api') || 'https://api.vorn.example',
    identity: given('identity') || 'https://login.vorn.example',
    webApplication,
    walkthrough: given('walkthrough') || `${webApplication}/walkthrough`,
    clientId: given('clientId') || AUTH0_CLIENT_ID,
    staticFiles,
    updates: given('updates') || `${staticFiles}/updates`,
    logInKey: given('logInKey') || '',
  };
}

/** The variables that lead the application to the addresses which a running service has told. */
export function addressVariables(addresses: ServiceAddresses): Record<string, string> {
  return Object.fromEntries(
    Object.entries(variables).map(([name, variable]) => [
      variable,
      addresses[name as keyof ServiceAddresses],
    ]),
  );
}
