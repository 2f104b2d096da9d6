/*
 * Translates between the find descriptor of a mail step and the flat values of its form.
 * `readEmailCriteria` fills the form, `validateEmailCriteria` checks it, and `writeEmailCriteria`
 * puts the values back into a copy of the find. An exact value lives in `emailSelector`, any other
 * comparison in `emailPreferences`, and the form shows both in the same fields. The time to look
 * back is stored in milliseconds and shown as a number with a unit.
 */
import {
  type EmailFindDescriptor,
  EmailSelectorComparator,
  isEmailFindDescriptor,
} from '../../../model/page/index.ts';
import { cleanEmailFindDescriptorTree, EMAIL_SELECTOR_ATTRIBUTES } from '../../../model/steps/index.ts';
import { invalid } from '../../kit/form.tsx';

/**
 * These names are also the keys in the descriptor, and the form's field names are built from them.
 */
export const EMAIL_CRITERIA = ['from', 'subject', 'body_text'] as const;
export type EmailCriterion = (typeof EMAIL_CRITERIA)[number];

export interface ComparatorOption {
  value: EmailSelectorComparator;
  label: string;
}
/**
 * The first entry is the default for a criterion without a stored comparator.
 */
export const EMAIL_COMPARATORS: readonly ComparatorOption[] = [
  { value: EmailSelectorComparator.EQUALS, label: 'equals' },
  { value: EmailSelectorComparator.CONTAINS, label: 'contains' },
];

const minute = 60_000;
const day = 24 * 60 * minute;
/** In milliseconds, the longest first. */
const units = { days: day, hours: 60 * minute, minutes: minute, seconds: 1000 };
type TimeUnit = keyof typeof units;
/**
 * Shortest first for the menu, the reverse of the order that `readLookback` needs.
 */
export const TIME_UNITS = Object.keys(units).reverse() as TimeUnit[];

/** Mails that came while the test was being made ready count, too. */
const DEFAULT_EMAIL_LOOKBACK_TIME_MILLISECONDS = 10 * minute;
const MAXIMUM_LOOKBACK_DAYS = 30;

type Flags = Record<EmailCriterion, boolean>;
type Texts = Record<`${EmailCriterion}_value`, string>;
type Comparators = Record<`${EmailCriterion}_comparator`, ComparatorOption>;

/** Which mail a step works on, as its form has it. */
export interface EmailCriteria extends Flags, Texts, Comparators {
  lookback_time_value: string;
  /**
   * Undefined means that no time is set; the number is then neither checked nor saved.
   */
  lookback_time_unit: { value: TimeUnit } | undefined;
  /** The address of a mailbox that the workspace keeps. */
  to_received?: string;
}

/** Mails to a mailbox of the workspace are found by its address; those of the session need none. */
export const isForPermanentMailbox = (find: EmailFindDescriptor | undefined): boolean =>
  Boolean(find?.emailSelector.to_received);

/**
 * Picks the largest unit that divides the time evenly: 7,200,000 ms is no whole day but two whole
 * hours, so it reads "2" hours, and 90,000 ms reads "90" seconds.
 */
function readLookback(
  lookbackMs: number | undefined,
): Pick<EmailCriteria, 'lookback_time_value' | 'lookback_time_unit'> {
  if (!lookbackMs) return { lookback_time_value: '', lookback_time_unit: undefined };
  // A time that isn't in whole seconds falls back to seconds and is rounded, so 1500 ms shows as
  // 2.
  const unit = (Object.keys(units) as TimeUnit[]).find(name => lookbackMs % units[name] === 0) ?? 'seconds';
  return {
    lookback_time_value: String(Math.round(lookbackMs / units[unit])),
    lookback_time_unit: { value: unit },
  };
}

/** `isNew`: the form proposes how far to look back. */
export function readEmailCriteria(find: EmailFindDescriptor | undefined, isNew: boolean): EmailCriteria {
  const { emailSelector = {}, emailConfiguration } = (find ?? {}) as Partial<EmailFindDescriptor>;
  const preferences = emailConfiguration?.emailPreferences;
  const criteria = EMAIL_CRITERIA.map(name => {
    // Only the first preference of an attribute is read, and it wins over an exact value.
    const [preference] = preferences?.[name] ?? [];
    const exact = (emailSelector as Record<string, string | undefined>)[name];
    const comparator = EMAIL_COMPARATORS.find(({ value }) => value === preference?.comparator);
    // A criterion is on as soon as something is stored for it, even an empty text.
    return {
      [name]: exact !== undefined || preference !== undefined,
      [`${name}_value`]: preference?.value ?? exact ?? '',
      [`${name}_comparator`]: comparator ?? EMAIL_COMPARATORS[0],
    };
  });
  const isPermanent = isForPermanentMailbox(find);
  const stored = emailConfiguration?.externalEmailPreferences?.lookbackTimeMs;
  // Only a new step for a permanent mailbox gets the proposal. An existing step without a time
  // must show none, or merely opening and saving it would change what it finds.
  const proposed = isPermanent && isNew ? DEFAULT_EMAIL_LOOKBACK_TIME_MILLISECONDS : undefined;
  // Later parts win, and `Object.assign` ignores the `false` that stands in for a missing mailbox.
  return Object.assign(
    {},
    ...criteria,
    readLookback(stored ?? proposed),
    isPermanent && {
      to_received: find!.emailSelector.to_received,
    },
  );
}

/**
 * Gives undefined without a unit. With one, an empty text gives 0 and a text that is no number
 * gives NaN, so callers have to handle both.
 */
export const lookbackOf = ({ lookback_time_value, lookback_time_unit }: EmailCriteria): number | undefined =>
  lookback_time_unit && Number(lookback_time_value) * units[lookback_time_unit.value];

/** The find that the criteria describe; what they don't speak of stays as it was. */
export function writeEmailCriteria(given: unknown, criteria: EmailCriteria): EmailFindDescriptor {
  // The copy matters because attributes are deleted below, and the given find must stay untouched.
  // Anything that isn't an email find starts as an empty one.
  const find = structuredClone(
    isEmailFindDescriptor(given) ? given : { type: 'email', emailSelector: {} },
  ) as EmailFindDescriptor;
  const selector = find.emailSelector as Record<string, unknown>;
  const emailPreferences = { ...find.emailConfiguration?.emailPreferences };
  const external = { ...find.emailConfiguration?.externalEmailPreferences };
  // Decided by the find itself; the form's `to_received` isn't written back.
  const isPermanent = isForPermanentMailbox(find);
  for (const name of EMAIL_SELECTOR_ATTRIBUTES) {
    // Each attribute lives in one of the two.
    if (name === 'to_received') continue;
    // Both places are cleared before one is filled. Otherwise a switch from equals to contains
    // would leave the old exact value in force, and a criterion that was turned off would remain.
    delete selector[name];
    delete emailPreferences[name];
    if (!criteria[name]) continue;
    const value = criteria[`${name}_value`];
    const comparator = criteria[`${name}_comparator`].value;
    if (comparator === EmailSelectorComparator.EQUALS) selector[name] = value;
    else emailPreferences[name] = [{ comparator, value }];
  }
  const lookbackTimeMs = lookbackOf(criteria);
  delete external.lookbackTimeMs;
  // 0 and NaN are falsy, so a useless number is left out rather than stored.
  if (isPermanent && lookbackTimeMs) external.lookbackTimeMs = lookbackTimeMs;
  // The old configuration comes first, so its other settings stay and the two rebuilt parts
  // replace theirs.
  find.emailConfiguration = {
    ...find.emailConfiguration,
    emailPreferences,
    externalEmailPreferences: external,
  };
  return cleanEmailFindDescriptorTree(find);
}

/** What is wrong, by field. */
export function validateEmailCriteria(criteria: EmailCriteria): Partial<Record<keyof EmailCriteria, string>> {
  // Only criteria that are switched on need a text, and blanks alone don't count as one.
  const chosen = EMAIL_CRITERIA.filter(name => criteria[name]);
  const empty = chosen.filter(name => !criteria[`${name}_value`].trim());
  const lookbackMs = lookbackOf(criteria);
  // Needed beside the upper limit, because NaN and 0 aren't greater than it and would pass.
  const isWhole = /^\s*[1-9]\d*\s*$/.test(criteria.lookback_time_value);
  // Compared in milliseconds, so the limit holds in each unit: 30 days and 720 hours are allowed,
  // 31 days and 721 hours aren't.
  const isTooFar = (lookbackMs ?? 0) > MAXIMUM_LOOKBACK_DAYS * day;
  const none = 'trainer:email.criteria.none';
  return {
    ...Object.fromEntries(empty.map(name => [`${name}_value`, invalid('required')])),
    ...(!chosen.length && { from: none, subject: none, body_text: none }),
    ...(criteria.lookback_time_unit &&
      (!isWhole || isTooFar) && {
        lookback_time_value: invalid('trainer:trainer.email.selector.error.lookback.range', {
          maximumLookbackTimeInDays: MAXIMUM_LOOKBACK_DAYS,
        }),
      }),
  };
}
