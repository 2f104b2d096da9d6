declare module 'newman' {
  import type { Run } from 'postman-runtime';

  interface Assertion {
    item: { name: string };
    assertion: string;
    skipped: boolean;
    error?: object | null;
  }
  interface Emitter {
    on(event: 'start', listener: (error: object | null, started: { run: Run }) => void): Emitter;
    on(event: 'assertion', listener: (error: object | null, assertion: Assertion) => void): Emitter;
  }
  const newman: {
    run(options: { collection: object; environment?: object }, done: (error: Error | null) => void): Emitter;
  };
  export default newman;
}
