/*
 * Reads each `Set-Cookie` line of a response into name, value and attributes and sets it in the
 * browser, one after another, under the address that the response came from.
 */
import type { StepRun } from '../step-run.ts';

/** Gives the browser the cookies of a response, so that pages find the login that a request has made. */
export async function takeCookies(response: Response, run: StepRun): Promise<void> {
  const page = run.frame.page();
  for (const line of response.headers.getSetCookie()) {
    const [pair = '', ...rest] = line.split(';').map(part => part.trim());
    const [name, value] = splitOnce(pair);
    const attributes = new Map(
      rest.map(part => splitOnce(part)).map(([key, text]) => [key.toLowerCase(), text]),
    );
    const age = attributes.get('max-age');
    // `Max-Age` goes before `Expires`. With neither, the date is NaN and left out below, which
    // makes it a cookie of the session.
    const expires = age
      ? Date.now() / 1000 + Number(age)
      : Date.parse(attributes.get('expires') ?? '') / 1000;
    const sameSite = attributes.get('samesite');
    await page.makeCDPCall('Network.setCookie', {
      name,
      value,
      url: response.url,
      domain: attributes.get('domain'),
      path: attributes.get('path'),
      secure: attributes.has('secure'),
      httpOnly: attributes.has('httponly'),
      ...(Number.isFinite(expires) && { expires }),
      ...(sameSite && { sameSite: sameSite.charAt(0).toUpperCase() + sameSite.slice(1).toLowerCase() }),
    });
  }
}

function splitOnce(text: string): [string, string] {
  // Only the first `=` parts the two, so `a=b=c` gives `a` and `b=c`.
  const at = text.indexOf('=');
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + 1)];
}
