/*
 * Keeps the sample phones that are on and puts the automation server of each behind one shared
 * router. `start` files a server under a random key and hands out an address that ends in that
 * key. `routes` looks the key up anew for each request, so phones can come and go after the router
 * was built.
 */
import { randomBytes } from 'node:crypto';
import { Hono } from 'hono';
import { automationServer } from './automation.ts';
import { phoneIsOff } from './protocol-error.ts';
import { SamplePhone } from './sample-phone.ts';
import type { PhoneSystem } from './systems.ts';

export interface StartedPhone {
  /** Of its automation server. Who knows it can use the phone. */
  address: string;
  onEnd(tell: () => void): void;
  end(): Promise<void>;
}

/** The sample phones that are on, each for one training session. */
export class Phones {
  private readonly servers = new Map<string, Hono>();
  private readonly running = new Set<SamplePhone>();

  constructor(
    /** The page that a phone shows. */
    private readonly screenAddress: string,
    /** Where `routes` is. */
    private readonly baseAddress: string,
  ) {}

  async start(system: PhoneSystem): Promise<StartedPhone> {
    const phone = await SamplePhone.start(this.screenAddress, system);
    const key = randomBytes(24).toString('base64url');
    this.running.add(phone);
    this.servers.set(key, automationServer(phone));
    // Once the browser is gone, by `end` or by a breakdown, requests with this key are answered
    // with "invalid session id".
    phone.onEnd(() => {
      this.running.delete(phone);
      this.servers.delete(key);
    });
    return {
      address: `${this.baseAddress}/${key}`,
      onEnd: tell => phone.onEnd(tell),
      end: () => phone.end(),
    };
  }

  routes(): Hono {
    const app = new Hono({ strict: false });
    app.all('/:key/*', context => {
      const key = context.req.param('key');
      const server = this.servers.get(key);
      if (!server) return phoneIsOff().answer();
      const address = new URL(context.req.url);
      // Cuts off everything up to the key, which the phone's server does not know: with the key
      // `abc`, `/phones/abc/session` becomes `/session`.
      address.pathname = address.pathname.split(`/${key}`)[1] ?? '/';
      return server.fetch(new Request(address, context.req.raw));
    });
    return app;
  }

  async endAll(): Promise<void> {
    await Promise.all([...this.running].map(phone => phone.end()));
  }
}
