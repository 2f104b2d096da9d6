/*
 * Gives access to the service's resources through one object. Constructing it turns the options
 * into a configuration and a retrying fetch function, and hands both to every factory in the
 * registry. The subclass then adds further names for some of the resources.
 */
import type { Configuration, Fetch, Headers } from './configuration.ts';
import { withSystemCodes } from './platform-fetch.ts';
import { resources } from './registry.ts';
import { RetryHelper } from './retry.ts';

type ApiAuthType = 'public' | 'api_key' | 'id_token';

export interface VornApiWrapperOptions {
  authType: ApiAuthType;
  apiBaseUrl?: string | undefined;
  /** An API key or an identity token, as `authType` says. Without one, requests carry no credentials. */
  authToken?: string | undefined;
  userAgent?: string | undefined;
  maxTryCount?: number | undefined;
  debugLogging?: boolean | undefined;
  retryBackoffStepMillis?: number | undefined;
  /** Sends the requests; the main process gives one that heeds its proxy and certificate settings. */
  fetch?: Fetch | undefined;
}

/**
 * Derived from the registry, so a resource added there appears here with its type.
 */
type Resources = { readonly [K in keyof typeof resources]: ReturnType<(typeof resources)[K]> };

/** Every resource of the service, bound to one configuration and one fetch function. */
type AbstractVornApiWrapper = Resources & {
  readonly apiConfig: Configuration;
  readonly wrappedFetch: Fetch;
};
/**
 * The properties are assigned in a loop, which TypeScript cannot follow; the cast at the end
 * declares them.
 */
const AbstractVornApiWrapper = class {
  constructor(
    readonly apiConfig: Configuration,
    readonly wrappedFetch: Fetch,
  ) {
    for (const [name, factory] of Object.entries(resources)) {
      Object.assign(this, { [name]: factory(apiConfig, wrappedFetch, apiConfig.basePath) });
    }
  }
} as new (
  apiConfig: Configuration,
  wrappedFetch: Fetch,
) => AbstractVornApiWrapper;

/** The service's REST API: `new VornApiWrapper(options).flows.createFlow(flow, branch)`. */
export class VornApiWrapper extends AbstractVornApiWrapper {
  /**
   * Field initialisers run after `super` returns, when the resources are already in place. Each
   * alias is the same object as the resource it names.
   */
  readonly integrations = this.workspaceIntegrations;
  readonly oauth = this.oauthTokens;
  readonly plans = this.schedules;
  readonly workspaces = this.organizations;
  readonly branches = this.branchs;
  readonly credentials = this.credentialss;
  readonly access = this.accesss;

  constructor(options: VornApiWrapperOptions) {
    // Both helpers are static because `this` cannot be used before `super` has returned.
    super(VornApiWrapper.createSwaggerConfig(options), VornApiWrapper.createWrappedFetch(options));
  }

  static createSwaggerConfig({ authType, authToken, apiBaseUrl }: VornApiWrapperOptions): Configuration {
    const basePath = apiBaseUrl;
    switch (authType) {
      case 'public':
        return { basePath };
      case 'api_key':
        // Sent as a user name and password, with `key` as the fixed user. An empty token counts as
        // none.
        return authToken ? { username: 'key', password: authToken, basePath } : { basePath };
      case 'id_token':
        // The scheme is part of the value here.
        return authToken ? { apiKey: `Bearer ${authToken}`, basePath } : { basePath };
      default:
        throw new Error(`Unsupported API auth type [${authType}]`);
    }
  }

  static createWrappedFetch(options: VornApiWrapperOptions): Fetch {
    const { userAgent, maxTryCount, debugLogging, retryBackoffStepMillis, fetch } = options;
    const extraHeaders: Headers = userAgent ? { 'user-agent': userAgent } : {};
    const sender = fetch && withSystemCodes(fetch);
    // The method is handed over without its instance, so it must not depend on a `this` supplied
    // by its caller.
    return new RetryHelper(extraHeaders, maxTryCount, debugLogging, retryBackoffStepMillis, sender)
      .wrappedFetchWithRetry;
  }
}
