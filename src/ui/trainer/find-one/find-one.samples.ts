import type { FormSamples } from '../forms/form-samples.ts';

const element = (tag: string, fields: string) =>
  `find_one({selector_type: "element", tag_name: "${tag}", ${fields}, uuid: "${tag}"})`;
const password = element('input', 'label: "Password", inputElementType: "password"');
const field = element('input', 'label: "Email", inputElementType: "email"');
const card = element('li', 'text: "Invoice 2043"');

export default {
  edited: {
    Click: `${element('button', 'text: "Log in"')}.click()`,
    'Enter text': `${field}.enter_text("ada+{{alphaLower:4}}@example.com")`,
    'Enter a password': `${password}.enter_text("hunter2")`,
    'Enter a variable': `${field}.enter_text(user.invoice)`,
    'Click and hold': `${card}.click_and_hold({isHtml5:true})`,
    Release: `${card}.release({"isHtml5":false,"steps":12})`,
  },
} satisfies FormSamples;
