import '@fontsource-variable/inter';
import '../theme/page.css';
import './notice.css';
import { VORN_APP_MESSAGE_TYPE, VornAppAction } from '../../../shell/channels/web-application.ts';
import { applyContentPolicy, contentPolicy } from '../content-policy.ts';
import { cssVariables } from '../theme/tokens.ts';

/** A page that needs nothing but its address: what the user waits for, or why there is nothing to see. */
const notice = new URLSearchParams(location.search);
const element = <Name extends keyof HTMLElementTagNameMap>(name: Name) => document.querySelector(name)!;

const root = document.documentElement;
root.lang = notice.get('language') ?? 'en';
for (const [name, value] of Object.entries(cssVariables)) root.style.setProperty(name, value);
root.classList.toggle('is-waiting', !notice.has('text'));

// Guides may be blocked on this machine, which a guided tour finds out while people wait here.
if (!notice.has('text') && window.desktopApi) {
  void import('../guides/agent.ts').then(({ guideScript, installGuideAgent }) => {
    const script = guideScript(window.__vorn_envConfig.guideScriptUrl);
    applyContentPolicy(contentPolicy(script));
    installGuideAgent(script);
  });
}

element('h1').textContent = notice.get('heading');
element('p').textContent = notice.get('text');
const button = element('button');
button.textContent = notice.get('retryLabel');
button.hidden = !notice.has('retryLabel');
button.addEventListener('click', () => {
  button.disabled = true;
  const message = { messageType: VORN_APP_MESSAGE_TYPE, action: VornAppAction.RETRY_NAV_TO_WEB_APP };
  window.postMessage(message, location.origin);
});
