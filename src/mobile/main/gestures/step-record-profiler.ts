/*
 * Collects named moments of one recorded step and logs how long each took and its share of the
 * total. `markStart` comes first, then an event as each part is done, and `markEndAndLog` last.
 * Times count from the event before, so a name stands for the work that ended with it.
 */
import { ENV } from '../../../shell/config/constants.ts';

interface ProfiledEvent {
  name: string;
  time: number;
  /** Since the event before it, in milliseconds. */
  timeDiff: number;
}

/** Tells in the log where the time of a recorded step has gone. */
export class StepRecordProfiler {
  startTime: number | undefined;
  endTime: number | undefined;
  readonly events: ProfiledEvent[] = [];
  readonly log = (ENV as string) === 'dev' ? console.info : console.debug;

  constructor(readonly name: string) {}

  markStart(): void {
    this.startTime = Date.now();
  }

  markEvent(name: string): void {
    const time = Date.now();
    // The first event counts from the start, so `markStart` has to come earlier: counted from 0,
    // the difference would be the time since 1970.
    const before = this.events.at(-1)?.time ?? this.startTime ?? 0;
    this.events.push({ name, time, timeDiff: time - before });
  }

  markEnd(): void {
    this.endTime = Date.now();
  }

  markEndAndLog(): void {
    this.markEnd();
    this.logTimings();
  }

  logTimings(): void {
    const { startTime, endTime } = this;
    const total = startTime !== undefined && endTime !== undefined ? endTime - startTime : 1;
    // A percentage with two decimals: 250 of 1500 ms gives 16.67.
    const share = (part: number) => Math.round((part / total) * 10_000) / 100;
    this.log('---------- Step Recording Profile ----------');
    this.log(`| Step: ${this.name}`);
    for (const { name, timeDiff } of this.events) {
      this.log(`| [${name}]- (${share(timeDiff)}%) - ${timeDiff / 1000} seconds`);
    }
    this.log(`| Total Time: ${total / 1000} seconds`);
    this.log('--------------------------------------------');
  }
}
