import { createRoot } from 'react-dom/client';
import { loadFakeData } from '../../model/page/template/fake-data.ts';
import { MAIN_ROOT } from '../../shell/channels/routes.ts';
import { configureTrainer } from '../../trainer/store/configuration.ts';
import { startMirror } from '../../trainer/store/mirror.ts';
import { slicesBesideTrainer } from '../../trainer/store/slices-beside-trainer.ts';
import type { TrainerStore } from '../../trainer/store/store.ts';
import { Application } from './application.tsx';
import { applyContentPolicy, contentPolicy } from './content-policy.ts';
import { initRollbar } from './error-reports.ts';
import { guideScript, installGuideAgent } from './guides/agent.ts';
import { fetchScreens } from './screens.tsx';
import { followLanguage, languageAtStart, startTexts } from './texts/i18n.ts';
import { typefaceReady } from './theme/typeface.ts';

async function start(): Promise<void> {
  const { baseApiUrl, baseWebAppUrl = '', env, guideScriptUrl } = window.__vorn_envConfig;
  const script = guideScript(guideScriptUrl);
  applyContentPolicy(contentPolicy(script));
  installGuideAgent(script);
  initRollbar();
  configureTrainer({ API_URL: baseApiUrl, BASE_URL: baseWebAppUrl, ENVIRONMENT: env });

  const screens = fetchScreens(location.pathname);
  const texts = startTexts(languageAtStart());
  const [store] = await Promise.all([openMirror(), texts, screens, typefaceReady()]);
  followLanguage();
  createRoot(document.getElementById('root')!).render(<Application store={store} />);
}

/** Only windows of a training session load what knows the test and its steps. */
async function openMirror(): Promise<TrainerStore> {
  if (location.pathname.startsWith(MAIN_ROOT)) return startMirror(slicesBesideTrainer);
  const { allSlices } = await import('../../trainer/store/slices.ts');
  // The mirror has to make the same of an action as the main process, which makes up data for variables.
  return startMirror(allSlices, loadFakeData());
}

void start();
