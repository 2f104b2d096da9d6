import '@fontsource-variable/inter';
import '../../ui/shell/theme/page.css';
import './style.css';
import { createRoot } from 'react-dom/client';
import { cssVariables } from '../../ui/shell/theme/tokens.ts';
import { loadSentences } from '../../ui/trainer/steps/sentence-language.ts';
import { Application } from './application.tsx';
import { preferredLanguage } from './texts.ts';

// Many people double-click everything. What starts a browser or a run would start two.
document.addEventListener(
  'click',
  event => {
    if (event.detail < 2 || !(event.target as Element).closest('button')) return;
    event.preventDefault();
    event.stopPropagation();
  },
  true,
);

const { style } = document.documentElement;
for (const [name, value] of Object.entries(cssVariables)) style.setProperty(name, value);
await loadSentences(preferredLanguage());
createRoot(document.getElementById('root')!).render(<Application />);
