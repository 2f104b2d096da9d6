/*
 * Builds the sample records of one workspace as pairs of a kind and a record. The addresses given
 * to sampleRecords go into the deployment, the API test and the mails. Records refer to one
 * another by ids written out as text, so an id and the places that name it have to change
 * together.
 */
import { sampleDocuments } from './databases.ts';
import { type Mail, receivedMail } from './mailboxes.ts';
import { sampleApiTest } from './sample-api-test.ts';
import { sampleAppFiles } from './sample-phone/sample-records.ts';

/**
 * The sample uploads are stored under this id too, and the SQL snippet derives the id of its
 * database connection from it.
 */
export const sampleWorkspace = 'sample-workspace';

/** The addresses of the sites to which sample records lead. */
export interface Sites {
  /**
   * Without a slash at the end, since paths such as /invoices.html are appended to it.
   */
  sampleShop: string;
  mail: string;
}

export type FirstRecord = [kind: string, record: { id: string; [field: string]: unknown }];

/**
 * Snippet bodies are stored as the Base64 of their UTF-8 text.
 */
const encoded = (code: string) => Buffer.from(code).toString('base64');

/** The shop's page for security codes knows the same secret. */
const oneTimeCodeSecret = 'JBSWY3DPEHPK3PXP';

/**
 * Spread into both credentials records, so the log-in with codes differs only by its type and its
 * added secret.
 */
const logIn = { username: 'author@example.test', password: 'sample-password' };

/**
 * Each row becomes a scenario: "name" is its title, and every other field turns into a variable of
 * the same name. A field added here therefore reaches the scenarios without further code.
 */
const customers = [
  { name: 'A regular customer', customer: 'Garden Café', hours: '8', email: 'garden@example.test' },
  { name: 'A new customer', customer: 'Blue Bicycle Club', hours: '1', email: 'bicycles@example.test' },
  { name: 'A name with signs', customer: 'Hill & Sons', hours: '120', email: 'hill+sons@example.test' },
];

/**
 * Mails have an age instead of a date: 26 * 60 puts the invoice a day and two hours before the
 * call.
 */
const mailsOf = (shop: string): (Mail & { minutesAgo: number })[] => [
  {
    minutesAgo: 3 * 24 * 60,
    from: 'shop@example.test',
    subject: 'Welcome to the sample shop',
    html: '<h1>Welcome</h1><p>Your customer number is <b id="number">20417</b>.</p>',
  },
  {
    minutesAgo: 26 * 60,
    from: 'billing@example.test',
    subject: 'Invoice 1001',
    html: `<h1>Invoice 1001</h1><p>8 hours of gardening: <b>€720.00</b></p>
<p><a href="${shop}/invoices.html">All invoices</a></p>`,
  },
  {
    minutesAgo: 12,
    from: 'security@example.test',
    subject: 'Your log-in code',
    text: 'Your code is 482913. It is good for ten minutes.',
  },
];

/** One of everything that a step, a form or the settings of a session can use. */
export function sampleRecords({ sampleShop, mail }: Sites): FirstRecord[] {
  // own('shop', ...) gets the id sample-shop, which the deployment names as its application_id.
  // The fields are spread last, so an id or name among them would replace the one set here.
  const own = (id: string, name: string, fields: object) => ({
    id: `sample-${id}`,
    name,
    organization_id: sampleWorkspace,
    ...fields,
  });
  // Made ahead of the list because both its own record and each received mail need it.
  const mailbox = own('mailbox', 'Sample mailbox', {
    description: 'Keeps its address, and what comes to it.',
    lifespan: 'permanent',
    context_id: 'sample-mailbox',
    email_address: 'sample@mail.example.test',
  });
  return [
    ['application', own('shop', 'Sample shop', { description: 'A small shop to train tests on.' })],
    [
      'environment',
      own('staging', 'Staging', {
        variables: { customer: 'Garden Café', greeting: 'Hello {{alnum:4}}', discount: 'SPRING-10' },
      }),
    ],
    [
      'deployment',
      own('deployment', 'Sample shop on staging', {
        application_id: 'sample-shop',
        environment_id: 'sample-staging',
        uri: `${sampleShop}/`,
      }),
    ],
    ['credentials', own('log-in', 'Shop log-in', { type: 'basic', properties: logIn })],
    [
      'credentials',
      own('log-in-with-codes', 'Shop log-in with one-time codes', {
        type: 'basic_with_totp',
        properties: { ...logIn, totp_secret: oneTimeCodeSecret },
      }),
    ],
    [
      'dataTable',
      own('customers', 'Customers', { scenario_ids: customers.map((_, at) => `sample-customer-${at + 1}`) }),
    ],
    ...customers.map(({ name, ...values }, at): FirstRecord => {
      // "name" is already taken out, so the first row gives three variables: customer, hours and
      // email.
      const variables = Object.entries(values).map(([variable, value]) => ({ name: variable, value }));
      // Counts from 1 over the same array as the table's scenario_ids, so sample-customer-1 is the
      // first row in both places.
      return ['scenario', own(`customer-${at + 1}`, name, { table_id: 'sample-customers', variables })];
    }),
    [
      'snippet',
      own('amount-with-tax', 'Amount with tax', {
        snippet_type: 'javascript',
        reusable: true,
        description: 'Adds the tax to an amount.',
        body: encoded('return (Number(amount) * (1 + Number(percent) / 100)).toFixed(2);'),
        parameters: [
          { id: 'amount', name: 'amount', default_value: '100' },
          { id: 'percent', name: 'percent', default_value: '19' },
        ],
      }),
    ],
    [
      'snippet',
      own('orders-by-status', 'Orders by status', {
        snippet_type: 'sql',
        reusable: true,
        description: 'The orders of the sample database that have this status.',
        body: encoded('SELECT id, total FROM orders WHERE status = :status ORDER BY id'),
        parameters: [{ id: 'status', name: 'status', default_value: 'open' }],
        database_connection_id: `${sampleWorkspace}-database`,
      }),
    ],
    ...sampleApiTest(sampleWorkspace, sampleShop),
    ...sampleAppFiles.map(
      (file): FirstRecord => ['mobileAppFile', { ...file, organization_id: sampleWorkspace }],
    ),
    ['databaseConnection', own('documents', 'Sample documents', sampleDocuments)],
    ['mailbox', mailbox],
    ...mailsOf(sampleShop).map(({ minutesAgo, ...sent }, at): FirstRecord => {
      // "sent" no longer holds minutesAgo, which serves only to work out the time below.
      const received = receivedMail(`sample-mail-${at + 1}`, mailbox, sent, mail);
      // Set after the spread, so this time wins over one that receivedMail may have given. Twelve
      // minutes are 720000 milliseconds before now.
      return ['executionInput', { ...received, received_time: Date.now() - minutesAgo * 60_000 }];
    }),
  ];
}
