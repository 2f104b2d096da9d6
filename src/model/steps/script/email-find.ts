import type { EmailFindDescriptor } from '../../page/index.ts';

const isEmpty = (record: object | undefined): boolean => !record || Object.keys(record).length === 0;

/** An e-mail find without its empty preferences, which an edited form leaves behind. */
export function cleanEmailFindDescriptorTree<Find extends Partial<EmailFindDescriptor>>(
  descriptor: Find,
): Find {
  const copy = { ...descriptor };
  const { emailConfiguration } = copy;
  if (emailConfiguration && isEmpty(emailConfiguration.emailPreferences)) {
    delete emailConfiguration.emailPreferences;
  }
  if (emailConfiguration && isEmpty(emailConfiguration.externalEmailPreferences)) {
    delete emailConfiguration.externalEmailPreferences;
  }
  if (isEmpty(emailConfiguration)) delete copy.emailConfiguration;
  return copy;
}
