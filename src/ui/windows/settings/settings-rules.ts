import { z } from 'zod';
import { parseProxyAddress } from '../../../shell/channels/proxy.ts';
import { NetworkSetting } from '../../../shell/channels/settings.ts';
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
  z
    .string()
    .nullish()
    .refine(text => !text || isValid(text), invalid(reason));

/** The browser writes these itself, and opens no page that is to be asked for with one of them. */
const ownHeaders =
  /^(connection|content-length|cookie2|host|keep-alive|proxy-.*|set-cookie|te|trailer|transfer-encoding|upgrade)$/i;

const seconds = z.coerce
  .number()
  .min(1, invalid('min', { min: 1 }))
  .max(3600, invalid('max', { max: 3600 }));

/** What the form checks; the other settings can't be wrong. */
const alwaysChecked = z.looseObject({
  browserSettings: z.looseObject({
    locale: optional(isLocale, 'settings:invalid.locale'),
    timezone: optional(isTimeZone, 'settings:invalid.timezone'),
  }),
  extraHttpHeaders: z.array(
    z.looseObject({
      key: optional(text => /^[\w!#$%&'*+.^`|~-]+$/.test(text), 'settings:invalid.header').refine(
        text => !text || !ownHeaders.test(text),
        invalid('settings:invalid.header.own'),
      ),
    }),
  ),
  mobileSettings: z.looseObject({
    iosPageSourceTimeoutSeconds: seconds,
    androidPageSourceTimeoutSeconds: seconds,
  }),
});

/** The address of a proxy that is not used can't be changed, so it must not stand in the way either. */
export const settingsRules = z.discriminatedUnion('networkConfig', [
  alwaysChecked.extend({ networkConfig: z.literal(NetworkSetting.browser) }),
  alwaysChecked.extend({
    networkConfig: z.literal(NetworkSetting.node),
    proxyConfig: z.looseObject({ url: optional(isProxyAddress, 'settings:invalid.address') }),
  }),
]);
