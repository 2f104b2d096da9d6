import type { FormSamples } from '../forms/form-samples.ts';

const flow = {
  invariant_id: 'customer',
  flow_type: 'zerezuzezo',
  reusable: true,
  description: 'Add a customer',
  script: 'echo("{{@flow.name}}")',
};

export default {
  edited: {
    'Flow with parameters': {
      ...flow,
      parameters: [
        { name: 'name', default_value: 'Ada Lovelace' },
        { name: 'city', default_value: 'from {{@user.invoice}}' },
      ],
    },
    'Flow without parameters': flow,
  },
} satisfies FormSamples;
