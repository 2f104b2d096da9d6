/*
 * Describes the JSON records for customers, prices, products and subscriptions in billing, along
 * with the records that update them. Types are derived from the constants of the same name, so the
 * constants are the one place to edit. Two plain field sets, address and customer, are shared by
 * several models. Prices, products and subscriptions refer to each other by text ids and are not
 * nested, so joining them is left to the caller.
 */
import {
  answer,
  enumeration,
  flag,
  listOf,
  model,
  moment,
  number,
  one,
  text,
  texts,
  type ValueOf,
} from './define.ts';

/**
 * A plain set of fields, not a model. It is passed to model twice below, so a field added here
 * appears in both the customer address and the shipping address.
 */
const address = {
  line1: text,
  line2: text,
  city: text,
  state: text,
  country: text,
  postal_code: text,
};

export type VornStripeCustomerAddress = ValueOf<typeof VornStripeCustomerAddress>;
export const VornStripeCustomerAddress = model(address);

/**
 * Has the same fields as VornStripeCustomerAddress, so TypeScript accepts one in place of the
 * other and will not catch a mix-up of the two.
 */
export type VornStripeCustomerShippingAddress = ValueOf<typeof VornStripeCustomerShippingAddress>;
export const VornStripeCustomerShippingAddress = model(address);

export type VornStripeCustomerShipping = ValueOf<typeof VornStripeCustomerShipping>;
export const VornStripeCustomerShipping = model({
  address: one(VornStripeCustomerShippingAddress),
  name: text,
  phone: text,
});

/**
 * Stands below the address and shipping models because it refers to them as soon as the module
 * loads.
 */
const customer = {
  company_name: text,
  email: text,
  phone: text,
  address: one(VornStripeCustomerAddress),
  shipping: one(VornStripeCustomerShipping),
};

export type VornStripeCustomer = ValueOf<typeof VornStripeCustomer>;
export const VornStripeCustomer = model(customer);

/**
 * Spreads the shared customer fields and adds source, so it follows any change to them. A later
 * key of the same name would override the shared one.
 */
export type VornStripeCustomerBillingDetailsUpdate = ValueOf<typeof VornStripeCustomerBillingDetailsUpdate>;
export const VornStripeCustomerBillingDetailsUpdate = model({
  ...customer,
  source: text,
});

export type VornStripePriceMetadata = ValueOf<typeof VornStripePriceMetadata>;
export const VornStripePriceMetadata = model({
  legacy: flag,
});

/**
 * interval is free text here and is not bound to VornStripeBillingPeriod; compare the two only
 * after an explicit mapping.
 */
export type VornStripePriceRecurring = ValueOf<typeof VornStripePriceRecurring>;
export const VornStripePriceRecurring = model({
  aggregate_usage: text,
  interval: text,
  interval_count: number,
  usage_type: text,
});

export type VornStripePrice = ValueOf<typeof VornStripePrice>;
export const VornStripePrice = model({
  id: text,
  object: text,
  active: flag,
  billing_scheme: text,
  metadata: one(VornStripePriceMetadata),
  nickname: text,
  product: text,
  recurring: one(VornStripePriceRecurring),
  unit_amount: number,
});

export type VornStripePriceQueryResult = ValueOf<typeof VornStripePriceQueryResult>;
export const VornStripePriceQueryResult = model({
  prices: listOf(VornStripePrice),
});

export type VornStripeProductType = ValueOf<typeof VornStripeProductType>;
export const VornStripeProductType = enumeration('core', 'credit_overages');

export type VornStripeProductMetadata = ValueOf<typeof VornStripeProductMetadata>;
export const VornStripeProductMetadata = model({
  legacy: flag,
  product_type: one(VornStripeProductType),
});

/**
 * default_price is a text and not a nested VornStripePrice, so the amount has to be looked up
 * among the prices.
 */
export type VornStripeProduct = ValueOf<typeof VornStripeProduct>;
export const VornStripeProduct = model({
  id: text,
  object: text,
  active: flag,
  default_price: text,
  description: text,
  metadata: one(VornStripeProductMetadata),
  name: text,
});

export type VornStripeProductQueryResult = ValueOf<typeof VornStripeProductQueryResult>;
export const VornStripeProductQueryResult = answer({
  products: listOf(VornStripeProduct),
});

/**
 * Has the same values as VornStripeProductType but is a separate definition: a product type added
 * there cannot be queried for until it is added here too.
 */
export type VornStripeProductQueryType = ValueOf<typeof VornStripeProductQueryType>;
export const VornStripeProductQueryType = enumeration('core', 'credit_overages');

export type VornStripeBillingPeriod = ValueOf<typeof VornStripeBillingPeriod>;
export const VornStripeBillingPeriod = enumeration('month', 'quarter', 'annual');

/**
 * type is a product type, whereas the subscription around it has a type of its own from
 * VornStripeSubscriptionType.
 */
export type VornStripeSubscriptionItemsInner = ValueOf<typeof VornStripeSubscriptionItemsInner>;
export const VornStripeSubscriptionItemsInner = model({
  id: text,
  created_time: moment,
  price_id: text,
  type: one(VornStripeProductType),
});

/**
 * The second value is 'overages', while the product types say 'credit_overages'. Comparing a
 * subscription's type directly with an item's type matches for 'core' but not for overages.
 */
export type VornStripeSubscriptionType = ValueOf<typeof VornStripeSubscriptionType>;
export const VornStripeSubscriptionType = enumeration('core', 'overages');

export type VornStripeSubscription = ValueOf<typeof VornStripeSubscription>;
export const VornStripeSubscription = model({
  id: text,
  interval: one(VornStripeBillingPeriod),
  billing_cycle_anchor: moment,
  items: listOf(VornStripeSubscriptionItemsInner),
  type: one(VornStripeSubscriptionType),
});

/**
 * The core update names a single price, the overages update below a list of price_ids. All fields
 * are optional in both.
 */
export type VornStripeSubscriptionUpdateCore = ValueOf<typeof VornStripeSubscriptionUpdateCore>;
export const VornStripeSubscriptionUpdateCore = model({
  interval: one(VornStripeBillingPeriod),
  price: text,
});

/**
 * Three separate amounts, each optional, so code that adds them up has to allow for missing ones.
 */
export type VornStripeSubscriptionUpdateOveragesAllocations = ValueOf<
  typeof VornStripeSubscriptionUpdateOveragesAllocations
>;
export const VornStripeSubscriptionUpdateOveragesAllocations = model({
  credits: number,
  automators: number,
  participants: number,
});

export type VornStripeSubscriptionUpdateOverages = ValueOf<typeof VornStripeSubscriptionUpdateOverages>;
export const VornStripeSubscriptionUpdateOverages = model({
  allocations: one(VornStripeSubscriptionUpdateOveragesAllocations),
  interval: one(VornStripeBillingPeriod),
  price_ids: texts,
});
