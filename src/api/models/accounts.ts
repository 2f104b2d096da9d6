/*
 * Describes the data exchanged about accounts, their subscriptions and billing, and their usage
 * limits. Each description is a runtime const built from the helpers in define.ts, and a type of
 * the same name is derived from it with ValueOf, so the const is the single place to edit. Small
 * models nest into larger ones: weights, addons and payment customers gather under
 * AccountSubscription, while limits and allocations gather under Quota. The consts are evaluated
 * in order as the module loads, so a model passed to one() or listOf() has to be declared above
 * its user.
 */
import {
  answer,
  enumeration,
  flag,
  freeForm,
  listOf,
  model,
  moment,
  number,
  one,
  oneIn,
  oneOf,
  readOnly,
  record,
  required,
  text,
  type ValueOf,
} from './define.ts';
import { stamps } from './fields.ts';
import { VornStripeSubscription } from './payment-service.ts';

/**
 * The type and the const may share a name because TypeScript keeps types and values apart, and one
 * import brings in both. Adding a plan to the enumeration widens the type with it.
 */
export type VornPlanType = ValueOf<typeof VornPlanType>;
export const VornPlanType = enumeration(
  'enterprise',
  'enterprise_5000',
  'enterprise_10000',
  'enterprise_20000',
  'enterprise_50000',
  'essentials',
  'growth',
  'pay_as_you_go',
  'pro',
  'seed',
  'startup',
  'trial',
  'core_migrated',
);

export type VornSubscriptionPeriod = ValueOf<typeof VornSubscriptionPeriod>;
export const VornSubscriptionPeriod = enumeration('monthly', 'quarterly', 'yearly');

/**
 * The spread of stamps sits in the middle, and in an object literal the later key wins: a stamp
 * named like a field above it would replace that field, while one named like a field below would
 * be replaced.
 */
export type Account = ValueOf<typeof Account>;
export const Account = freeForm({
  id: text,
  name: text,
  company_id: text,
  ...stamps,
  vorn_plan_type: one(VornPlanType),
  vorn_subscription_period: one(VornSubscriptionPeriod),
  is_trial: flag,
  is_core_account: flag,
  features: record,
});

export type AccountQueryResult = ValueOf<typeof AccountQueryResult>;
export const AccountQueryResult = answer({
  accounts: listOf(Account),
  cursor: text,
});

export type BillingAllocations = ValueOf<typeof BillingAllocations>;
export const BillingAllocations = model({
  credits: number,
  automators: number,
  participants: number,
});

export type CoreAddonEnum = ValueOf<typeof CoreAddonEnum>;
export const CoreAddonEnum = enumeration(
  'a11y',
  'advanced_ai',
  'advanced_content_validation',
  'mobile',
  'performance',
  'tam',
);

/**
 * Quantity belongs to a single addon, so an account with two kinds of addon needs two entries in
 * the subscription's list.
 */
export type AccountSubscriptionAddons = ValueOf<typeof AccountSubscriptionAddons>;
export const AccountSubscriptionAddons = model({
  addon: one(CoreAddonEnum),
  quantity: number,
});

/**
 * One weight per kind of run, each in a field of its own, so a new kind of run needs a new field
 * here rather than a new entry in a list.
 */
export type ExecutionCreditWeights = ValueOf<typeof ExecutionCreditWeights>;
export const ExecutionCreditWeights = model({
  adhoc_ai_assertion_batch: number,
  functional_advanced_ai: number,
  functional_api: number,
  functional_browser: number,
  functional_mobile: number,
  performance_api_15vum: number,
  performance_browser_15vum: number,
});

export type AccountSubscriptionStripeCustomer = ValueOf<typeof AccountSubscriptionStripeCustomer>;
export const AccountSubscriptionStripeCustomer = model({
  id: text,
  name: text,
  state: text,
  country: text,
});

/**
 * VornStripeSubscription is read while this module loads. If payment-service.ts came to need a
 * const from here at load time, the import cycle would leave one of them uninitialised and loading
 * would throw.
 */
export type AccountSubscriptionStripe = ValueOf<typeof AccountSubscriptionStripe>;
export const AccountSubscriptionStripe = model({
  customer: one(AccountSubscriptionStripeCustomer),
  subscriptions: listOf(VornStripeSubscription),
});

/**
 * The trial has its own pair of times next to the subscription's start and end, so code must pick
 * the right pair. is_trial is also declared on Account as a separate field, and setting one does
 * not change the other.
 */
export type AccountSubscription = ValueOf<typeof AccountSubscription>;
export const AccountSubscription = model({
  allocations: one(BillingAllocations),
  addons: listOf(AccountSubscriptionAddons),
  execution_credit_weights: one(ExecutionCreditWeights),
  legacy: flag,
  stripe: one(AccountSubscriptionStripe),
  is_trial: flag,
  trial_start_time: moment,
  trial_end_time: moment,
  start_time: moment,
  end_time: moment,
});

/**
 * Plan and period are plain text here, unlike the enumerations used on Account, so a misspelt plan
 * passes the type check and a new enumeration value needs no change here.
 */
export type BillingDetails = ValueOf<typeof BillingDetails>;
export const BillingDetails = model({
  company_name: text,
  cardholder_name: text,
  email: text,
  phone: text,
  credit_card_id: text,
  address1: text,
  address2: text,
  city: text,
  state: text,
  country: text,
  postal_code: text,
  vorn_plan_type: text,
  vorn_subscription_period: text,
  coupon_code: text,
});

/**
 * The amount carries no currency or unit in this model, and interval is free text rather than a
 * VornSubscriptionPeriod, so neither can be assumed from the type.
 */
export type VornPlan = ValueOf<typeof VornPlan>;
export const VornPlan = model({
  id: text,
  amount: number,
  interval: text,
  name: text,
  product: text,
});

export type VornPlanQueryResult = ValueOf<typeof VornPlanQueryResult>;
export const VornPlanQueryResult = answer({
  plans: listOf(VornPlan),
});

export type VornProduct = ValueOf<typeof VornProduct>;
export const VornProduct = model({
  id: text,
  active: flag,
  description: text,
  name: text,
});

export type VornProductQueryResult = ValueOf<typeof VornProductQueryResult>;
export const VornProductQueryResult = answer({
  products: listOf(VornProduct),
});

/**
 * plan_type mixes billing periods with kinds of usage. Its seven values and the five of
 * plan_subtype are repeated, partly in another order, in SubscriptionUpdatePricingPlans, so a
 * value added to one list has to be added to the other.
 */
export type Subscription = ValueOf<typeof Subscription>;
export const Subscription = model({
  plan_type: oneOf(
    'journey_executions',
    'executions',
    'monthly',
    'quarterly',
    'technical_account_manager',
    'yearly',
    'annual_executions',
  ),
  plan_subtype: oneOf('a11y', 'api', 'browser', 'technical_account_manager', 'performance'),
  plan_id: readOnly(text),
  subscription_id: readOnly(text),
  subscription_items_id: text,
});

export type SubscriptionUpdatePricingPlans = ValueOf<typeof SubscriptionUpdatePricingPlans>;
export const SubscriptionUpdatePricingPlans = model({
  plan_type: oneOf(
    'monthly',
    'quarterly',
    'yearly',
    'journey_executions',
    'executions',
    'technical_account_manager',
    'annual_executions',
  ),
  plan_subtype: oneOf('a11y', 'api', 'browser', 'technical_account_manager', 'performance'),
  pricing_plan_id: text,
});

/**
 * Changes to several plans travel together in pricing_plans, while the coupon, due days and
 * rollover timing are given once for the whole update.
 */
export type SubscriptionUpdate = ValueOf<typeof SubscriptionUpdate>;
export const SubscriptionUpdate = model({
  customer_id: text,
  charge_automatically: flag,
  days_until_due: number,
  coupon_code: text,
  vorn_plan_type: text,
  vorn_subscription_period: text,
  pricing_plans: listOf(SubscriptionUpdatePricingPlans),
  rollover_timing_options: oneOf('back_date', 'immediate', 'period_end'),
});

/**
 * Shares no key with AccountSubscriptionStripeCustomer, where the same kinds of value are called
 * country, state and name, so copying between the two takes a field by field mapping and not a
 * spread.
 */
export type StripeCustomerDetails = ValueOf<typeof StripeCustomerDetails>;
export const StripeCustomerDetails = model({
  stripe_country: text,
  stripe_state: text,
  customer_name: text,
});

/**
 * Resource and value are required but sub_resource is not, so readers must cope with an allocation
 * that names only 'performance'.
 */
export type Allocation = ValueOf<typeof Allocation>;
export const Allocation = model({
  resource: required(oneOf('performance')),
  sub_resource: oneOf('api', 'browser'),
  value: required(number),
});

export type Limit = ValueOf<typeof Limit>;
export const Limit = model({
  resource: oneOf('link', 'browser', 'api', 'performance', 'permanent_mailbox', 'mobile'),
  sub_resource: oneOf(
    'mac',
    'linux',
    'windows',
    'runner',
    'link_runner_per_execution',
    'max_permanent_mailboxes',
    'emails_to_permanent_mailbox_in_last_hour',
    'emails_to_permanent_mailbox_in_last_24_hours',
    'android_cloud_training_session',
    'ios_cloud_training_session',
    'android_cloud_runner',
    'ios_cloud_runner',
  ),
  value: number,
});

/**
 * In the two default tables the number is the value and the key only its name. Trial uses 3 for
 * both IOS_RUNNER and ANDROID_TRAINING_SESSION, and paid uses 10 for both Android entries, so a
 * number alone cannot tell which limit it came from.
 */
export type Quota = ValueOf<typeof Quota>;
export const Quota = model({
  id: readOnly(text),
  created_time: readOnly(moment),
  created_by_id: readOnly(text),
  last_updated_time: readOnly(moment),
  last_updated_by_id: readOnly(text),
  workspace_id: text,
  trial_default_limits: oneIn({
    ANDROID_RUNNER: 5,
    IOS_RUNNER: 3,
    ANDROID_TRAINING_SESSION: 3,
    IOS_TRAINING_SESSION: 2,
  }),
  paid_default_limits: oneIn({
    ANDROID_RUNNER: 10,
    IOS_RUNNER: 5,
    ANDROID_TRAINING_SESSION: 10,
    IOS_TRAINING_SESSION: 3,
  }),
  limits: listOf(Limit),
  allocations: listOf(Allocation),
});

/**
 * Embeds the whole allocation rather than an id, so its required resource and value must be
 * present too.
 */
export type Reservation = ValueOf<typeof Reservation>;
export const Reservation = model({
  allocation: required(one(Allocation)),
  expires_at: required(moment),
  reserved_at: required(moment),
  test_run_id: required(text),
});
