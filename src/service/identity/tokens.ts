/*
 * Issues, renews, ends and checks the tokens of a log-in. `open` loads or makes the key pair,
 * `issue` signs an access token and keeps the digest of a refresh token, and `refresh` trades that
 * refresh token for a new pair under the same `login`. `revoke` writes down that a `login` has
 * ended, which `verify` looks up after checking the signature. When the disk is full, two
 * collections in memory stand in for the writes that failed: `unstored` for new refresh tokens,
 * `spent` for used ones whose row is still there.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { exportJWK, generateKeyPair, importJWK, type JWK, jwtVerify, SignJWT } from 'jose';
import { isDiskFull } from '../answers.ts';
import type { Records } from '../records.ts';

const algorithm = 'ES256';
const issuer = 'vorn-local-identity';

export interface TokenLifetimes {
  accessSeconds: number;
  refreshSeconds: number;
}

export interface TokenAnswer {
  access_token: string;
  refresh_token: string;
  token_type: 'Bearer';
  expires_in: number;
  refresh_token_expires_in: number;
}

/** What is kept of a refresh token. */
interface IssuedToken {
  user_id: string;
  login: string;
  expires: number;
}

interface Caller {
  userId: string;
}

/**
 * The same token gives the same digest, so the digest serves as the record's id and a token can be
 * looked up without being kept.
 */
const digest = (text: string) => createHash('sha256').update(text).digest('base64url');

/**
 * Issues signed access tokens that expire and refresh tokens that serve once. Only digests are stored. All tokens that
 * come from one log-in end with it.
 */
export class Tokens {
  /** While the disk is full people still log in, to read what they have: these last as long as the service runs. */
  private readonly unstored = new Map<string, IssuedToken>();
  /**
   * Digests of used refresh tokens whose row could not be erased. Without them such a row would
   * let its token serve again.
   */
  private readonly spent = new Set<string>();

  private constructor(
    private readonly records: Records,
    private readonly lifetimes: TokenLifetimes,
    private readonly publicKey: CryptoKey,
    private readonly privateKey: CryptoKey,
  ) {}

  static async open(records: Records, lifetimes: TokenLifetimes): Promise<Tokens> {
    // The key pair outlives a restart, so access tokens signed before it still verify.
    const stored = records.find('signing-key', 'current');
    if (stored) {
      const [publicKey, privateKey] = await Promise.all(
        [stored.public, stored.private].map(key => importJWK(key as JWK, algorithm)),
      );
      return new Tokens(records, lifetimes, publicKey as CryptoKey, privateKey as CryptoKey);
    }
    // `exportJWK` can't read a private key that isn't extractable.
    const pair = await generateKeyPair(algorithm, { extractable: true });
    records.create('signing-key', {
      id: 'current',
      public: await exportJWK(pair.publicKey),
      private: await exportJWK(pair.privateKey),
    });
    return new Tokens(records, lifetimes, pair.publicKey, pair.privateKey);
  }

  /**
   * A new log-in gets a random `login`; `refresh` passes the old one on. All up to the first
   * `await` runs at once within the caller's transaction, so the record has to be written before
   * the signing.
   */
  async issue(userId: string, login: string = randomUUID()): Promise<TokenAnswer> {
    const refreshToken = randomBytes(32).toString('base64url');
    // Counted anew for each token: with 600 seconds, one issued at second 0 and traded at second
    // 500 is followed by one that lasts until second 1100.
    const expires = Date.now() + this.lifetimes.refreshSeconds * 1000;
    const issued = { user_id: userId, login, expires };
    try {
      this.records.create('refresh-token', { id: digest(refreshToken), ...issued });
    } catch (error) {
      if (!isDiskFull(error)) throw error;
      this.unstored.set(digest(refreshToken), issued);
    }
    const accessToken = await new SignJWT({ login })
      .setProtectedHeader({ alg: algorithm })
      .setSubject(userId)
      .setIssuer(issuer)
      .setIssuedAt()
      .setJti(randomBytes(8).toString('hex'))
      .setExpirationTime(`${this.lifetimes.accessSeconds}s`)
      .sign(this.privateKey);
    return {
      access_token: accessToken,
      refresh_token: refreshToken,
      token_type: 'Bearer',
      expires_in: this.lifetimes.accessSeconds,
      refresh_token_expires_in: this.lifetimes.refreshSeconds,
    };
  }

  async refresh(refreshToken: string): Promise<TokenAnswer | undefined> {
    const id = digest(refreshToken);
    const stored = this.records.find('refresh-token', id);
    const issued = this.unstored.get(id) ?? (stored as (typeof stored & IssuedToken) | undefined);
    if (!issued || this.spent.has(id)) return undefined;
    // An expired token is used up below like any other, but brings no new one.
    const next = () => (issued.expires > Date.now() ? this.issue(issued.user_id, issued.login) : undefined);
    // Nothing is awaited before this, so a second call with the same unstored token finds it gone.
    this.unstored.delete(id);
    if (!stored) return next();
    try {
      // The next token is written before `issue` first waits, so the person always has one of the two.
      return await this.records.transaction(() => {
        this.records.erase('refresh-token', stored);
        return next();
      });
    } catch (error) {
      if (!isDiskFull(error)) throw error;
      // Noted before the next token is made, since the row is still there after the failed
      // transaction.
      this.spent.add(id);
      return next();
    }
  }

  /** Ends the log-in that the token comes from. */
  revoke(refreshToken: string): void {
    this.unstored.delete(digest(refreshToken));
    const stored = this.records.find('refresh-token', digest(refreshToken));
    if (!stored) return;
    // Both writes or neither: the erased row stops further refreshing, and the `ended-login`
    // record makes `verify` refuse access tokens that have not expired yet.
    this.records.transaction(() => {
      this.records.erase('refresh-token', stored);
      this.records.create('ended-login', { id: stored.login as string });
    });
  }

  async verify(accessToken: string): Promise<Caller | undefined> {
    try {
      // Throws on a bad signature, another issuer or a token past its time; the caller gets
      // `undefined` for each of these.
      const { payload } = await jwtVerify(accessToken, this.publicKey, { issuer });
      const hasEnded = payload.login && this.records.find('ended-login', String(payload.login));
      return payload.sub && !hasEnded ? { userId: payload.sub } : undefined;
    } catch {
      return undefined;
    }
  }
}
