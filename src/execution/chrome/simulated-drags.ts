/**
 * Pages say what may be done with something that is dragged, and ask for it where it is dropped. The browser keeps that only
 * for drags of its own: in a simulated one nothing would be allowed.
 */
function keepEffects(): void {
  // With nobody to hold it, the page would be given another object later on.
  const latest: { data?: DataTransfer } = {};
  const begin = ({ isTrusted, dataTransfer }: DragEvent) => {
    if (isTrusted || !dataTransfer) return;
    latest.data = Object.defineProperties(dataTransfer, {
      effectAllowed: { value: 'uninitialized', writable: true, configurable: true },
      dropEffect: { value: 'none', writable: true, configurable: true },
    });
  };
  addEventListener('dragstart', begin, true);
}

/** For the page's own world, before any script of the page runs. */
export const simulatedDragsSource = `(${keepEffects})();`;
