/** What a deployment may set. Without an error-reporting token nothing is reported. */
interface TrainerConfiguration {
  /** The tenant and the client of the trainer's own log-in. */
  AUTH0_DOMAIN: string;
  AUTH0_CLIENT_ID: string;
  /** Base addresses of the service and of the hosted web application. */
  API_URL: string;
  BASE_URL: string;
  /** Of generated mailbox addresses. */
  EMAIL_DOMAIN: string;
  /** Where browsers find the trainer as an extension. */
  CHROME_STORE_URL: string;
  ALLOW_NESTED_FLOWS: boolean;
  ENABLE_STEP_GENERATION: boolean;
  STORE_LOGGER: boolean;
  API_STEP_ENABLED: boolean;
  ENVIRONMENT: string;
  ROLLBAR_ENABLED: boolean;
  ROLLBAR_TOKEN: string;
}

export const trainerConfiguration: TrainerConfiguration = {
  AUTH0_DOMAIN: '',
  AUTH0_CLIENT_ID: '',
  API_URL: '',
  BASE_URL: '',
  EMAIL_DOMAIN: '',
  CHROME_STORE_URL: '',
  ALLOW_NESTED_FLOWS: false,
  ENABLE_STEP_GENERATION: false,
  STORE_LOGGER: true,
  API_STEP_ENABLED: true,
  ENVIRONMENT: 'dev',
  ROLLBAR_ENABLED: true,
  ROLLBAR_TOKEN: '',
};

/** Once, when the process starts. */
export function configureTrainer(deployment: Partial<TrainerConfiguration>): void {
  Object.assign(trainerConfiguration, deployment);
}
