/*
 * Sample scripts for editing a select step, one for each kind of choice.
 */
import type { FormSamples } from '../forms/form-samples.ts';

/**
 * Shared by the samples, so that they differ only in the option. An index of 2 alone opens as
 * position 3.
 */
const list = 'find_one({selector_type: "element", tag_name: "select", label: "Customer", uuid: "customer"})';

export default {
  edited: {
    'Recorded choice': `${list}.select({index: 2, selector_type: "select", text: "Blue Bicycle Club", uuid: "o1", value: "blue"}, "exact")`,
    'Any option': `${list}.select({selector_type: "select", uuid: "o1"}, "any")`,
    Position: `${list}.select({index: 2, selector_type: "select", uuid: "o1"}, "exact")`,
    Variable: `${list}.select({selector_type: "select", text: "{{@user.invoice}}", uuid: "o1"}, "exact")`,
  },
} satisfies FormSamples;
