/** Work that may be interrupted after each of its steps. */
export type InSteps<Result> = Generator<void, Result>;

const itemsInStep = 30;
/** The page draws itself 60 times a second, and needs some of that time. */
const sliceMs = 10;

export function* mapInSteps<Item, Value>(
  items: readonly Item[],
  toValue: (item: Item) => Value,
): InSteps<Value[]> {
  const values: Value[] = [];
  for (const item of items) {
    values.push(toValue(item));
    if (values.length % itemsInStep === 0) yield;
  }
  return values;
}

export function atOnce<Result>(work: InSteps<Result>): Result {
  let step = work.next();
  while (!step.done) step = work.next();
  return step.value;
}

/** Lets the page breathe in between. */
export async function inSlices<Result>(work: InSteps<Result>): Promise<Result> {
  let start = performance.now();
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
    if (performance.now() - start < sliceMs) continue;
    await pageHasWorked();
    start = performance.now();
  }
}

/** Timers of pages in the background run once a second only. */
function pageHasWorked(): Promise<void> {
  const { port1, port2 } = new MessageChannel();
  return new Promise(resolve => {
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });
}
