import { unbuilt } from '../document/unbuilt.ts';
import type { ApiTestEditorWindow } from './contract.ts';

/** In the editor's page, once: `channelId` is the query parameter "channel" of its address. */
export function openEditorWindow(_channelId: string): ApiTestEditorWindow {
  return unbuilt('openEditorWindow');
}
