import { readFile } from 'node:fs/promises';
import type { Frame, ScriptWorld, WorldName } from '../../execution/contract.ts';
import { determinePathFromBuildDir } from '../../shell/config/build-folder.ts';
import { BASE_WALKTHROUGH_APP_URL } from '../../shell/config/constants.ts';

/** By this function the script in a frame reaches the main process. */
export const EXPOSED_MESSAGING_FUNCTION = '__vornSendMessageToMain';

export interface FrameIdentity {
  /** 0 for a page's root frame. */
  frameId: string | number;
  pageId: string;
}

let source: Promise<string> | undefined;

/** The text of the script that runs in every frame of the test browser. */
export function readContentScript(): Promise<string> {
  source ??= readFile(determinePathFromBuildDir('page/content/content.js'), 'utf8').catch(error => {
    source = undefined;
    throw error;
  });
  return source;
}

/** The world that the script runs in. */
export const worldNameFor = (isInApplicationContext: boolean): WorldName =>
  isInApplicationContext ? 'page' : 'isolated';

export const worldOf = (frame: Frame, isInApplicationContext: boolean): Promise<ScriptWorld> =>
  isInApplicationContext ? frame.getInjectedScriptInMainWorld() : frame.getInjectedScriptInSecondaryWorld();

/** What a frame has to know before the script runs there. */
export function describeIdentity(identity: FrameIdentity, isWalkthrough: boolean): string {
  const walkthroughOrigin = new URL(BASE_WALKTHROUGH_APP_URL).origin;
  return [
    `window.__vornFrameInfo = ${JSON.stringify(identity)};`,
    `window.__vornIsWalkthrough = ${isWalkthrough};`,
    `window.__vornWalkthroughOrigin = ${JSON.stringify(walkthroughOrigin)};`,
  ].join('\n');
}

/** Lets scripts of ours look into shadow roots with the selectors that steps use. */
export const defineShadowQuery = (world: ScriptWorld): Promise<void> =>
  world.evaluate(engine => {
    window.vornShadowDOMQuerySelectorAll = selector =>
      engine.querySelectorAll(engine.parseSelector(selector), document);
  });
