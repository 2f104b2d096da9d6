import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { afterEach } from 'vitest';
import { NoticeStack } from '../../src/ui/kit/notices.tsx';
import { i18n, startTexts } from '../../src/ui/shell/texts/i18n.ts';
import { Look } from '../../src/ui/shell/theme/look.tsx';
import { runEffects } from './effects.ts';

const shown: (() => void)[] = [];

/** Shows something of the local pages inside a test's page, with the real look and texts, until the test ends. */
export async function show(content: ReactNode, language = 'en'): Promise<HTMLElement> {
  if (i18n.isInitialized) await i18n.changeLanguage(language);
  else await startTexts(language);
  const place = document.createElement('div');
  document.body.append(place);
  const root = createRoot(place);
  shown.push(() => {
    root.unmount();
    place.remove();
  });
  flushSync(() =>
    root.render(
      <Look>
        <NoticeStack>
          <MemoryRouter>{content}</MemoryRouter>
        </NoticeStack>
      </Look>,
    ),
  );
  runEffects();
  return place;
}

afterEach(() => {
  for (const end of shown.splice(0)) end();
});
