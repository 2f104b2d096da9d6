import { insertRemoveCookieStep, insertSetCookieStep } from '../../../trainer/store/actions/cookies.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: {
    'Name and value': 'set_cookie({name: "invoice", value: "{{@invoice}}"})',
    'Advanced options':
      'set_cookie({domain: ".example.com", expiry: 1900000000, http_only: false, name: "sid", path: "/", same_site: "no_restriction", secure: true, value: "1"})',
    Remove: 'remove_cookie({ name : "sid" })',
  },
  created: { Set: () => [insertSetCookieStep()], Remove: () => [insertRemoveCookieStep()] },
} satisfies FormSamples;
