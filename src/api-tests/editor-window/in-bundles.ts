/** What is added within the time is given to the listener together. */
export function inBundles<Entry>(ms: number, listener: (entries: Entry[]) => void) {
  const waiting: Entry[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;
  const flush = () => {
    clearTimeout(timer);
    timer = undefined;
    if (waiting.length) listener(waiting.splice(0));
  };
  return {
    flush,
    add(entry: Entry) {
      waiting.push(entry);
      timer ??= setTimeout(flush, ms);
    },
  };
}
