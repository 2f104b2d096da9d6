/*
 * Leads LocalGuideAgent through a small guide with clicks and keys, as a person would. Before each
 * test the body is rebuilt and a fresh agent shows the first step. The mock tell takes the part of
 * the main process: it shows the next step in the same agent if that can show it, and otherwise
 * the recorded call is the result. The guide object is shared, so a test that adds steps has to
 * take them out again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { click, press, type } from '../../../../test/page/person.ts';
import { generatePendoIdentity } from '../../../trainer/store/guide-identity.ts';
import type { GuideRecord, GuideStep } from './guide.ts';
import { LocalGuideAgent } from './local-agent.ts';

/** As the main process does, where no other window can show the step. */
const tell = vi.fn((_message: string, asked?: { stepIndex: number }) => {
  // An agent in a page hands each change of step to tell, so without this the guide would stop
  // after its first step.
  const next = asked && agent.findGuideById('guide')!.steps[asked.stepIndex];
  if (next?.canShow()) next.show({ reason: 'api' });
});
let agent: LocalGuideAgent;

const step = (id: string, fields: Partial<GuideStep>): GuideStep => ({
  id,
  place: 'page',
  anchor: `#${id}`,
  advance: 'click',
  title: { en: `The ${id}`, ja: `${id}です` },
  text: { en: '', ja: '' },
  ...fields,
});
const guide: GuideRecord = {
  id: 'guide',
  steps: [
    step('name', { advance: 'typed', least: 3 }),
    step('send', {}),
    step('answer', { advance: 'next', after: ['.busy', '.ready'] }),
    step('list', { place: 'trainer' }),
  ],
};

async function load(locale = 'en'): Promise<void> {
  // A data address passes through the agent's own fetch without a server. The guide is serialised
  // here, so steps added later need another load.
  const guidesAddress = `data:application/json,${encodeURIComponent(JSON.stringify([guide]))}`;
  agent = new LocalGuideAgent({ place: 'page', guidesAddress, tell });
  await new Promise<void>((resolve, reject) =>
    agent.initialize({
      ...generatePendoIdentity({}, locale, '', '', {}, ''),
      events: { ready: () => {}, guidesLoaded: resolve, guidesFailed: reject },
    }),
  );
}
const bubble = () => document.querySelector('.vorn-element-ignore-actions')?.shadowRoot;
const says = (title: string | undefined) =>
  vi.waitFor(() => expect(bubble()?.querySelector('h3')?.textContent).toBe(title));
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;

beforeEach(async () => {
  tell.mockClear();
  document.body.innerHTML =
    '<input id="name"><p><button id="send">Send</button> <button id="other">Other</button></p><p id="answer"></p>';
  await load();
  agent.findGuideById('guide')!.steps[0]!.show({ reason: 'api' });
});
// Earlier agents keep their listeners on the window; once dismissed, they have no shown step to
// pass events to.
afterEach(() => agent.onGuideDismissed());

test('the guide leads from field to button to answer, and then to the other window', async () => {
  await says('The name');
  // Two characters are one short of the step's least, so Enter must not lead on; the third one
  // makes the difference.
  await type('An');
  await press('Enter');
  await says('The name');
  await type('n');
  await press('Enter');
  await says('The send');

  const pressed = vi.fn();
  find('#other').onclick = pressed;
  await click(find('#other'));
  expect(pressed).not.toHaveBeenCalled();
  expect(document.querySelectorAll('[vorn-walkthrough-target]')).toHaveLength(1);
  await click(find('#send'));
  await says(undefined);
  // Both have to be seen, one after the other.
  for (const state of ['ready', 'busy']) {
    // Here ready comes before busy and does not count, and busy alone is not enough. Only the
    // second ready, after the loop, completes the order.
    document.body.className = state;
    await new Promise(requestAnimationFrame);
    expect(bubble()).toBeUndefined();
  }
  document.body.className = 'ready';
  await says('The answer');
  await press('Enter');
  await says(undefined);
  // The last step belongs to the trainer, so this agent cannot show it and only reports it.
  expect(tell).toHaveBeenLastCalledWith('walkthrough-context-switch', { stepId: 'list', stepIndex: 3 });
});

test('a page that is loaded again tells which fields it has forgotten', async () => {
  const isEmpty = () => agent.findGuideById('guide')!.steps.map(each => each.isEmpty?.());
  // Only a step that is filled in can count as empty.
  expect(isEmpty()).toEqual([true, false, false, false]);
  await type('Ann');
  await press('Tab');
  await says('The send');
  expect(isEmpty()).toEqual([false, false, false, false]);
  agent.onGuideDismissed();
  await load('ja');
  agent.findGuideById('guide')!.steps[1]!.show({ reason: 'api' });
  await says('sendです');
});

test('who leaves the form that a step has opened is led to that step again', async () => {
  agent.onGuideDismissed();
  // The new steps get the indexes 4 and 5. The agent from beforeEach knows only the first four,
  // hence the second load.
  guide.steps.push(step('other', {}), step('far', { place: 'trainer', openedBy: 'other' }));
  await load();
  const opener = find('#other');
  for (const _ of ['once', 'and again']) {
    agent.findGuideById('guide')!.steps[4]!.show({ reason: 'api' });
    await says('The other');
    await click(opener);
    expect(tell).toHaveBeenLastCalledWith('walkthrough-context-switch', { stepId: 'far', stepIndex: 5 });
    // The missing opener stands for the open form. Its return means that the form was left, and
    // the agent asks for step 4 again.
    opener.remove();
    await new Promise(requestAnimationFrame);
    expect(bubble()).toBeUndefined();
    document.body.append(opener);
    await says('The other');
  }
  guide.steps.length = 4;
});
