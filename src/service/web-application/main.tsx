import '../../ui/shell/theme/page.css';
import './style.css';
import { createRoot } from 'react-dom/client';
import { cssVariables } from '../../ui/shell/theme/tokens.ts';
import { typefaceReady } from '../../ui/shell/theme/typeface.ts';
import { loadSentences } from '../../ui/trainer/steps/sentence-language.ts';
import { Application } from './application.tsx';
import { preferredLanguage } from './texts.ts';

// Many people double-click everything. What starts a browser or a run would start two.
document.addEventListener(
  'click',
  event => {
    const button = event.detail > 1 && (event.target as Element).closest('button');
    // What is missing in a form is said again: the second press has wiped it away.
    if (!button || button.form?.matches(':invalid')) return;
    event.preventDefault();
    event.stopPropagation();
  },
  true,
);

const { style } = document.documentElement;
for (const [name, value] of Object.entries(cssVariables)) style.setProperty(name, value);
await Promise.all([loadSentences(preferredLanguage()), typefaceReady()]);
createRoot(document.getElementById('root')!).render(<Application />);
