import { type ChildProcess, fork } from 'node:child_process';
import { tmpdir } from 'node:os';
import type { ApiTestError, StepExecutionResult } from '../document/types.ts';
import { waitingWorker } from './closed-sandbox.ts';
import type { RunMessage, RunOrder, RunPlan } from './contract.ts';

export interface RunEnd {
  variables: Record<string, string>;
  cookies: unknown;
  error?: ApiTestError;
  wasStopped?: boolean;
  /** The process ended by itself: what it said last. */
  lastWords?: string;
}

type OnStep = (flowInstanceId: string, stepId: string, result: StepExecutionResult) => void;

/** Where scripts run, which anybody may have written. */
interface ScriptPlace {
  tell(text: string | Uint8Array): void;
  onSaid(listener: (text: string) => void): void;
  onFailed(listener: (reason: string) => void): void;
  close(): void;
}

interface RunnerFiles {
  /** The built script of the process. */
  script: string;
  /** What it may read beside the files that are sent: the packages that it is made of. */
  readable: string[];
  openPlace(program: string): Promise<ScriptPlace>;
}

interface RunProcess {
  child: ChildProcess;
  /** Rejects when there is no place for scripts. */
  place: Promise<ScriptPlace>;
}

/** The most that is kept of what a process says about its own end. */
const longestLastWords = 4000;

/** Newer versions of Node count the network among what has to be allowed; others don't know the word. */
const networkFlag = ['--allow-net'].filter(flag => process.allowedNodeEnvironmentFlags.has(flag));

/**
 * Runs tests, each in a new process. The next one is started ahead, so that a request goes out as soon as the user
 * sends it.
 */
export class Runner {
  private readonly files: RunnerFiles;
  private ready: RunProcess | undefined;
  private stopRun: (() => void) | undefined;
  private isClosed = false;

  constructor(files: RunnerFiles) {
    this.files = files;
  }

  prepare(): void {
    if (this.isClosed || this.ready) return;
    const started = this.start([]);
    this.ready = started;
    started.child.once('exit', () => {
      if (this.ready === started) this.ready = undefined;
    });
  }

  /** The run before this one is stopped. */
  async run(plan: RunPlan, onStep: OnStep): Promise<RunEnd> {
    this.stop();
    const files = plan.flows.flatMap(flow => flow.files ?? []);
    const started = files.length || !this.ready ? this.start(files) : this.ready;
    if (started === this.ready) this.ready = undefined;
    try {
      return await this.follow(started, plan, onStep);
    } finally {
      started.child.kill('SIGKILL');
      this.prepare();
    }
  }

  stop(): void {
    this.stopRun?.();
  }

  close(): void {
    this.isClosed = true;
    this.stop();
    this.ready?.child.kill('SIGKILL');
  }

  private start(files: string[]): RunProcess {
    const mayRead = [this.files.script, ...this.files.readable, ...files];
    const { SystemRoot } = process.env;
    const child = fork(this.files.script, {
      cwd: tmpdir(),
      // Nothing of this process is a script's business. Windows finds no network without its own folder.
      env: SystemRoot ? { SystemRoot } : {},
      execArgv: [
        '--permission',
        ...networkFlag,
        '--disable-sigusr1',
        '--no-warnings',
        ...mayRead.map(path => `--allow-fs-read=${path}`),
      ],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'pipe', 'ipc'],
    });
    const place = this.files.openPlace(waitingWorker);
    child.on('message', (message: RunMessage) => {
      if (message.type === 'script') place.then(open => open.tell(message.text)).catch(() => {});
    });
    place
      .then(open => {
        child.once('exit', () => open.close());
        if (child.exitCode !== null || child.signalCode !== null) open.close();
        // A runner without a page for its scripts would wait for them without an end, even one that is not yet in use.
        open.onFailed(() => child.kill('SIGKILL'));
        open.onSaid(text => order(child, { type: 'script', text }));
      })
      // Whoever runs a test with this runner is told that there is no page.
      .catch(() => {});
    return { child, place };
  }

  private follow({ child, place }: RunProcess, plan: RunPlan, onStep: OnStep): Promise<RunEnd> {
    const { promise, resolve } = Promise.withResolvers<RunEnd>();
    const nothing = { variables: {}, cookies: plan.cookies };
    let lastWords = '';
    child.stderr!.on('data', data => {
      lastWords = (lastWords + data).slice(-longestLastWords);
    });
    child.on('message', (message: RunMessage) => {
      if (message.type === 'end') resolve(message);
      else if (message.type === 'steps')
        for (const { flowInstanceId, stepId, result } of message.steps)
          onStep(flowInstanceId, stepId, result);
    });
    child.once('error', error => resolve({ ...nothing, lastWords: error.message }));
    child.once('exit', () => resolve({ ...nothing, lastWords }));
    this.stopRun = () => resolve({ ...nothing, wasStopped: true });
    place.then(
      open => open.onFailed(reason => resolve({ ...nothing, lastWords: reason })),
      (error: Error) => resolve({ ...nothing, lastWords: error.message }),
    );
    order(child, { type: 'run', plan });
    return promise;
  }
}

/** One that has ended hears nothing, and its end is told elsewhere. */
function order(child: ChildProcess, what: RunOrder): void {
  if (child.connected) child.send(what, () => {});
}
