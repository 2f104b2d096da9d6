import type { FormSamples } from '../forms/form-samples.ts';
import { mobileFlow, sampleFind } from '../mobile-steps/sample-steps.ts';

const field = (text: string, fields?: object) =>
  sampleFind(text, { class: 'android.widget.EditText', ...fields });

export default {
  edited: {
    Text: mobileFlow('EnterText', { text: 'ada@example.com', find: field('Email'), clearExistingText: true }),
    Password: mobileFlow('EnterText', {
      text: 'secret',
      find: field('Password', { password: 'true' }),
      useSetValue: true,
    }),
  },
} satisfies FormSamples;
