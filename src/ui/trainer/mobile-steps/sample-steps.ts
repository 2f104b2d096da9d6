import type { Flow } from '../../../model/steps/index.ts';

const selectorOf = (text: string, fields: object = {}) => ({
  uuid: text,
  android: { class: 'android.widget.Button', text, xpath: `//${text}`, ...fields },
});

/** How a step finds the element with the text. */
export const sampleFind = (text: string, fields?: object) => ({
  findType: 'find_one',
  findTarget: { selector: selectorOf(text, fields) },
});

/** A mobile test of one step, by the step's name. */
export const mobileFlow = (name: string, descriptor: object): Flow => ({
  flow_type: 'mobile',
  json_steps: { steps: [{ [name]: descriptor }] },
});
