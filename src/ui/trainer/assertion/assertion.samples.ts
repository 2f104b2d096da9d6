import {
  addAssertionStep,
  assertAgainstVariable,
  assertOnCookie,
  assertOnPage,
} from '../../../trainer/store/actions/assertions.ts';
import { setCookieOptions, setSelectionTarget } from '../../../trainer/store/slices/selections.ts';
import type { FormSamples } from '../forms/form-samples.ts';

const button = 'find_one({selector_type: "element", tag_name: "button", text: "Pay €720.00", uuid: "pay"})';
const cookies = [
  { name: 'session', value: 'c2Vzc2lvbg', domain: 'shop.example', path: '/', expires: -1 },
  { name: 'theme', value: 'dark', domain: 'shop.example', path: '/', expires: 1893456000 },
];
export const pickedButton = {
  listener: 'mouse-select',
  selectionType: 'element',
  contextInfo: { frameId: 0, tabId: 'initial', windowId: 1 },
  findDescriptor: {
    type: 'find_one',
    selector: { selector_type: 'element', tag_name: 'button', text: 'Pay €720.00', uuid: 'pay' },
  },
  availableAttrProps: {
    innerText: 'Pay €720.00',
    tagName: 'BUTTON',
    className: 'button primary',
    id: 'pay',
    type: 'submit',
    disabled: 'false',
  },
  availableCssProps: { color: 'rgb(255, 255, 255)', 'background-color': 'rgb(90, 83, 199)' },
};

export default {
  edited: {
    Text: `${button}.extract_attribute("innerText").evaluate_condition("contains", "€720.00").assert()`,
    Presence: `${button}.evaluate_presence("present").assert()`,
    'Wait until':
      'find_one({selector_type: "element", tag_name: "button", text: "Pay", uuid: "pay"}, {"autoHealOptions":{"isAutoHealAuthorized":false},"trainingHints":{"selectorEvalMillis":4},"waitUntil":{"timeoutSeconds":60}}).evaluate_presence("present").assert()',
    Style: `${button}.extract_attribute("color", {extraction_type: "css"}).evaluate_condition("equals", "red", {"caseInsensitive":true}).assert({"onFailure":"FailTestAtEnd","observationScope":"element"})`,
    Address:
      'get_current_location().extract_attribute("pathname").evaluate_condition("ends_with", "/paid").assert()',
    Condition: `${button}.extract_attribute("disabled").evaluate_condition("equals", "true").conditional_if()`,
  },
  created: {
    'What to check': () => [addAssertionStep()],
    'An element has been picked': () => [addAssertionStep(), setSelectionTarget(pickedButton)],
    'Cookie to choose': () => [addAssertionStep(), setCookieOptions(cookies)],
    Cookie: () => [addAssertionStep(), assertOnCookie(cookies[1]!)],
    Variable: () => [addAssertionStep(), assertAgainstVariable()],
    GenAI: () => [addAssertionStep(), assertOnPage()],
  },
} satisfies FormSamples;
