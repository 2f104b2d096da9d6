/*
 * Serves products, accounts and invoices as JSON from memory. A post to /keys makes an account,
 * and the account and invoice routes find it again by the bearer token. Handlers count on refuse
 * not returning, and what is thrown goes to answerFailure.
 */
import { randomUUID } from 'node:crypto';
import { type Context, Hono } from 'hono';
import { answerFailure, jsonBody, refuse } from './answers.ts';

interface Invoice {
  id: number;
  customer: string;
  amount: number;
  /** With what a discount leaves of the amount. */
  total: number;
  currency: 'EUR';
  status: 'open' | 'sent';
}

interface Account {
  name: string;
  invoices: Map<number, Invoice>;
}

/** Everybody may read them. */
const products = [
  { id: 'gardening', name: 'An hour of gardening', price: 90 },
  { id: 'delivery', name: 'Delivery', price: 25 },
];

/** Nobody needs an older one than the last of these. */
const mostAccounts = 100;
/**
 * This limit holds for each account, the one above for the whole service.
 */
const mostInvoices = 1000;

/**
 * The sample shop as a program sees it, to write tests of APIs on. Whoever asks for a key gets an account of their
 * own, which is gone when the service ends.
 */
export function sampleShopApi(): Hono {
  const accounts = new Map<string, Account>();
  // Shared by all accounts: the first invoice gets 1042, and a deleted number is not given again.
  let lastInvoice = 1041;
  const app = new Hono().basePath('/api');
  app.onError(answerFailure);

  const accountOf = (context: Context): Account => {
    // A missing header or another scheme ends in the same 401 as an unknown key.
    const key = /^Bearer (.+)$/i.exec(context.req.header('authorization') ?? '')?.[1] ?? '';
    return accounts.get(key) ?? refuse(401, 'Send the key of your account as a bearer token.');
  };
  // Looks only among the caller's own invoices, so the number of somebody else's gives 404, as
  // does an id that is not a number.
  const invoiceOf = (context: Context): Invoice =>
    accountOf(context).invoices.get(Number(context.req.param('id'))) ??
    refuse(404, 'There is no such invoice.');

  app.get('/products', context => context.json({ products }));
  app.get('/products/:id', context => {
    const product = products.find(({ id }) => id === context.req.param('id'));
    return context.json(product ?? refuse(404, 'There is no such product.'));
  });
  app.post('/keys', async context => {
    const { name } = await jsonBody(context);
    if (typeof name !== 'string' || !name) refuse(400, 'The account needs a "name".');
    const key = randomUUID();
    accounts.set(key, { name, invoices: new Map() });
    // A Map keeps the order of insertion, so the first key is the account made earliest, however
    // recently it was used. The 101st account pushes it out.
    const [oldest] = accounts.keys();
    if (accounts.size > mostAccounts) accounts.delete(oldest!);
    return context.json({ key }, 201);
  });
  app.get('/account', context => {
    const { name, invoices } = accountOf(context);
    return context.json({ name, invoices: invoices.size });
  });
  app.get('/invoices', context => context.json({ invoices: [...accountOf(context).invoices.values()] }));
  app.post('/invoices', async context => {
    const { invoices } = accountOf(context);
    const isJson = context.req.header('content-type')?.includes('json');
    // A form gives its fields as text, which is why the numbers are converted below.
    const given = isJson ? await jsonBody(context) : await context.req.parseBody();
    const { customer, amount, discount = 0 } = given;
    const [net, percent] = [Number(amount), Number(discount)];
    if (typeof customer !== 'string' || !customer) refuse(400, 'The invoice needs a "customer".');
    // Put as a negation so that NaN is refused too: "abc" becomes NaN, and NaN > 0 is false.
    if (!(net > 0)) refuse(400, 'The "amount" has to be a number above 0.');
    if (!(percent >= 0 && percent <= 100)) refuse(400, 'The "discount" is a percentage.');
    if (invoices.size >= mostInvoices) refuse(409, 'Delete an invoice first.');
    // The product is the total in cents: 19.99 less 10 percent gives 1799.1, rounded to 1799, so
    // 17.99.
    const total = Math.round(net * (100 - percent)) / 100;
    const invoice: Invoice = {
      id: ++lastInvoice,
      customer,
      amount: net,
      total,
      currency: 'EUR',
      status: 'open',
    };
    invoices.set(invoice.id, invoice);
    return context.json(invoice, 201);
  });
  app.get('/invoices/:id', context => context.json(invoiceOf(context)));
  app.delete('/invoices/:id', context => {
    // invoiceOf refuses an unknown number first, so deleting the same invoice twice gives 404 the
    // second time.
    accountOf(context).invoices.delete(invoiceOf(context).id);
    return context.body(null, 204);
  });
  // Has to stay last, as handlers run in the order of their registration and this one fits every
  // path.
  app.all('*', () => refuse(404, 'The shop has no such address.'));
  return app;
}
