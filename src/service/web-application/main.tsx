import '@fontsource-variable/inter';
import './style.css';
import { createRoot } from 'react-dom/client';
import { Application } from './application.tsx';

createRoot(document.getElementById('root')!).render(<Application />);
