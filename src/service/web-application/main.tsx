import '@fontsource-variable/inter';
import '../../ui/shell/theme/page.css';
import './style.css';
import { createRoot } from 'react-dom/client';
import { cssVariables } from '../../ui/shell/theme/tokens.ts';
import { loadSentences } from '../../ui/trainer/steps/sentence-language.ts';
import { Application } from './application.tsx';
import { preferredLanguage } from './texts.ts';

const { style } = document.documentElement;
for (const [name, value] of Object.entries(cssVariables)) style.setProperty(name, value);
await loadSentences(preferredLanguage());
createRoot(document.getElementById('root')!).render(<Application />);
