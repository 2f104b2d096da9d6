declare module 'newman' {
  interface Assertion {
    item: { name: string };
    assertion: string;
    error?: object | null;
  }
  const newman: {
    run(
      options: { collection: object },
      done: (error: Error | null) => void,
    ): { on(event: 'assertion', listener: (error: object | null, assertion: Assertion) => void): void };
  };
  export default newman;
}
