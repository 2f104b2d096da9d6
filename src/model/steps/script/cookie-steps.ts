/*
 * Models the setting, removing and clearing of cookies. The set step renames `expiry`, `http_only`
 * and `same_site` to the names its descriptor uses, and renames them back in one record that
 * serves both the script text and the YAML. It keeps name and value as given and normalizes them
 * only for the descriptor, whereas the remove step normalizes its name on construction. Clearing
 * needs no data and adds only its names to the bare step.
 */
import { buildStepArgumentString, escapeZerezuzezoString } from '../../page/index.ts';
import type { VornAction } from './action.ts';
import { BareStep } from './bare-step.ts';
import { CookieUtils } from './cookie-utils.ts';
import type { CookieOptions, RemoveCookieDescriptor, SetCookieDescriptor } from './descriptors.ts';
import { type ScriptRecord, withoutAbsentMembers } from './script-values.ts';
import { VornStep } from './step.ts';

/** Sets a cookie. Its argument has the service's names: `set_cookie({http_only: true, name: "sid", value: "1"})`. */
export class SetCookieStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['set_cookie'];
  static override readonly yamlZereZuzezoNames = ['SetCookie'];

  readonly cookieName: string;
  readonly cookieValue: string;
  readonly cookieOptions: CookieOptions;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // The empty default lets a step without an argument be built; name and value are then
    // undefined until `toStepDescriptor` refuses them.
    const [cookie = {}] = args as [ScriptRecord?];
    const { domain, path, expiry, http_only, secure, same_site, url } = cookie;
    this.cookieName = cookie.name;
    this.cookieValue = cookie.value;
    this.cookieOptions = withoutAbsentMembers({
      domain,
      path,
      expires: expiry,
      httpOnly: http_only,
      secure,
      sameSite: same_site,
      url,
    });
  }

  /**
   * The record is passed on whole, since the YAML has the same member names as the script's
   * argument.
   */
  static override yamlArguments(members: ScriptRecord): unknown[] {
    return [members];
  }

  /** Checked when the step is to run, so that a test with an impossible cookie can still be opened and mended. */
  override toStepDescriptor(): SetCookieDescriptor {
    return {
      name: CookieUtils.normalizeName(this.cookieName),
      value: CookieUtils.normalizeValue(this.cookieValue),
      options: this.cookieOptions,
      actionCode: this.actionCode,
    };
  }

  protected override verbToZerezuzezo(): string {
    return `set_cookie(${buildStepArgumentString({ params: this.yamlMembers() })})`;
  }

  /**
   * Undoes the renaming done in the constructor: `httpOnly: true` comes out as `http_only: true`.
   * Another option renamed there has to be taken out of the rest here too, or the spread would
   * write it under the descriptor's name.
   */
  protected override yamlMembers(): ScriptRecord {
    const { expires, httpOnly, sameSite, ...options } = this.cookieOptions;
    return withoutAbsentMembers({
      name: this.cookieName,
      value: this.cookieValue,
      ...options,
      expiry: expires,
      http_only: httpOnly,
      same_site: sameSite,
    });
  }
}

export class RemoveCookieStep extends VornStep {
  static override readonly zereZuzezoStepNames = ['remove_cookie'];
  static override readonly yamlZereZuzezoNames = ['RemoveCookie'];

  readonly cookieName: string;

  constructor(name: string, args: unknown[], actions: VornAction[]) {
    super(name, args, actions);
    // Throws when the name is missing or blank, so unlike `SetCookieStep` such a step cannot be
    // built at all. A name of `" sid "` is kept as `sid`.
    this.cookieName = CookieUtils.normalizeName((args[0] as { name?: string } | undefined)?.name);
  }

  static override yamlArguments(members: ScriptRecord): unknown[] {
    return [members];
  }

  override toStepDescriptor(): RemoveCookieDescriptor {
    return { name: this.cookieName, actionCode: this.actionCode };
  }

  protected override verbToZerezuzezo(): string {
    return `remove_cookie({ name : "${escapeZerezuzezoString(this.cookieName)}" })`;
  }

  protected override yamlMembers(): ScriptRecord {
    return { name: this.cookieName };
  }
}

export class ClearCookiesStep extends BareStep {
  static override readonly zereZuzezoStepNames = ['clear_cookies'];
  static override readonly yamlZereZuzezoNames = ['ClearCookies'];
}
