/*
 * A small browser in which each address that is entered gets a new screen, with its own field and
 * frame, instead of changing the present one. Links reach it through `follow`, which takes only
 * http and https. The promise in `loading` is shared by all these screens and stands for the load
 * that was begun last.
 */
import type { App, Phone, Screen } from './phone.ts';
import { icon, view } from './view.ts';

const isWebAddress = (address: string): boolean =>
  URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/**
 * Resolved from the start, so waiting before any page was opened ends at once.
 */
let loading: Promise<unknown> = Promise.resolve();
/** Also where the site does not answer: the browser then shows a page of its own. */
export const pageHasLoaded = (): Promise<unknown> => loading;

/** What a page may do; it never takes the place of the phone. */
const rights = 'allow-scripts allow-same-origin allow-forms allow-modals allow-popups';

function page(phone: Phone, address: string): Screen {
  const frame = view('iframe', { id: 'page', class: 'page', sandbox: rights, title: 'Page' });
  // The promise and the listener are in place before `src` is set, so the load cannot be missed.
  function go(to: string) {
    const { promise, resolve } = Promise.withResolvers();
    loading = promise;
    frame.addEventListener('load', resolve, { once: true });
    frame.src = to;
  }
  const field = view('input', {
    id: 'address',
    class: 'search',
    placeholder: 'Address',
    value: address,
    inputmode: 'url',
    autocomplete: 'off',
  });
  function enter(event: SubmitEvent) {
    event.preventDefault();
    const typed = field.value.trim();
    const wanted = isWebAddress(typed) ? typed : `https://${typed}`;
    if (isWebAddress(wanted)) phone.show(page(phone, wanted));
  }
  if (address) go(address);
  return view('main', {}, view('form', { submit: enter, novalidate: true }, field), frame);
}

export const browserApp: App = {
  id: 'com.example.browser',
  name: 'Browser',
  icon: icon('globe'),
  open: phone => page(phone, ''),
  follow: (phone, { href }) => (isWebAddress(href) ? page(phone, href) : undefined),
};
