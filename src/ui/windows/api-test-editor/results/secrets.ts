import { HIDDEN_VALUE } from '../../../../model/page/index.ts';

const sensitiveNames = /^(proxy-)?authorization$|cookie|passw|secret|token|api[-_]?key|credential/i;

/** Headers and fields whose value lets others in. */
export const isSensitiveName = (name: string): boolean => sensitiveNames.test(name);

/** Short ones would hide half of every text. */
const isTelling = (secret: string) => secret.length > 3;

export const holdsSecret = (text: string, secrets: readonly string[]): boolean =>
  secrets.some(secret => isTelling(secret) && text.includes(secret));

export function maskSecrets(text: string, secrets: readonly string[]): string {
  return secrets
    .filter(isTelling)
    .sort((a, b) => b.length - a.length)
    .reduce((masked, secret) => masked.replaceAll(secret, HIDDEN_VALUE), text);
}
