import type { FormSamples } from '../forms/form-samples.ts';

const field =
  'find_one({selector_type: "element", tag_name: "input", label: "Search", inputElementType: "text", uuid: "search"})';

export default {
  edited: {
    'One key': `${field}.send_keys({"key":"s","ctrlKey":true,"mac":{"key":"s","metaKey":true}})`,
    'Several keys': `${field}.send_keys({"key":"a"},{"key":"b"},{"key":"Enter"})`,
  },
} satisfies FormSamples;
