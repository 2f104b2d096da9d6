import { readFileSync, writeFileSync } from 'node:fs';

const steps = [0.5, 0.67, 0.8, 0.9, 1, 1.1, 1.25, 1.5, 1.75, 2];

/** How large everything is in all windows. The next start finds it in the file. */
export class Zoom {
  factor: number;
  private readonly file: string;

  constructor(file: string) {
    this.file = file;
    this.factor = steps.find(step => step === storedIn(file)) ?? 1;
  }

  /** By a step up or down; 0 leads back to the usual size. */
  change(by: number): void {
    const at = steps.indexOf(this.factor) + by;
    this.factor = by ? steps[Math.max(0, Math.min(at, steps.length - 1))]! : 1;
    try {
      writeFileSync(this.file, String(this.factor));
    } catch (error) {
      console.warn(`The size of texts lasts until the end: ${(error as Error).message}`);
    }
  }
}

function storedIn(file: string): number | undefined {
  try {
    return Number(readFileSync(file, 'utf8'));
  } catch {
    return undefined;
  }
}
