/** What the sample app is about. */
export interface Invoice {
  number: number;
  customer: string;
  amount: number;
  state: string;
  message?: string;
}

const customers = [
  'Blue Bicycle Club',
  'Harbour Bakery',
  'Linden School',
  'North Garden',
  'Old Mill Theatre',
  'Riverside Clinic',
  'Corner Bookshop',
  'Sunrise Laundry',
  'Maple Street Kitchen',
  'Lighthouse Hotel',
  'Green Lane Nursery',
  'Station Café',
];
const amounts = [1200, 340, 2115, 86, 990, 450, 75, 1830, 260, 3400, 615, 120];
const months = ['December', 'November', 'October', 'September'];

/** The same ones after each start of the app, the newest first. */
export const firstInvoices = (): Invoice[] =>
  Array.from({ length: 48 }, (_, at) => ({
    number: 1048 - at,
    customer: customers[at % customers.length]!,
    // Another one for each invoice of a customer.
    amount: amounts[at % amounts.length]! + Math.floor(at / amounts.length) * 15,
    state: at ? `Paid on ${28 - (at % 12) * 2} ${months[Math.floor(at / 12)]}` : 'Sent today',
  }));

export const euros = (amount: number): string =>
  `€ ${amount.toLocaleString('en', { minimumFractionDigits: amount % 1 ? 2 : 0 })}`;
