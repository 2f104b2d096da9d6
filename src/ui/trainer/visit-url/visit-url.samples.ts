import { getVisitUrlCreationPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: {
    Address: 'visit_url("shop.example.com/invoices?page=2")',
    'With a variable in it': 'visit_url("https://shop.example.com/{{@invoice}}")',
    Variable: 'visit_url(user.invoice)',
  },
  created: { New: () => [trainerNavigation(getVisitUrlCreationPath())] },
} satisfies FormSamples;
