import { createRoot } from 'react-dom/client';
import { MemoryRouter } from 'react-router';
import { startTexts } from '../../shell/texts/i18n.ts';
import { Look } from '../../shell/theme/look.tsx';
import { NoticeStack } from '../notices.tsx';
import { Gallery } from './gallery.tsx';

/** Not part of the application: `vite src/ui/kit/gallery`, with "?lang=ja" and "?section=buttons" as one likes. */
const query = new URLSearchParams(location.search);
await startTexts(query.get('lang') ?? 'en');
createRoot(document.getElementById('root')!).render(
  <Look>
    <NoticeStack>
      <MemoryRouter>
        <Gallery only={query.get('section')} />
      </MemoryRouter>
    </NoticeStack>
  </Look>,
);
