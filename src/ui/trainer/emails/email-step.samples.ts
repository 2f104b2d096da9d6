import { selectTargetElementForVariable } from '../../../trainer/store/actions/use-variables.ts';
import {
  getAddEmailPath,
  getEmailStepCreatePath,
  getUseEmailPath,
  trainerNavigation,
} from '../../../trainer/store/navigation.ts';
import { EmailActionTypeNames } from '../../../trainer/store/slices/emails.ts';
import { setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const find = (fields: string, configuration = '') =>
  `find_email({selector: {${fields}, selector_type: "email"}${configuration}})`;
const lookback = ', configuration: {externalEmailPreferences: {lookbackTimeMs: 5400000}}';
const contains =
  ', configuration: {emailPreferences: {subject: [{comparator: "contains", value: "Invoice"}]}}';
const findDescriptor = {
  type: 'email',
  emailSelector: {
    selector_type: 'email',
    from: 'shop@example.test',
    subject: 'Your invoice',
    to_received: 'sample@mail.example.test',
  },
};
const field = {
  findDescriptor: {
    type: 'find_one',
    selector: { selector_type: 'element', tag_name: 'input', label: 'Email', uuid: 'email' },
  },
};
const button = {
  findDescriptor: {
    type: 'find_one',
    selector: { selector_type: 'element', tag_name: 'button', text: 'Send', uuid: 'send' },
  },
};

export default {
  edited: {
    'A mail to the test': `${find('from: "a@b.c", subject: "Hi"')}.open_email("tab")`,
    'A mail to the workspace': `${find('from: "a@b.c", to_received: "x@mail.test"', lookback)}.open_email("tab")`,
    'Words of the subject': `${find('from: "a@b.c"', contains)}.open_email("tab")`,
  },
  created: {
    'A mail to check': () => [
      { type: EmailActionTypeNames.RECORD_ASSERT_EMAIL, assertionTarget: {}, findDescriptor },
      trainerNavigation(getEmailStepCreatePath()),
    ],
    'A new mailbox': () => [trainerNavigation(getAddEmailPath())],
    'A field for an address is picked': () => [
      selectTargetElementForVariable(),
      trainerNavigation(getUseEmailPath()),
    ],
    'An address for a field': () => [trainerNavigation(getUseEmailPath()), setSelectionTarget(field)],
    'No field for an address': () => [trainerNavigation(getUseEmailPath()), setSelectionTarget(button)],
  },
} satisfies FormSamples;
