import { expect, test } from 'vitest';
import {
  editedCookie,
  type SetCookieValues,
  startingCookieValues,
  validateSetCookieForm,
} from './set-cookie-values.ts';

const start = (cookie?: object) => startingCookieValues(cookie, name => name);
const edit = (cookie: object | undefined, changes: Partial<SetCookieValues>) =>
  editedCookie(cookie, start(cookie), { ...start(cookie), ...changes });

const site = 'only.set.url';
const pair = 'domain.path';
const open = 'secure.same.site';
const anySite = { value: 'None', label: 'None' };

test.each<[Partial<SetCookieValues>, object]>([
  [
    { cookieName: '', cookieValue: '' },
    { cookieName: 'cookie.name.required', cookieValue: 'cookie.value.required' },
  ],
  [{ setAdvancedOptions: false, domain: 'left over' }, {}],
  [
    { url: 'u', domain: 'd' },
    { url: site, domain: site },
  ],
  [{ domain: 'd' }, { path: pair }],
  [{ path: 'p' }, { domain: pair }],
  [{ same_site: anySite }, { same_site: open, secure: open }],
  [{ same_site: anySite, secure: true }, {}],
  [{ expiry: '1969-01-01T00:00' }, { expiry: 'expiry' }],
  [{ expiry: '2030-01-01T00:00' }, {}],
  [
    { cookieName: 'a=b', cookieValue: 'a;b' },
    { cookieName: 'cookie.name.refused', cookieValue: 'cookie.value.refused' },
  ],
  [{ cookieValue: '{{a;b}}=' }, {}],
])('%o', (values, errors) => {
  const given = { cookieName: 'a', cookieValue: '1', setAdvancedOptions: true, ...values };
  const keys = Object.entries(errors).map(([field, key]) => [
    field,
    `trainer:trainer.cookies.set.errors.${key}`,
  ]);
  expect(validateSetCookieForm(given)).toEqual(Object.fromEntries(keys));
});

test('only what the user has set becomes part of the cookie', () => {
  const named = { name: 'a', value: '1' };
  expect(start(named).setAdvancedOptions).toBe(false);
  expect(edit(undefined, { cookieName: 'a', cookieValue: '1', domain: 'left over' })).toEqual(named);
  const advanced = {
    setAdvancedOptions: true,
    url: 'u',
    expiry: '2030-01-01T00:00',
    same_site: anySite,
    secure: true,
  };
  const full = {
    ...named,
    url: 'u',
    expiry: new Date(2030, 0, 1).getTime() / 1000,
    same_site: 'None',
    secure: true,
  };
  expect(edit(named, advanced)).toEqual(full);
  expect(edit(full, { setAdvancedOptions: false })).toEqual(named);
  expect(edit({ ...full, expiry: 1893456007 }, { domain: 'd' })).toMatchObject({ expiry: 1893456007 });
  expect(edit({ ...full, http_only: false }, { url: '' })).toEqual({
    ...full,
    url: undefined,
    http_only: false,
  });
});
