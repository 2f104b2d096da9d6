import '@fontsource-variable/inter';
import '../../ui/shell/theme/page.css';
import './style.css';
import { createRoot } from 'react-dom/client';
import { cssVariables } from '../../ui/shell/theme/tokens.ts';
import { Application } from './application.tsx';

const { style } = document.documentElement;
for (const [name, value] of Object.entries(cssVariables)) style.setProperty(name, value);
createRoot(document.getElementById('root')!).render(<Application />);
