/** Between the main store and the mirrors in the windows. */
export enum StoreSyncChannel {
  /** One action: from a window to the main process, and from there, with its stamp, to every window. */
  ACTION = 'store-action',
  /** Blocking, with the names of slices; the answer is their state as JSON text. */
  STATE = 'store-state',
  /** A background request of a window that waits for its result. */
  REQUEST = 'store-request',
  /** To the trainer window: the route that it shows next. */
  NAVIGATION_REQUEST_MESSAGE = 'navigation-request',
}

export const { NAVIGATION_REQUEST_MESSAGE } = StoreSyncChannel;
