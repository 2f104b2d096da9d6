import { z } from 'zod';
import { parseProxyAddress } from '../../../shell/channels/proxy.ts';
import { invalid } from '../../kit/form.tsx';

function isProxyAddress(text: string): boolean {
  try {
    return /^(https?|socks5):$/.test(parseProxyAddress(text).protocol) && !/\s/.test(text);
  } catch {
    return false;
  }
}

function isLocale(text: string): boolean {
  try {
    return Intl.getCanonicalLocales(text).length > 0;
  } catch {
    return false;
  }
}

function isTimeZone(text: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone: text }));
  } catch {
    return false;
  }
}

const optional = (isValid: (text: string) => boolean, reason: `settings:invalid.${string}`) =>
  z.string().refine(text => !text || isValid(text), invalid(reason));

const seconds = z.coerce
  .number()
  .min(1, invalid('min', { min: 1 }))
  .max(3600, invalid('max', { max: 3600 }));

/** What the form checks; the other settings can't be wrong. */
export const settingsRules = z.looseObject({
  proxyConfig: z.looseObject({ url: optional(isProxyAddress, 'settings:invalid.address') }),
  browserSettings: z.looseObject({
    locale: optional(isLocale, 'settings:invalid.locale'),
    timezone: optional(isTimeZone, 'settings:invalid.timezone'),
  }),
  extraHttpHeaders: z.array(
    z.looseObject({
      key: optional(text => /^[\w!#$%&'*+.^`|~-]+$/.test(text), 'settings:invalid.header'),
    }),
  ),
  mobileSettings: z.looseObject({
    iosPageSourceTimeoutSeconds: seconds,
    androidPageSourceTimeoutSeconds: seconds,
  }),
});
