/*
 * Presents one driver frame as the contract's frame, leaving its address and place in the tree to
 * the driver and the running of code to ScriptWorlds. Parents and children are looked up through
 * the owning page, so a frame is the same object whichever way it is reached. Code runs either in
 * the page's world or in the isolated one, and functions given to a ScriptWorld also receive a
 * selector engine.
 */
import type { Frame as DriverFrame } from 'puppeteer-core';
import type { Frame, ScriptWorld, SelectorEngine, WorldName } from '../contract.ts';
import { selectorEngine } from '../page-host/selector-engine.ts';
import { bindingSource } from './bindings.ts';
import type { ChromePage } from './chrome-page.ts';
import { protocolIdOf } from './driver-internals.ts';
import type { ScriptWorlds } from './script-worlds.ts';

export class ChromeFrame implements Frame {
  constructor(
    readonly driver: DriverFrame,
    private readonly owner: ChromePage,
    readonly worlds: ScriptWorlds,
  ) {}

  get id(): string {
    return protocolIdOf(this.driver);
  }

  url(): string {
    return this.driver.url();
  }

  name(): string {
    return this.driver.name();
  }

  parentFrame(): ChromeFrame | null {
    const parent = this.driver.parentFrame();
    // The main frame has no parent, and its null passes through unchanged.
    return parent && this.owner.frameOf(parent);
  }

  childFrames(): ChromeFrame[] {
    return this.driver.childFrames().map(frame => this.owner.frameOf(frame));
  }

  page(): ChromePage {
    return this.owner;
  }

  isDetached(): boolean {
    return this.driver.detached;
  }

  evaluate<Result, Args extends unknown[]>(
    code: string | ((...args: Args) => Result),
    ...args: Args
  ): Promise<Awaited<Result>> {
    // A function is sent as its text, so it cannot use variables from around it; whatever it needs
    // must come in args.
    return typeof code === 'string'
      ? this.worlds.evaluate(this.driver, 'page', code)
      : this.worlds.call(this.driver, 'page', String(code), args);
  }

  /** Calls a function with the element as `this` that holds a child frame. */
  callOnOwner<Result>(
    child: ChromeFrame,
    world: WorldName,
    declaration: string,
    args: unknown[],
  ): Promise<Result> {
    return this.worlds.inContext(this.driver, world, async ({ session, id }) => {
      // The element lies in this frame's document, so this must be the parent of child. The node
      // id that comes back belongs to no world yet; resolving it with the context's id gives a
      // handle in the wanted one.
      const { backendNodeId } = await session.send('DOM.getFrameOwner', { frameId: child.id });
      const { object } = await session.send('DOM.resolveNode', { backendNodeId, executionContextId: id });
      // Object ids are valid only in the session that gave them, hence the same session for all
      // three calls.
      return this.worlds.callOn<Result>(session, object.objectId!, declaration, args);
    });
  }

  getExposedFunctionBindingInfo(name: string): { initScript: { source: string } } {
    return { initScript: { source: bindingSource(name) } };
  }

  async getInjectedScriptInMainWorld(): Promise<ScriptWorld> {
    return this.world('page');
  }

  async getInjectedScriptInSecondaryWorld(): Promise<ScriptWorld> {
    return this.world('isolated');
  }

  private world(world: WorldName): ScriptWorld {
    const { driver, worlds } = this;
    return {
      // Builds the engine anew for each call and puts it first: fn called with 1 and 2 runs in the
      // page as fn(engine, 1, 2).
      evaluate: <Result, Args extends unknown[]>(
        fn: (engine: SelectorEngine, ...args: Args) => Result,
        ...args: Args
      ) => worlds.call(driver, world, `(...args) => (${fn})((${selectorEngine})(), ...args)`, args),
      run: source => worlds.run(driver, world, source),
      pathsOfFiles: async expression => {
        // The list stays in the page as a handle, because File objects do not survive being
        // returned as JSON and do not tell scripts their paths.
        const list = await worlds.callForHandle(driver, world, `() => (${expression})`);
        const { session, objectId } = list;
        const { result } = await session.send('Runtime.getProperties', {
          objectId: objectId!,
          ownProperties: true,
        });
        // Keeps the items and drops other properties: of an array with two files, 0 and 1 stay and
        // length goes.
        const files = result.filter(({ name }) => /^\d+$/.test(name));
        return Promise.all(
          files.map(async ({ value }) => {
            // The items must be File objects; the protocol refuses others, and one refusal fails
            // the whole list.
            const { path } = await session.send('DOM.getFileInfo', { objectId: value!.objectId! });
            return path;
          }),
        );
      },
    };
  }
}
