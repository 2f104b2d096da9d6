import type { Protocol } from 'puppeteer-core';
import { type CookieSelector, say } from '../../model/page/index.ts';
import { Undecided } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';

export type PageCookie = Protocol.Network.Cookie;

/** The cookies that the page and its frames send along. */
export async function pageCookies(run: StepRun): Promise<PageCookie[]> {
  const page = run.frame.page();
  const urls = [...new Set(page.frames().map(frame => frame.url()))].filter(url => url.startsWith('http'));
  return (await page.makeCDPCall<Protocol.Network.GetCookiesResponse>('Network.getCookies', { urls }))
    .cookies;
}

export async function findCookie(run: StepRun, selector: CookieSelector): Promise<PageCookie | undefined> {
  const name = run.text(selector.name);
  if (!name) throw new Undecided(say`The step does not say which cookie it means.`);
  return (await pageCookies(run)).find(cookie => cookie.name === name);
}

/** By the names that the trainer's forms and the service use for a cookie's parts. */
export function readCookie(cookie: PageCookie, attribute: string): unknown {
  const parts: Record<string, unknown> = {
    ...cookie,
    expiry: cookie.expires,
    http_only: cookie.httpOnly,
    same_site: cookie.sameSite,
  };
  return parts[attribute];
}
