import { createRoot } from 'react-dom/client';
import { startTexts } from '../../shell/texts/i18n.ts';
import { Gallery } from './gallery.tsx';

/** Not part of the application: `vite src/ui/kit/gallery`, with "?lang=ja" and "?section=buttons" as one likes. */
const query = new URLSearchParams(location.search);
await startTexts(query.get('lang') ?? 'en');
createRoot(document.getElementById('root')!).render(<Gallery only={query.get('section')} />);
