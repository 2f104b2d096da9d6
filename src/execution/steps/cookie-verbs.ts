import type { Protocol } from 'puppeteer-core';
import { quoted, say } from '../../model/page/index.ts';
import { CookieUtils } from '../../model/steps/script/index.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { pageCookies } from '../values/cookies.ts';
import type { Verbs } from './verbs.ts';

const sameSites: Record<string, string> = {
  strict: 'Strict',
  lax: 'Lax',
  none: 'None',
  no_restriction: 'None',
};

export const cookieVerbs: Verbs<'set_cookie' | 'remove_cookie' | 'clear_cookies'> = {
  set_cookie: async ({ name, value, options }, run) => {
    const { url, sameSite, domain, path, ...rest } = run.value(options);
    const page = run.frame.page();
    const cookie = {
      ...rest,
      name: run.text(name),
      value: run.text(value),
      ...(domain && { domain }),
      ...(path && { path }),
      // Without an address or a domain nobody knows whose cookie it is.
      ...((url || !domain) && { url: url || page.url() }),
      ...(sameSite && { sameSite: sameSites[sameSite.toLowerCase()] }),
    };
    const refused =
      CookieUtils.refusedCharacter(cookie.name, 'name') ??
      CookieUtils.refusedCharacter(cookie.value, 'value');
    if (refused)
      throw new StepFailure(say`The cookie ${quoted(cookie.name)} holds ${quoted(refused)}, which none can.`);
    const { success } = await page.makeCDPCall<Protocol.Network.SetCookieResponse>(
      'Network.setCookie',
      cookie,
    );
    if (!success) throw new StepFailure(say`The browser did not take the cookie ${quoted(cookie.name)}.`);
    return say`Set the cookie ${quoted(cookie.name)}.`;
  },

  remove_cookie: async ({ name }, run) => {
    const wanted = run.text(name);
    const count = await remove(run, cookie => cookie === wanted);
    if (count) return say`Removed the cookie ${quoted(wanted)}.`;
    const said = say`There was no cookie ${quoted(wanted)}.`;
    return { said, remark: said };
  },

  clear_cookies: async (_descriptor, run) => {
    const count = await remove(run, () => true);
    return count === 1 ? say`Removed 1 cookie of the page.` : say`Removed ${count} cookies of the page.`;
  },
};

async function remove(run: StepRun, isMeant: (name: string) => boolean): Promise<number> {
  const cookies = (await pageCookies(run)).filter(({ name }) => isMeant(name));
  const page = run.frame.page();
  for (const { name, domain, path, partitionKey } of cookies) {
    await page.makeCDPCall('Network.deleteCookies', {
      name,
      domain,
      path,
      ...(partitionKey && { partitionKey }),
    });
  }
  return cookies.length;
}
