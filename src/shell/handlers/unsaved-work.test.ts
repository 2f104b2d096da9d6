import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openFakeShell } from '../../../test/fake-shell.ts';
import { keepUnsavedWork, unsavedWorkIsKept } from '../main/unsaved-work.ts';
import type { ApiTestEditor, TestBrowserSessions } from '../surroundings.ts';
import { offerUnsavedWork } from './unsaved-work.ts';

test('who is offered several tests answers for all of them before the first window comes', async () => {
  const done: string[] = [];
  const open = (name: string) => async () => void done.push(name);
  const { desktop } = openFakeShell({
    testBrowser: {
      isTrainingWindowActive: () => false,
      createBrowserTest: open('trainer'),
    } as unknown as TestBrowserSessions,
    apiTestEditor: {
      takeUpApiTest: open('API test'),
      isOpen: (id: string) => id === 'open',
    } as unknown as ApiTestEditor,
  });
  desktop.paths.userData = mkdtempSync(join(tmpdir(), 'offer-'));
  desktop.choose = ({ buttons }) => {
    done.push('question');
    return buttons.length - 1;
  };
  const kinds = {
    one: 'training',
    two: 'api-test',
    three: 'training',
    open: 'api-test',
    four: 'save',
  } as const;
  for (const [id, kind] of Object.entries(kinds)) {
    keepUnsavedWork(id, () => ({ kind, person: '', name: id, content: { payload: {}, sessionType: 'new' } }));
    await unsavedWorkIsKept(id);
  }
  await offerUnsavedWork();
  // There is one trainer: the other training waits for the next start. What is open waits for nobody.
  expect(done).toEqual(['question', 'question', 'API test', 'trainer']);
  rmSync(desktop.paths.userData, { recursive: true });
});
