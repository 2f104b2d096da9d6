import type { AuthSession } from '../settings/secret-settings.ts';

/** Times are in seconds, with fractions; negative once they are past, 0 for what is not there. */

const secondsUntil = (time: number | undefined): number =>
  time === undefined ? 0 : time - Date.now() / 1000;

export const accessTokenTimeLeft = (session?: AuthSession): number =>
  secondsUntil(session?.accessTokenExpiresAtSeconds);

/** A provider that does not say when a refresh token ends says so when it refuses it. */
export function refreshTokenTimeLeft({
  refreshToken,
  refreshTokenExpiresAtSeconds,
}: Partial<AuthSession> = {}): number {
  if (!refreshToken) return 0;
  return refreshTokenExpiresAtSeconds ? secondsUntil(refreshTokenExpiresAtSeconds) : Number.POSITIVE_INFINITY;
}

/** The access token is renewed until the refresh token ends, and the session ends with it. */
export const sessionTimeLeft = (session?: AuthSession): number =>
  session?.refreshToken ? refreshTokenTimeLeft(session) : accessTokenTimeLeft(session);

/** For people: "4 minutes, 10 seconds". */
export function readableTime(seconds: number, language = 'en'): string {
  if (!Number.isFinite(seconds)) return '';
  const whole = Math.max(0, Math.round(seconds));
  return new Intl.DurationFormat(language, {
    style: 'long',
    secondsDisplay: whole < 60 ? 'always' : 'auto',
  }).format({
    days: Math.floor(whole / 86_400),
    hours: Math.floor(whole / 3600) % 24,
    minutes: Math.floor(whole / 60) % 60,
    seconds: whole < 3600 ? whole % 60 : 0,
  });
}
