import { type ChildProcess, fork } from 'node:child_process';
import { tmpdir } from 'node:os';
import type { ApiTestError, StepExecutionResult } from '../document/types.ts';
import type { RunMessage, RunPlan } from './contract.ts';
import { filesOf } from './files-of-run.ts';

export interface RunEnd {
  variables: Record<string, string>;
  cookies: unknown;
  error?: ApiTestError;
  wasStopped?: boolean;
  /** The process ended by itself: what it said last. */
  lastWords?: string;
}

type OnStep = (flowInstanceId: string, stepId: string, result: StepExecutionResult) => void;

interface RunnerFiles {
  /** The built script of the process. */
  script: string;
  /** What it may read beside the files that are sent: the packages that it is made of. */
  readable: string[];
}

/** The most that is kept of what a process says about its own end. */
const longestLastWords = 4000;

/**
 * Runs tests, each in a new process. The next one is started ahead, so that a request goes out as soon as the user
 * sends it.
 */
export class Runner {
  private readonly files: RunnerFiles;
  private ready: ChildProcess | undefined;
  private stopRun: (() => void) | undefined;
  private isClosed = false;

  constructor(files: RunnerFiles) {
    this.files = files;
  }

  prepare(): void {
    if (this.isClosed || this.ready) return;
    const child = this.start([]);
    this.ready = child;
    child.once('exit', () => {
      if (this.ready === child) this.ready = undefined;
    });
  }

  /** The run before this one is stopped. */
  async run(plan: RunPlan, onStep: OnStep): Promise<RunEnd> {
    this.stop();
    const files = plan.flows.flatMap(({ collection }) => filesOf(collection));
    const child = files.length || !this.ready ? this.start(files) : this.ready;
    if (child === this.ready) this.ready = undefined;
    try {
      return await this.follow(child, plan, onStep);
    } finally {
      child.kill('SIGKILL');
      this.prepare();
    }
  }

  stop(): void {
    this.stopRun?.();
  }

  close(): void {
    this.isClosed = true;
    this.stop();
    this.ready?.kill('SIGKILL');
  }

  private start(files: string[]): ChildProcess {
    const mayRead = [this.files.script, ...this.files.readable, ...files];
    const { SystemRoot } = process.env;
    return fork(this.files.script, {
      cwd: tmpdir(),
      // Nothing of this process is a script's business. Windows finds no network without its own folder.
      env: SystemRoot ? { SystemRoot } : {},
      execArgv: [
        '--permission',
        '--allow-worker',
        '--no-warnings',
        ...mayRead.map(path => `--allow-fs-read=${path}`),
      ],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
    });
  }

  private follow(child: ChildProcess, plan: RunPlan, onStep: OnStep): Promise<RunEnd> {
    const { promise, resolve } = Promise.withResolvers<RunEnd>();
    const nothing = { variables: {}, cookies: plan.cookies };
    let lastWords = '';
    child.stderr!.on('data', data => {
      lastWords = (lastWords + data).slice(-longestLastWords);
    });
    child.on('message', (message: RunMessage) => {
      if (message.type === 'end') resolve(message);
      else
        for (const { flowInstanceId, stepId, result } of message.steps)
          onStep(flowInstanceId, stepId, result);
    });
    child.once('error', error => resolve({ ...nothing, lastWords: error.message }));
    child.once('exit', () => resolve({ ...nothing, lastWords }));
    this.stopRun = () => resolve({ ...nothing, wasStopped: true });
    child.send(plan);
    return promise;
  }
}
