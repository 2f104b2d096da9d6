import type { ChromePage } from './chrome-page.ts';

/** Permissions as the application is asked for them, and the features of a frame that each opens. */
const features: Record<string, string[]> = {
  geolocation: ['geolocation'],
  media: ['camera', 'microphone'],
  'clipboard-read': ['clipboard-read'],
  'clipboard-sanitized-write': ['clipboard-write'],
  'display-capture': ['display-capture'],
  fullscreen: ['fullscreen'],
};

/** A view's page may use what its session's rule grants the web application, and pages of other sites nothing. */
export function allowedFeatures(
  { role, session }: ChromePage,
  origins: { local: string; webApplication: string },
): string {
  const isLocal = role.kind === 'local';
  const origin = isLocal ? origins.local : origins.webApplication;
  return Object.entries(features)
    .filter(([permission]) => isLocal || session.isPermitted(`${origin}/`, permission))
    .flatMap(([, names]) => names.map(name => `${name} ${origin}`))
    .join('; ');
}
