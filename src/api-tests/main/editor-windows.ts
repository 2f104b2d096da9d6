import type { SaveUnderWay } from '../../api/client/save-under-way.ts';
import { type Credentials, TestTypeEnum } from '../../api/models/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import { makeMainPath } from '../../shell/channels/routes.ts';
import type { EditApiTestMessage } from '../../shell/channels/web-application.ts';
import { VORN_WINDOW_TITLE_PREFIX } from '../../shell/channels/windows.ts';
import { desktop } from '../../shell/desktop.ts';
import { answerLocalPage, handleLocalPage, onLocalPage } from '../../shell/handlers/local-page-channels.ts';
import { getCurrentApiClient } from '../../shell/http/service-client.ts';
import { currentPerson } from '../../shell/main/authenticator.ts';
import { saveDownloadsOf } from '../../shell/main/downloads.ts';
import { shell } from '../../shell/main/state.ts';
import { forgetUnsavedWork, keepUnsavedWork, type UnsavedWork } from '../../shell/main/unsaved-work.ts';
import { keepSave, leaveSave } from '../../shell/main/whole-saves.ts';
import type { ApiTestEditor } from '../../shell/surroundings.ts';
import { translate } from '../../shell/texts/translate.ts';
import { createNewAppWindow } from '../../shell/windows/app-window.ts';
import { askToClose, letPageDecide } from '../../shell/windows/page-decides.ts';
import {
  type ApiTestEditorScriptConfig,
  ApiTestEditorChannel as Channel,
  type RunRequest,
  type SavedValues,
  type TestProperties,
  type UnsavedApiTest,
} from '../editor-window/contract.ts';
import { refreshWebApplication } from './refresh-web-application.ts';
import { openRunner } from './test-runs.ts';

type Window = ReturnType<typeof createNewAppWindow>;

/** What a window is opened with, and opened again. */
type KeptMessage = EditApiTestMessage & { credentialsId?: string; unsaved?: UnsavedApiTest };

const size = { width: 1360, height: 900, minWidth: 720, minHeight: 480 };

const untilIdle = 'new Promise(done => requestIdleCallback(() => done(), { timeout: 2000 }))';

const titleOf = (name: string | null | undefined): string =>
  `${VORN_WINDOW_TITLE_PREFIX}${name || translate('common:window.api-test')}`;

/** The windows in which API tests are written, one for each test. */
export class ApiTestEditorWindows implements ApiTestEditor {
  /** By test and branch; new tests have none yet. */
  private readonly open = new Map<Window, string | undefined>();
  /** The unsaved work of the open windows, by its ids. */
  private readonly atWork = new Set<string>();
  /** Told when somebody thinks better of closing the window. */
  private readonly keptOpen = new WeakMap<Window, () => void>();

  editApiTest(message: EditApiTestMessage): Promise<void> {
    return this.edit(message, uuidV4());
  }

  async takeUpApiTest(id: string, content: unknown): Promise<void> {
    const { credentialsId, ...message } = content as KeptMessage;
    const { api } = getCurrentApiClient();
    // Without them the test can still be edited.
    const credentials =
      credentialsId && (await api.credentials.getCredentials(credentialsId).catch(() => {}));
    await this.edit({ ...message, ...(credentials && { credentials }) }, id);
  }

  isOpen(id: string): boolean {
    return this.atWork.has(id);
  }

  private async edit(message: KeptMessage, channelId: string): Promise<void> {
    const { workspaceId, testId, testName, ...config } = message;
    const edited = testId && `${testId} ${config.branchName ?? ''}`;
    const known = edited && [...this.open].find(([, key]) => key === edited)?.[0];
    if (known) {
      known.focus();
      return;
    }
    const place = `workspaces/${encodeURIComponent(workspaceId)}/tests`;
    const window = createNewAppWindow({
      ...size,
      title: titleOf(testName),
      path: makeMainPath(testId ? `${place}/${encodeURIComponent(testId)}/edit` : `${place}/create`),
      pathSearch: `channel=${channelId}`,
      hideMenuBarOnWindows: true,
    });
    shell.windowTracker.registerWindow({
      windowId: window.id,
      testType: TestTypeEnum.Api,
      ...(testId && { testInvariantId: testId }),
    });
    this.open.set(window, edited || undefined);
    this.atWork.add(channelId);
    saveDownloadsOf(window.page.session);
    const page = { ...config, workspaceId };
    const stop = this.answer(window, channelId, page);
    const stopKeeping = [keepUnsaved(channelId, message, page), keepSaves(channelId)];
    window.on('closed', () => {
      this.open.delete(window);
      this.atWork.delete(channelId);
      stop();
      for (const stop of stopKeeping) stop();
    });
  }

  closeAllApiTestWindows(): void {
    for (const window of [...this.open.keys()]) window.destroy();
  }

  async askToCloseApiTestWindows(): Promise<boolean> {
    for (const window of [...this.open.keys()]) {
      const isKept = new Promise<boolean>(resolve => this.keptOpen.set(window, () => resolve(false)));
      window.focus();
      if (!(await Promise.race([askToClose(window), isKept]))) return false;
    }
    return true;
  }

  /** What this one window asks for. Gives what ends it. */
  private answer(window: Window, channelId: string, config: ApiTestEditorScriptConfig): () => void {
    const runner = openRunner((channel, message) => window.page.send(channel + channelId, message));
    // Its process would take the machine from the window while that opens.
    window.page.on('loaded', () => void window.page.run(untilIdle).then(runner.prepare, () => {}));
    const close = closeAfterQuestion(window, () => window.page.send(Channel.REQUEST_CLOSE + channelId));
    const offs = [
      answerLocalPage(Channel.GET_SCRIPT_CONFIG + channelId, () => {
        close.ask();
        return config;
      }),
      handleLocalPage(Channel.REFRESH_MAIN_UI + channelId, (...saved: SavedValues) => {
        const [{ invariant_id }, branchName] = saved;
        this.open.set(window, `${invariant_id} ${branchName}`);
        if (invariant_id) Object.assign(config, { savedTestId: invariant_id, branchName });
        return refreshWebApplication(...saved);
      }),
      handleLocalPage(Channel.TEST_PROPERTIES_CHANGED + channelId, ({ name }: TestProperties) => {
        window.title = titleOf(name);
      }),
      onLocalPage(Channel.CLOSE_WINDOW + channelId, () => {
        forgetUnsavedWork(channelId);
        close.confirm();
      }),
      onLocalPage(Channel.CANCEL_CLOSE_WINDOW + channelId, () => {
        close.cancel();
        this.keptOpen.get(window)?.();
      }),
      handleLocalPage(Channel.RUN + channelId, (request: RunRequest) => runner.run(request)),
      onLocalPage(Channel.STOP_RUN + channelId, () => runner.stop()),
    ];
    return () => {
      runner.close();
      for (const off of offs) off();
    };
  }
}

/** A window that is closed without its page's word leaves its work behind. */
function keepUnsaved(
  channelId: string,
  { credentials, ...message }: KeptMessage,
  config: ApiTestEditorScriptConfig,
): () => void {
  const credentialsId = (credentials as Credentials | undefined)?.id ?? undefined;
  // Another one may log in before the last change is written.
  const person = currentPerson();
  return onLocalPage(Channel.KEEP_UNSAVED + channelId, (unsaved?: UnsavedApiTest) => {
    // A page that is loaded again goes on with it.
    Object.assign(config, { unsaved }, unsaved && { branchName: unsaved.branchName });
    const describe = (): UnsavedWork => ({
      kind: 'api-test',
      person,
      name: unsaved?.document.test.name ?? '',
      content: { ...message, branchName: unsaved?.branchName, credentialsId, unsaved },
    });
    keepUnsavedWork(channelId, unsaved && describe);
  });
}

/** What a window leaves half done is taken back by the next save or log-in. */
function keepSaves(channelId: string): () => void {
  let kept: string | undefined;
  const off = handleLocalPage(Channel.KEEP_SAVE + channelId, async (save?: SaveUnderWay) => {
    if (kept) forgetUnsavedWork(kept);
    kept = save && (await keepSave(save));
  });
  return () => {
    off();
    if (kept) leaveSave(kept);
  };
}

/** The page decides about what is typed into an open dialog, then about its unsaved work, once there is a page. */
function closeAfterQuestion(window: Window, question: () => void) {
  let isToAsk = false;
  let isToQuit = false;
  letPageDecide(window, event => {
    if (!isToAsk) return;
    event.preventDefault();
    isToQuit = event.isQuitting;
    question();
  });
  return {
    ask: () => {
      isToAsk = true;
    },
    confirm: () => {
      window.destroy();
      if (isToQuit) desktop().quit();
    },
    cancel: () => {
      isToQuit = false;
    },
  };
}
