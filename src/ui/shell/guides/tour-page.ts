import { PENDO_TO_SHELL_MESSAGE_TYPE } from '../../../trainer/store/apis/walkthrough-vocabulary.ts';
import { faces } from '../theme/tokens.ts';
import { LocalGuideAgent } from './local-agent.ts';

/** The script of the page on which new users take the guided tour. The recorder there passes its messages on. */
window.pendo = new LocalGuideAgent({
  place: 'page',
  guidesAddress: '/guides.json',
  tell: (message, step) => {
    const data = { messageType: PENDO_TO_SHELL_MESSAGE_TYPE, payload: { message, ...step } };
    // A posted message would come too late where the same click leads to another page.
    window.dispatchEvent(new MessageEvent('message', { data, origin: location.origin }));
  },
});

const [face = ''] = faces.text.split(',');
document.fonts.add(new FontFace(face.replaceAll("'", ''), 'url(/inter.woff2)', { weight: '100 900' }));
