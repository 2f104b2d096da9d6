import { createRoot } from 'react-dom/client';
import { loadFakeData } from '../../model/page/template/index.ts';
import { MAIN_ROOT } from '../../shell/channels/routes.ts';
import { configureTrainer } from '../../trainer/store/configuration.ts';
import { startMirror } from '../../trainer/store/mirror.ts';
import { Application } from './application.tsx';
import { applyContentPolicy, contentPolicy } from './content-policy.ts';
import { initRollbar } from './error-reports.ts';
import { guideScript, installGuideAgent } from './guides/agent.ts';
import { fetchScreens } from './screens.tsx';
import { followLanguage, languageAtStart, startTexts } from './texts/i18n.ts';

async function start(): Promise<void> {
  const { baseApiUrl, baseWebAppUrl = '', env, guideScriptUrl } = window.__vorn_envConfig;
  const script = guideScript(guideScriptUrl);
  applyContentPolicy(contentPolicy(script));
  installGuideAgent(script);
  initRollbar();
  configureTrainer({ API_URL: baseApiUrl, BASE_URL: baseWebAppUrl, ENVIRONMENT: env });

  fetchScreens(location.pathname);
  const texts = startTexts(languageAtStart());
  // The mirror has to make the same of an action as the main process. Windows beside the trainer's show nothing of it.
  if (!location.pathname.startsWith(MAIN_ROOT)) await loadFakeData();
  const store = startMirror();
  await texts;
  followLanguage();
  createRoot(document.getElementById('root')!).render(<Application store={store} />);
  await loadFakeData();
}

void start();
