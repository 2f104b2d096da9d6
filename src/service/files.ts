/*
 * Stores file contents in one folder and serves them over HTTP under addresses that carry an
 * expiry time and a signature. `address` signs an identifier for reading or writing, and both
 * routes verify that through `checked` before they touch the disk. Writing goes through a partial
 * file that takes its final name at the end, and `removeAbandoned` later clears what no upload
 * refers to. The signing key lives in the records, not in the folder.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto';
import { createReadStream, createWriteStream, mkdirSync } from 'node:fs';
import { readdir, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { Hono } from 'hono';
import { Checksum } from '../api/models/index.ts';
import { refuse } from './answers.ts';
import type { Records } from './records.ts';

/**
 * One hour. `removeAbandoned` uses the same span, so lengthening it also keeps abandoned files
 * longer.
 */
const addressLifetimeMs = 60 * 60 * 1000;
/**
 * 1 GiB, or 1,073,741,824 bytes; compared with the length that the request declares.
 */
const largestFileBytes = 1024 ** 3;

/**
 * Part of the signed text, so an address for reading does not work for writing.
 */
type Purpose = 'read' | 'write';

/** Keeps file contents on disk. They are read and written under signed addresses that end by themselves. */
export class Files {
  private readonly secret: string;

  constructor(
    private readonly records: Records,
    private readonly folder: string,
    private readonly baseAddress: string,
  ) {
    mkdirSync(folder, { recursive: true });
    // The key is created once and then found again, so addresses handed out before a restart still
    // work after it.
    const stored =
      records.find('signing-key', 'files') ??
      records.create('signing-key', { id: 'files', secret: randomBytes(32).toString('base64url') });
    this.secret = stored.secret as string;
  }

  newId(): string {
    return randomUUID();
  }

  address(id: string, purpose: Purpose): string {
    const expires = Date.now() + addressLifetimeMs;
    return `${this.baseAddress}/${id}?expires=${expires}&signature=${this.sign(id, purpose, expires)}`;
  }

  async sizeOf(id: string): Promise<number | undefined> {
    return (await stat(this.path(id)).catch(() => undefined))?.size;
  }

  routes(): Hono {
    const app = new Hono();
    app.get('/:id', async context => {
      const id = this.checked(context.req.param('id'), 'read', context.req.query());
      const size = await this.sizeOf(id);
      if (size === undefined) refuse(404, 'There is no such file.');
      const content = Readable.toWeb(createReadStream(this.path(id))) as ReadableStream;
      return new Response(content as never, {
        headers: { 'content-type': 'application/octet-stream', 'content-length': String(size) },
      });
    });
    app.put('/:id', async context => {
      const id = this.checked(context.req.param('id'), 'write', context.req.query());
      if (Number(context.req.header('content-length') ?? 0) > largestFileBytes)
        refuse(413, 'The file is too large.');
      // A request without a body writes an empty file.
      const body = context.req.raw.body;
      await this.write(id, body ? Readable.fromWeb(body as never) : Readable.from([]));
      return context.body(null, 200);
    });
    return app;
  }

  /** What was there before stays until all of `content` has come; answers its sum. */
  async write(id: string, content: Iterable<Uint8Array> | AsyncIterable<Uint8Array>): Promise<string> {
    // Lies in the same folder, so that the rename stays within one file system. The random ending
    // keeps two simultaneous writes of one identifier apart.
    const partial = `${this.path(id)}.${randomUUID()}`;
    const sum = new Checksum();
    const summed = async function* () {
      // The sum is taken as the pieces pass, so the file need not be read again.
      for await (const piece of content) {
        sum.update(piece);
        yield piece;
      }
    };
    try {
      await pipeline(summed, createWriteStream(partial));
      await rename(partial, this.path(id));
    } finally {
      // After a success the partial file has already been renamed and `force` ignores that; after
      // a failure this removes what had come.
      await rm(partial, { force: true });
    }
    return sum.digestHex();
  }

  /**
   * Uploads keep their content. Anything else is read and written under addresses that have ended after this time, or
   * is a part of an upload that was given up.
   */
  async removeAbandoned(): Promise<void> {
    const kept = new Set(this.records.listWithRemoved('fileUpload').map(upload => upload.content_id));
    for (const name of await readdir(this.folder)) {
      const path = join(this.folder, name);
      // One that has gone meanwhile belonged to an upload that goes on.
      const age = await stat(path).then(
        ({ mtimeMs }) => Date.now() - mtimeMs,
        () => 0,
      );
      // An unreferenced file of 30 minutes stays, one of 61 minutes goes.
      if (!kept.has(name) && age > addressLifetimeMs) await rm(path, { force: true });
    }
  }

  async *read(ids: readonly string[]): AsyncGenerator<Buffer> {
    // Joins the files in the order given, opening each one when the one before is finished.
    for (const id of ids) yield* createReadStream(this.path(id));
  }

  async remove(ids: readonly string[]) {
    for (const id of ids) await rm(this.path(id), { force: true });
  }

  private checked(id: string, purpose: Purpose, query: Partial<Record<string, string>>): string {
    const expected = Buffer.from(this.sign(id, purpose, Number(query.expires)));
    const given = Buffer.from(query.signature ?? '');
    // `timingSafeEqual` throws when the lengths differ, so they are compared first.
    const isValid = expected.length === given.length && timingSafeEqual(expected, given);
    if (!isValid || Number(query.expires) < Date.now()) refuse(403, 'This address is not valid any more.');
    return id;
  }

  private sign(id: string, purpose: Purpose, expires: number): string {
    // `checked` has to build exactly this text again. An `expires` changed in the address
    // therefore no longer fits its signature.
    return createHmac('sha256', this.secret).update(`${purpose} ${id} ${expires}`).digest('base64url');
  }

  /** Only identifiers that this class has signed come this far, so they are plain names. */
  private path(id: string): string {
    // Separators and dots are dropped, so "../a" becomes "a". Partial files get their dot
    // afterwards and so cannot share a name with a finished file.
    return join(this.folder, id.replace(/[^\w-]/g, ''));
  }
}
