/*
 * Sample steps for the echo form: a message with a variable, a heading with escaped characters,
 * and a new step.
 */
import { addEchoStep } from '../../../trainer/store/actions/echo.ts';
import type { FormSamples } from '../forms/form-samples.ts';

export default {
  edited: {
    Message: 'echo("generated value: {{@invoice}}")',
    'Heading with lines': 'echo("# Invoices\\nand \\"more\\"")',
  },
  created: { New: () => [addEchoStep()] },
} satisfies FormSamples;
