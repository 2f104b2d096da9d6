import * as accounts from '../accounts.ts';
import { mappers } from '../define.ts';

// biome-ignore format: one definition a line
export const {
  VornPlanTypeFromJSON, VornPlanTypeFromJSONTyped, VornPlanTypeToJSON,
  VornSubscriptionPeriodFromJSON, VornSubscriptionPeriodFromJSONTyped, VornSubscriptionPeriodToJSON,
  AccountFromJSON, AccountFromJSONTyped, AccountToJSON, instanceOfAccount,
  AccountQueryResultFromJSON, AccountQueryResultFromJSONTyped, AccountQueryResultToJSON, instanceOfAccountQueryResult,
  BillingAllocationsFromJSON, BillingAllocationsFromJSONTyped, BillingAllocationsToJSON, instanceOfBillingAllocations,
  CoreAddonEnumFromJSON, CoreAddonEnumFromJSONTyped, CoreAddonEnumToJSON,
  AccountSubscriptionAddonsFromJSON, AccountSubscriptionAddonsFromJSONTyped, AccountSubscriptionAddonsToJSON, instanceOfAccountSubscriptionAddons,
  ExecutionCreditWeightsFromJSON, ExecutionCreditWeightsFromJSONTyped, ExecutionCreditWeightsToJSON, instanceOfExecutionCreditWeights,
  AccountSubscriptionStripeCustomerFromJSON, AccountSubscriptionStripeCustomerFromJSONTyped, AccountSubscriptionStripeCustomerToJSON, instanceOfAccountSubscriptionStripeCustomer,
  AccountSubscriptionStripeFromJSON, AccountSubscriptionStripeFromJSONTyped, AccountSubscriptionStripeToJSON, instanceOfAccountSubscriptionStripe,
  AccountSubscriptionFromJSON, AccountSubscriptionFromJSONTyped, AccountSubscriptionToJSON, instanceOfAccountSubscription,
  BillingDetailsFromJSON, BillingDetailsFromJSONTyped, BillingDetailsToJSON, instanceOfBillingDetails,
  VornPlanFromJSON, VornPlanFromJSONTyped, VornPlanToJSON, instanceOfVornPlan,
  VornPlanQueryResultFromJSON, VornPlanQueryResultFromJSONTyped, VornPlanQueryResultToJSON, instanceOfVornPlanQueryResult,
  VornProductFromJSON, VornProductFromJSONTyped, VornProductToJSON, instanceOfVornProduct,
  VornProductQueryResultFromJSON, VornProductQueryResultFromJSONTyped, VornProductQueryResultToJSON, instanceOfVornProductQueryResult,
  SubscriptionFromJSON, SubscriptionFromJSONTyped, SubscriptionToJSON, instanceOfSubscription,
  SubscriptionUpdatePricingPlansFromJSON, SubscriptionUpdatePricingPlansFromJSONTyped, SubscriptionUpdatePricingPlansToJSON, instanceOfSubscriptionUpdatePricingPlans,
  SubscriptionUpdateFromJSON, SubscriptionUpdateFromJSONTyped, SubscriptionUpdateToJSON, instanceOfSubscriptionUpdate,
  StripeCustomerDetailsFromJSON, StripeCustomerDetailsFromJSONTyped, StripeCustomerDetailsToJSON, instanceOfStripeCustomerDetails,
  AllocationFromJSON, AllocationFromJSONTyped, AllocationToJSON, instanceOfAllocation,
  LimitFromJSON, LimitFromJSONTyped, LimitToJSON, instanceOfLimit,
  QuotaFromJSON, QuotaFromJSONTyped, QuotaToJSON, instanceOfQuota,
  ReservationFromJSON, ReservationFromJSONTyped, ReservationToJSON, instanceOfReservation,
} = mappers(accounts);
