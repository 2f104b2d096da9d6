import type { StepCookie } from '../../../model/steps/index.ts';
import { CookieUtils } from '../../../model/steps/script/index.ts';
import type { SelectOption } from '../../kit/types.ts';
import { overStored } from '../forms/over-stored.ts';

export interface SetCookieValues {
  cookieName: string;
  cookieValue: string;
  /** Without it the cookie has a name and a value only, whatever the other fields hold. */
  setAdvancedOptions: boolean;
  url: string;
  domain: string;
  path: string;
  /** As the browser's own field for date and time writes it. */
  expiry: string;
  http_only: boolean;
  secure: boolean;
  same_site?: SelectOption | undefined;
}

/** A page of another site gets the cookie only over secure connections. */
const ANY_SITE = 'None';
export const sameSites: readonly string[] = ['Lax', 'Strict', ANY_SITE];

export function startingCookieValues(
  cookie: StepCookie | undefined,
  nameOf: (sameSite: string) => string,
): SetCookieValues {
  const { name, value, ...advanced } = cookie?.name ? cookie : {};
  const { url = '', domain = '', path = '', expiry, http_only, secure, same_site } = advanced;
  return {
    cookieName: name ?? '',
    cookieValue: value ?? '',
    setAdvancedOptions: Object.values(advanced).some(option => option !== undefined),
    url,
    domain,
    path,
    expiry: expiry && expiry > 0 ? toLocalTime(expiry) : '',
    http_only: Boolean(http_only),
    secure: Boolean(secure),
    same_site: same_site ? { value: same_site, label: nameOf(same_site) } : undefined,
  };
}

/** In the time zone of the user. */
function toLocalTime(seconds: number): string {
  const date = new Date(seconds * 1000);
  if (Number.isNaN(date.getTime())) return '';
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}
const toSeconds = (localTime: string): number => Math.floor(new Date(localTime).getTime() / 1000);

/** Variables may hold anything: their values are looked at when the step runs. */
const hasRefused = (text: string, part: 'name' | 'value'): boolean =>
  CookieUtils.refusedCharacter(text.replaceAll(/\{\{.*?\}\}/g, ''), part) !== undefined;

const problem = (name: string) => `trainer:trainer.cookies.set.errors.${name}`;

export function validateSetCookieForm(
  values: Partial<SetCookieValues>,
): Partial<Record<keyof SetCookieValues, string>> {
  const { cookieName, cookieValue, setAdvancedOptions, url, domain, path, expiry } = values;
  const errors: ReturnType<typeof validateSetCookieForm> = {
    ...(!cookieName && { cookieName: problem('cookie.name.required') }),
    ...(!cookieValue && { cookieValue: problem('cookie.value.required') }),
    ...(cookieName && hasRefused(cookieName, 'name') && { cookieName: problem('cookie.name.refused') }),
    ...(cookieValue && hasRefused(cookieValue, 'value') && { cookieValue: problem('cookie.value.refused') }),
  };
  if (!setAdvancedOptions) return errors;
  if (url && (domain || path)) {
    errors.url = problem('only.set.url');
    if (domain) errors.domain = problem('only.set.url');
    if (path) errors.path = problem('only.set.url');
  } else if (domain && !path) errors.path = problem('domain.path');
  else if (path && !domain) errors.domain = problem('domain.path');
  if (values.same_site?.value === ANY_SITE && !values.secure) {
    errors.secure = problem('secure.same.site');
    errors.same_site = problem('secure.same.site');
  }
  if (expiry && !(toSeconds(expiry) > 0)) errors.expiry = problem('expiry');
  return errors;
}

/** The script would write an empty text, and the step would then have advanced options. */
function toCookie(values: SetCookieValues): StepCookie {
  const { cookieName, cookieValue, setAdvancedOptions, url, domain, path, expiry } = values;
  const { http_only, secure, same_site } = values;
  return {
    name: cookieName,
    value: cookieValue,
    ...(setAdvancedOptions && {
      ...(url && { url }),
      ...(domain && { domain }),
      ...(path && { path }),
      ...(expiry && { expiry: toSeconds(expiry) }),
      ...(http_only && { http_only }),
      ...(secure && { secure }),
      ...(same_site?.value && { same_site: String(same_site.value) }),
    }),
  };
}

/** What the form says of the cookie that it was opened with, or of a new one. */
export const editedCookie = (
  stored: StepCookie | undefined,
  opened: SetCookieValues,
  values: SetCookieValues,
): StepCookie =>
  stored?.name && values.setAdvancedOptions === opened.setAdvancedOptions
    ? overStored(stored, toCookie(opened), toCookie(values))
    : toCookie(values);
