/*
 * An invoicing app that keeps its data in memory. Log-in leads to the list, and the list leads to
 * an invoice, to the form for a new one or to the terms. The screens share `invoices`; the list
 * hands a callback to the screens that change something, and they call it to have the rows drawn
 * again. A link comes in through `follow` and passes the log-in by.
 */
import { euros, firstInvoices, type Invoice } from './invoices.ts';
import type { App, Phone, Screen } from './phone.ts';
import { icon, onLongPress, view } from './view.ts';

const minimumPasswordLength = 4;
const pinLength = 4;

/**
 * Deleting puts a new array here, while saving and reminding change what is there. Read it when it
 * is needed; a reference that was kept may be out of date.
 */
let invoices: Invoice[] = [];

function bar(phone: Phone, title: string, ...actions: Node[]): HTMLElement {
  const back = view(
    'button',
    { class: 'icon', 'aria-label': 'Back', click: () => phone.back() },
    icon('back'),
  );
  return view('header', {}, back, view('h1', {}, title), ...actions);
}

/**
 * The label is also the placeholder, which an empty field has as its text in the Android page
 * source. `attributes` come later and can replace it.
 */
const field = (label: string, attributes: Parameters<typeof view>[1]) =>
  view('label', {}, view('span', {}, label), view('input', { placeholder: label, ...attributes }));

function logIn(phone: Phone): Screen {
  const problem = view('p', { id: 'problem', class: 'problem', hidden: true });
  function enter(event: SubmitEvent) {
    event.preventDefault();
    const { email, password } = Object.fromEntries(new FormData(event.target as HTMLFormElement));
    const isShort = String(password).length < minimumPasswordLength;
    // `hidden` doubles as the result of the check: the app goes on only if there is nothing to
    // show. Where both entries are wrong, the message is about the email address.
    problem.hidden = Boolean(email) && !isShort;
    problem.textContent = email ? 'The password is too short.' : 'Enter your email address.';
    if (problem.hidden) phone.startOver(list(phone));
  }
  return view(
    'main',
    { class: 'log-in' },
    view('h1', {}, 'Invoices'),
    view(
      'form',
      { submit: enter, novalidate: true },
      field('Email', { id: 'email', name: 'email', inputmode: 'email', autocomplete: 'off' }),
      field('Password', { id: 'password', name: 'password', type: 'password', autocomplete: 'off' }),
      problem,
      view('button', { id: 'log_in', class: 'primary' }, 'Log in'),
    ),
    view('p', { class: 'soft' }, 'Any email address and any password of four characters open this app.'),
  );
}

function list(phone: Phone): Screen {
  const rows = view('div', { id: 'invoices', class: 'scroll list' });
  const search = view('input', {
    id: 'search',
    class: 'search',
    placeholder: 'Search',
    autocomplete: 'off',
    input: () => fill(),
  });
  // Builds all rows anew from the present `invoices` and the search text, so whoever changes an
  // invoice only has to call this. The search looks at the customer alone and ignores case; with
  // nothing typed, every invoice is found.
  function fill() {
    const wanted = search.value.trim().toLowerCase();
    const found = invoices.filter(({ customer }) => customer.toLowerCase().includes(wanted));
    const nothing = view('p', { id: 'nothing', class: 'soft' }, 'No invoices found');
    rows.replaceChildren(...(found.length ? found.map(row) : [nothing]));
  }
  function row(invoice: Invoice) {
    const { customer, amount, state } = invoice;
    // `fill` goes along so that a reminder sent from the details also changes the state in this
    // list.
    const show = () => phone.show(details(phone, invoice, fill));
    const element = view(
      'div',
      { class: 'row', role: 'button', click: show },
      view('b', { id: 'customer' }, customer),
      view('b', { id: 'amount' }, euros(amount)),
      view('span', { id: 'state' }, state),
    );
    onLongPress(element, () => ask(`Delete the invoice of ${customer}?`, 'Delete', () => remove(invoice)));
    return element;
  }
  function remove(invoice: Invoice) {
    // Compares the objects themselves, so another invoice with the same customer and amount stays.
    invoices = invoices.filter(other => other !== invoice);
    fill();
  }
  const terms = view(
    'button',
    { class: 'icon', 'aria-label': 'Terms', click: () => phone.show(termsPage(phone)) },
    icon('document'),
  );
  function showNewest() {
    fill();
    rows.dataset.top = '0';
  }
  const create = () => phone.show(newInvoice(phone, showNewest));
  fill();
  return view(
    'main',
    {},
    view('header', { class: 'large' }, view('h1', {}, 'Invoices'), terms),
    search,
    rows,
    view('button', { id: 'new_invoice', class: 'primary floating', click: create }, 'New invoice'),
  );
}

/**
 * The values are read once, when the screen is built. Only the element of the state is kept,
 * because it is the one that changes while the screen is open. An invoice without a message gets
 * no row for it.
 */
function details(phone: Phone, invoice: Invoice, changed: () => void): Screen {
  const { number, customer, amount, message } = invoice;
  const state = view('dd', { id: 'state' }, invoice.state);
  const facts: [string, HTMLElement][] = [
    ['Customer', view('dd', { id: 'customer' }, customer)],
    ['Amount', view('dd', { id: 'amount' }, euros(amount))],
    ['State', state],
    ...(message ? [['Message', view('dd', { id: 'message' }, message)] as [string, HTMLElement]] : []),
  ];
  // Writes to the object that `invoices` holds too, so the new state is there when `changed` draws
  // the rows again. The text on this screen has to be set separately.
  function remind() {
    invoice.state = 'Reminder sent today';
    state.textContent = invoice.state;
    changed();
  }
  return view(
    'main',
    {},
    bar(phone, `Invoice ${number}`),
    view('dl', {}, ...facts.map(([name, value]) => view('div', {}, view('dt', {}, name), value))),
    view('button', { id: 'remind', class: 'primary', click: remind }, 'Send a reminder'),
  );
}

function newInvoice(phone: Phone, changed: () => void): Screen {
  const problem = view('p', { id: 'problem', class: 'problem', hidden: true });
  function save(event: SubmitEvent) {
    event.preventDefault();
    const given = new FormData(event.target as HTMLFormElement);
    const text = (name: string) => String(given.get(name) ?? '').trim();
    // A decimal comma is taken as a point: `12,50` becomes 12.5. Only the first comma is replaced,
    // so `1,234,5` is no number and is refused below.
    const amount = Number(text('amount').replace(',', '.'));
    // The first message found is the one shown, in the order of the fields in the form. `!(amount
    // > 0)` also refuses `NaN`, which `amount <= 0` would let through.
    const wrong = [
      !text('customer') && 'Enter a customer.',
      !(amount > 0) && 'Enter an amount.',
      text('pin').length !== pinLength && 'The PIN has four digits.',
    ].find(Boolean);
    problem.hidden = !wrong;
    problem.textContent = wrong || '';
    if (wrong) return;
    // One more than the highest number in the list: after 1048 comes 1049. The 0 keeps `Math.max`
    // from giving minus infinity when all invoices are deleted; the next one then gets number 1.
    const number = Math.max(0, ...invoices.map(invoice => invoice.number)) + 1;
    // Form data leaves out a checkbox that is not ticked, so being there is the answer, whatever
    // the value.
    const state = given.has('send') ? 'Sent today' : 'Draft';
    const message = text('message');
    // Placed first, so it becomes the top row. An empty message adds no property, as spreading an
    // empty string adds nothing.
    invoices.unshift({ number, customer: text('customer'), amount, state, ...(message && { message }) });
    changed();
    phone.back();
  }
  const message = view('textarea', { id: 'message', name: 'message', placeholder: 'Message', rows: 3 });
  return view(
    'main',
    {},
    bar(phone, 'New invoice'),
    view(
      'form',
      { class: 'scroll', submit: save, novalidate: true },
      field('Customer', { id: 'customer', name: 'customer', autocomplete: 'off' }),
      field('Amount', { id: 'amount', name: 'amount', inputmode: 'decimal', autocomplete: 'off' }),
      view('label', {}, view('span', {}, 'Message'), message),
      field('PIN', { id: 'pin', name: 'pin', type: 'password', inputmode: 'numeric', autocomplete: 'off' }),
      view(
        'label',
        { class: 'choice' },
        view('input', { id: 'send', name: 'send', type: 'checkbox', checked: true }),
        view('span', {}, 'Send it at once'),
      ),
      problem,
      view('button', { id: 'save', class: 'primary' }, 'Save'),
    ),
  );
}

/** A web page inside the app. */
function termsPage(phone: Phone): Screen {
  // As a frame of the phone's page, it is among the `webViews` of a session, where a client can
  // run scripts in it.
  const page = view('iframe', { id: 'terms', src: './terms.html', title: 'Terms' });
  return view('main', {}, bar(phone, 'Terms'), page);
}

/**
 * Returns at once; the answer arrives through `act`, which is called only on agreement. `close`
 * may name `dialog` before it is declared because it runs no earlier than a click.
 */
function ask(question: string, answer: string, act: () => void): void {
  const close = () => dialog.remove();
  const agree = () => {
    close();
    act();
  };
  const dialog = view(
    'div',
    { class: 'backdrop' },
    view(
      'div',
      { class: 'dialog', role: 'alertdialog' },
      view('p', {}, question),
      view('button', { id: 'cancel', click: close }, 'Cancel'),
      view('button', { id: 'agree', click: agree }, answer),
    ),
  );
  // Needs a screen that is already in `#app`. The dialog becomes part of that screen and goes away
  // with it.
  document.querySelector('#app main')!.append(dialog);
}

export const invoicesApp: App = {
  id: 'com.example.invoices',
  name: 'Invoices',
  icon: icon('document'),
  open(phone) {
    invoices = firstInvoices();
    return logIn(phone);
  },
  /** "invoices://invoice/1048" */
  follow(phone, { protocol, host, pathname }) {
    if (protocol !== 'invoices:') return undefined;
    // A link can arrive before the app was ever opened, when there are no invoices to search yet.
    if (!invoices.length) invoices = firstInvoices();
    const invoice = invoices.find(({ number }) => host === 'invoice' && `/${number}` === pathname);
    return invoice ? details(phone, invoice, () => {}) : list(phone);
  },
};
