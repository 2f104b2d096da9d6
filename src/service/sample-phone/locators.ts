import { ProtocolError } from './protocol-error.ts';
import { sampleApp } from './sample-phone.ts';
import type { PhoneSystem } from './systems.ts';

type Locator = (value: string) => string;

const quoted = (text: string): string => {
  if (!text.includes('"')) return `"${text}"`;
  return `concat("${text.replaceAll('"', `", '"', "`)}")`;
};

const clause = /^\s*(\w+)\s*==\s*(["'])(.*)\2\s*$/;

/** Equalities that are joined by "AND": as much as the trainer asks for. */
function fromPredicate(predicate: string): string {
  const conditions = predicate.split(/\s+AND\s+/).map(text => {
    const [, name, , value = ''] = clause.exec(text) ?? [];
    if (!name)
      throw new ProtocolError('invalid argument', `The sample phone does not understand: ${predicate}`);
    return `@${name}=${quoted(value)}`;
  });
  return `//*[${conditions.join(' and ')}]`;
}

/** The locators of the protocol as XPath. */
const locators: Record<PhoneSystem, Record<string, Locator>> = {
  android: {
    xpath: value => value,
    'class name': value => `//*[@class=${quoted(value)}]`,
    'accessibility id': value => `//*[@content-desc=${quoted(value)}]`,
    id: value => `//*[@resource-id=${quoted(value.includes(':id/') ? value : `${sampleApp}:id/${value}`)}]`,
  },
  ios: {
    // The server finds from the app on; what its page source wraps around the app is not there for it.
    xpath: value => value.replace(/^\/(?!\/)/, '/AppiumAUT/'),
    'class name': value => `//*[@type=${quoted(value)}]`,
    'accessibility id': value => `//*[@name=${quoted(value)}]`,
    id: value => `//*[@name=${quoted(value)}]`,
    '-ios predicate string': fromPredicate,
  },
};

export function findsBy(system: PhoneSystem, using: string, value: string): string {
  const locator = locators[system][using];
  if (!locator) throw new ProtocolError('invalid argument', `The sample phone does not find by "${using}".`);
  return locator(value);
}
