import type {
  Account,
  AccountQueryResult,
  AccountSubscription,
  ApiKey,
  ApiKeyCreationRequest,
  ApiKeyDetails,
  ApiKeyQueryResult,
  AuthorizationPreflightResult,
  AuthorizationResult,
  BillingDetails,
  ExecutionCreditWeights,
  Quota,
  Reservation,
  SubscriptionUpdate,
  VornPlanQueryResult,
  VornProductQueryResult,
  VornStripeCustomer,
  VornStripeCustomerBillingDetailsUpdate,
  VornStripePriceQueryResult,
  VornStripeProductQueryResult,
  VornStripeSubscription,
  VornStripeSubscriptionUpdateCore,
  VornStripeSubscriptionUpdateOverages,
  ZendeskJwtResponse,
} from '../../models/index.ts';
import { body, del, get, ifMatch, need, page, patch, post, put } from '../operation.ts';
import { resource } from '../resource.ts';

export const { AccessApi, AccessApiFactory, AccessApiFetchParamCreator, AccessApiFp } = resource(
  'AccessApi',
  {
    generateZendeskJwt: get('/access/zendesk/jwt').answers<ZendeskJwtResponse>(),
  },
);

export const { AccountApi, AccountApiFactory, AccountApiFetchParamCreator, AccountApiFp } = resource(
  'AccountApi',
  {
    createAccount: post(
      '/accounts',
      need('organizationId'),
      body<Account>('account'),
      'legacy',
    ).answers<Account>(),
    getAccount: get('/accounts/{id}').answers<Account>(),
    migrateAccountToCore: put(
      '/accounts/{account_id}/migrations/core',
      'trial',
      'trial_start_time',
      'trial_end_time',
      'start_time',
      'end_time',
    ).answers<Account>(),
    queryAccounts: get('/accounts', 'company_id', ...page).answers<AccountQueryResult>(),
    queryPlans: get('/accounts/plans').answers<VornPlanQueryResult>(),
    queryProducts: get('/accounts/products').answers<VornProductQueryResult>(),
    recoverAccount: post('/recover/accounts/{account_id}').answers<Account>(),
    removeAccount: del('/accounts/{id}').response(),
    setBillingDetails: put(
      '/accounts/{account_id}/billing',
      body<BillingDetails>('billingDetails'),
    ).answers<Account>(),
    setCompletedAdditionalTrialInfo: put(
      '/accounts/{account_id}/completedAdditionalTrialInfo',
    ).answers<Account>(),
    setFeatureOverrides: put('/accounts/{account_id}/features', body<Account>('account')).answers<Account>(),
    setPaymentDetails: put(
      '/accounts/{account_id}/payment',
      body<BillingDetails>('billingDetails'),
    ).answers<Account>(),
    setSubscriptionDetails: put(
      '/accounts/{account_id}/subscription',
      body<SubscriptionUpdate>('subscriptionUpdate'),
    ).answers<Account>(),
    unsubscribe: del('/accounts/{account_id}/subscription').answers<Account>(),
    updateAccount: patch('/accounts/{id}', body<Account>('account')).answers<Account>(),
    updateExecutionCreditWeights: put('/accounts/{account_id}/executionCreditWeights').answers<Account>(),
  },
);

export const { ApiKeyApi, ApiKeyApiFactory, ApiKeyApiFetchParamCreator, ApiKeyApiFp } = resource(
  'ApiKeyApi',
  {
    createApiKey: post(
      '/apiKeys',
      body<ApiKeyCreationRequest>('apiKeyCreationRequest'),
      'workspace_id',
    ).answers<ApiKey>(),
    getApiKeyByIdOrSecret: post(
      '/apiKeys/find',
      body<Pick<ApiKey, 'id' | 'secret'>>('apiKeyReference'),
      'workspace_id',
    ).answers<ApiKey>(),
    getApiKeySelf: get('/apiKeys/self', 'workspace_id').answers<ApiKey>(),
    getApiKeySelfDetailed: get('/apiKeys/self/detailed').answers<ApiKeyDetails>(),
    queryApiKeys: get('/apiKeys', need('workspace_id'), 'type', ...page).answers<ApiKeyQueryResult>(),
    removeApiKey: del('/apiKeys/{id}').response(),
    removeExpired: del('/expiredApiKeys').response(),
    updateApiKey: patch('/apiKeys/{id}', body<ApiKey>('apiKey'), ifMatch, 'field_mask').answers<ApiKey>(),
  },
);

export const {
  AuthorizationApi,
  AuthorizationApiFactory,
  AuthorizationApiFetchParamCreator,
  AuthorizationApiFp,
} = resource('AuthorizationApi', {
  getAuthorization: get('/authorization', need('permission'), need('target')).answers<AuthorizationResult>(),
});

export const {
  AuthorizationPreflightApi,
  AuthorizationPreflightApiFactory,
  AuthorizationPreflightApiFetchParamCreator,
  AuthorizationPreflightApiFp,
} = resource('AuthorizationPreflightApi', {
  testRunArtifactsAuthorizationPreflight: get(
    '/authorizationPreflight/testRunArtifacts/{testRunId}',
  ).answers<AuthorizationPreflightResult>(),
});

export const { BillingApi, BillingApiFactory, BillingApiFetchParamCreator, BillingApiFp } = resource(
  'BillingApi',
  {
    getCurrentExecutionCreditWeights: get(
      '/billing/executionCreditWeights',
    ).answers<ExecutionCreditWeights>(),
    queryStripePrices: get(
      '/billing/prices',
      'product_type',
      'active',
      ...page,
    ).answers<VornStripePriceQueryResult>(),
    queryStripeProducts: get(
      '/billing/products',
      'product_type',
      ...page,
    ).answers<VornStripeProductQueryResult>(),
    unsubscribeVornStripeSubscription: del(
      '/billing/{account_id}/subscriptions/{subscription_id}',
      'at_period_end',
      ifMatch,
    ).answers<AccountSubscription>(),
    updateCustomerPaymentDetails: put(
      '/billing/{account_id}/customer',
      body<VornStripeCustomerBillingDetailsUpdate>('billingDetailsUpdate'),
    ).answers<VornStripeCustomer>(),
    updateVornStripeSubscription: put(
      '/billing/{account_id}/subscription',
      body<VornStripeSubscriptionUpdateCore | VornStripeSubscriptionUpdateOverages>('subscriptionUpdate'),
    ).answers<VornStripeSubscription>(),
  },
);

export const { QuotaApi, QuotaApiFactory, QuotaApiFetchParamCreator, QuotaApiFp } = resource('QuotaApi', {
  createReservation: post(
    '/quotas/{workspace_id}/reservations',
    body<Reservation>('reservation'),
  ).answers<Reservation>(),
  getQuota: get('/quotas/{workspace_id}').answers<Quota>(),
  updateQuota: patch('/quotas/{workspace_id}', body<Quota>('quota'), ifMatch).answers<Quota>(),
});
