/*
 * Finds open windows by what was recorded about them. The desktop's own list decides what is open:
 * each search first rebuilds the list from it and drops the records of windows that are gone, so
 * nobody has to unregister a window. A window that was never registered is listed by getAllWindows
 * but matches no search.
 */
import type { TestTypeEnum } from '../../api/models/index.ts';
import type { DesktopWindow } from '../../platform/index.ts';
import { desktop } from '../desktop.ts';

/** What the application knows of a window. */
interface WindowMetadata {
  windowId: number;
  pageName?: string;
  secondaryWindow?: boolean;
  testType?: TestTypeEnum;
  testInvariantId?: string;
}

/** The open windows, newest first. */
export class WindowTracker {
  windows: DesktopWindow[] = [];
  windowMetadataByWindowId: Record<number, WindowMetadata> = {};

  registerWindow(record: WindowMetadata): void {
    this.windowMetadataByWindowId[record.windowId] = record;
    this.refreshWindowsList();
  }

  refreshWindowsList(): void {
    // The lookups that take the first match rely on this order to get the newest window.
    this.windows = desktop().allWindows().reverse();
    const known = this.windowMetadataByWindowId;
    // With windows 3 and 1 open and records for 1 and 2, only the record for 1 is kept.
    this.windowMetadataByWindowId = Object.fromEntries(
      this.windows.filter(({ id }) => known[id]).map(({ id }) => [id, known[id]!]),
    );
  }

  getAllWindows(): DesktopWindow[] {
    this.refreshWindowsList();
    return this.windows;
  }
  getAllWindowsForTestType(testType: TestTypeEnum): DesktopWindow[] {
    return this.matching(record => record.testType === testType);
  }
  getAlreadyOpenWindow(testInvariantId: string | undefined): DesktopWindow | undefined {
    // Without this, undefined would equal the missing id of any window registered without a test.
    if (!testInvariantId) return undefined;
    return this.matching(record => record.testInvariantId === testInvariantId)[0];
  }
  getAlreadyOpenWindowByName(pageName: string | undefined): DesktopWindow | undefined {
    if (!pageName) return undefined;
    return this.matching(record => record.pageName === pageName)[0];
  }
  getAllSecondaryWindows(): DesktopWindow[] {
    return this.matching(record => record.secondaryWindow === true);
  }

  private matching(isWanted: (record: WindowMetadata) => boolean): DesktopWindow[] {
    return this.getAllWindows().filter(({ id }) => {
      const record = this.windowMetadataByWindowId[id];
      return record !== undefined && isWanted(record);
    });
  }
}
