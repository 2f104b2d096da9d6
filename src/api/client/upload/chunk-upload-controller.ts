/** Runs the uploads of one file's chunks, a few at a time, and sums their results. */
export class ChunkUploadController {
  /** By the upload's place in `allUploads`, counted from 1. A failed upload keeps its place. */
  readonly inProgressUploads = new Map<number, Promise<number>>();
  readonly allUploads: Promise<number>[] = [];

  constructor(readonly maxConcurrentUploads: number) {}

  /** Completes when the upload has been started; fails when all that it would have to wait for have failed. */
  async startNextUpload(startUpload: () => Promise<number>): Promise<void> {
    while (this.inProgressUploads.size >= this.maxConcurrentUploads) {
      await Promise.any(this.inProgressUploads.values());
    }
    const upload = startUpload();
    const place = this.allUploads.push(upload);
    const untilRemoved = upload.then(result => {
      this.inProgressUploads.delete(place);
      return result;
    });
    this.inProgressUploads.set(place, untilRemoved);
    // `awaitCompletion` reports the failure; until it is called nobody else may.
    untilRemoved.catch(() => {});
  }

  async awaitCompletion(): Promise<number> {
    if (!this.allUploads.length) throw new Error('No upload was started.');
    const results = await Promise.all(this.allUploads);
    return results.reduce((sum, result) => sum + result);
  }
}
