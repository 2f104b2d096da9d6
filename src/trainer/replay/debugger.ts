import { CoreTrainerApis } from '../store/apis/standalone-app-apis.ts';
import type { TabId } from '../store/slices/training-context.ts';

const PROTOCOL_VERSION = '1.3';

type Done<Result> = (result?: Result) => void;

/** Ends a call of the browser's debugger. A caller that gives a callback of its own does not wait for the promise. */
const processResponse =
  <Result>(
    resolve: (result: Result | undefined) => void,
    reject: (error: unknown) => void,
    onSuccess?: Done<Result>,
  ): Done<Result> =>
  result => {
    const { lastError } = CoreTrainerApis.runtime;
    if (result === undefined && lastError) reject(lastError);
    else if (onSuccess) onSuccess(result);
    else resolve(result);
  };

export const attachDebugger = (tabId: TabId | null, onSuccess?: () => void): Promise<void> =>
  new Promise((resolve, reject) =>
    CoreTrainerApis.debugger.attach({ tabId }, PROTOCOL_VERSION, processResponse(resolve, reject, onSuccess)),
  );

export const detachDebugger = (tabId: TabId | null): Promise<void> =>
  new Promise((resolve, reject) =>
    CoreTrainerApis.debugger.detach({ tabId }, processResponse(resolve, reject)),
  );

type NodeId = number;

/** Commands to one tab of the test browser. */
export class Interface {
  constructor(readonly tabId: TabId | null) {}

  /** Nothing where the browser does not carry commands out. */
  sendCommand<Answer>(
    nodeId: NodeId | undefined,
    method: string,
    parameters: object = {},
  ): Promise<Answer | undefined> {
    const ofNode = nodeId === undefined ? {} : { nodeId };
    return new Promise((resolve, reject) =>
      CoreTrainerApis.debugger.sendCommand(
        { tabId: this.tabId },
        method,
        { ...parameters, ...ofNode },
        processResponse(resolve, reject),
      ),
    );
  }

  async performSearch(query: string): Promise<{ nodeIds?: NodeId[] } | undefined> {
    await this.sendCommand(undefined, 'DOM.getDocument');
    const found = await this.sendCommand<{ searchId: string; resultCount: number }>(
      undefined,
      'DOM.performSearch',
      { query },
    );
    return this.sendCommand(undefined, 'DOM.getSearchResults', {
      searchId: found?.searchId,
      fromIndex: 0,
      toIndex: found?.resultCount,
    });
  }
}

/** For hosts that send the debugger commands of their own. */
export class CommandInterface extends Interface {
  /** A function that sends the command for a node and, without a mapping, gives the node on to the next one. */
  send<Result = NodeId>(method: string, parameters?: object, map?: (answer: unknown) => Result) {
    return async (nodeId: NodeId): Promise<Result> => {
      const answer = await this.sendCommand(nodeId, method, parameters);
      return map ? map(answer) : (nodeId as Result);
    };
  }

  async find(query: string): Promise<NodeId> {
    const [first] = (await this.performSearch(query))?.nodeIds ?? [];
    if (first === undefined) throw new Error(`Not found: ${query}`);
    return first;
  }

  focus(nodeId: NodeId): Promise<NodeId> {
    return this.send('DOM.focus')(nodeId);
  }
}
