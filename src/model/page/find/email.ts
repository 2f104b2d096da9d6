/*
 * Brings an e-mail find into its normalized shape and writes that shape as script text. The result
 * of the first function can go straight into the second, which has no use for the type field.
 */
import { buildEmailSelectorString } from '../selectors/email-selectors.ts';
import { buildStepArgumentString } from '../text/script-text.ts';
import type { EmailFindDescriptor, NormalizedFindEmailDescriptor } from './types.ts';

export function convertToNormalizedFindEmailDescriptor(
  descriptor: EmailFindDescriptor,
): NormalizedFindEmailDescriptor {
  const { emailConfiguration, emailSelector } = descriptor;
  // The spread comes second, so a selector_type within emailSelector would win. Without a
  // configuration the key is left out altogether.
  return {
    type: 'email',
    selector: { selector_type: 'email', ...emailSelector },
    ...(emailConfiguration && { configuration: emailConfiguration }),
  };
}

export function buildFindEmailDescriptorString(
  descriptor: Omit<NormalizedFindEmailDescriptor, 'type'>,
): string {
  const configuration = buildStepArgumentString({ params: descriptor.configuration, legacy: false });
  // Empty text for the configuration drops that part, comma included, while an empty object is
  // still written as "configuration: {}".
  return `{selector: ${buildEmailSelectorString(descriptor.selector)}${
    configuration ? `, configuration: ${configuration}` : ''
  }}`;
}
