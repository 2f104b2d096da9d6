import { type FindElementDescriptor, isCustomFindType, type Phrase, say } from '../../model/page/index.ts';
import type { EntryArgs, KeyPress, SingleKeyPress } from '../../model/steps/script/index.ts';
import {
  awaitEffect,
  awaitEmptied,
  awaitEntries,
  awaitLetter,
  awaitSuggestions,
} from '../answers-to-typing.ts';
import { bringCaret } from '../caret.ts';
import type { ChromePage } from '../chrome/chrome-page.ts';
import { isGone } from '../chrome/script-worlds.ts';
import { phraseOfWanted } from '../finding/phrases.ts';
import { impossible, reach } from '../finding/reach.ts';
import type { Target } from '../finding/target.ts';
import { namesOfHeld, withHeldKeys } from '../held-keys.ts';
import { keepPause } from '../kept-pauses.ts';
import { pullSlider } from '../slider.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { createOneTimeCode } from '../values/one-time-code.ts';
import type { Verbs } from './verbs.ts';

export const keyboardVerbs: Verbs<'enter_text_on_page' | 'send_keys' | 'enter_auth_code'> = {
  enter_text_on_page: async ({ find, text, isAnswered, ...how }, run) => {
    const wanted = run.text(text);
    if (isAnswered) await awaitEmptied(run);
    return onField(run, find, async target => {
      await enterText(run, target, wanted, how);
      return say`Entered text into ${target.phrase}.`;
    });
  },

  enter_auth_code: ({ find }, run) =>
    run.onElement(find, async target => {
      const secret = secretOf(run);
      await enterText(run, target, createOneTimeCode(secret));
      return say`Entered an authentication code into ${target.phrase}.`;
    }),

  send_keys: ({ find, keys }, run) =>
    onField(run, find, async target => {
      if (!keys.length) throw new StepFailure(say`The step does not say which keys to press.`);
      const isFree = (dialog: Phrase | undefined) => dialog === undefined;
      const dialog = await run.until(() => run.ask(target, 'dialogOver'), isFree, run.patience.act);
      if (dialog) throw impossible('press keys on', target.phrase, say`${dialog} covers it`);
      const isEditor = await run.ask(target, 'focus');
      const leftMs = (run.session.pressed?.at ?? 0) + focusingMs - performance.now();
      if (isEditor && leftMs > 0) await run.pause(leftMs);
      // Some put the caret where they last heard of it: the browser tells them a moment after each letter.
      if (isEditor) await run.session.hosts.call(target.frame, 'hearKey', [target.key]);
      run.beginToAct();
      let pressedAt: number | undefined;
      for (const [at, each] of keys.entries()) {
        const key = forThisSystem(each);
        if (!isUndoing(key)) await keepPause(run, each, pressedAt);
        if (each.caret && !isUndoing(key) && !(await bringCaret(run, target.frame, each.caret, pressedAt)))
          throw impossible('press keys on', target.phrase, say`the caret does not stay where it was`);
        if (each.isAnswered) await awaitEntries(run, target);
        if (!isEditor && key.key === 'Backspace' && keys[at - 1]?.key !== 'Backspace')
          await run.pause((pressedAt ?? run.session.lastStep.endedAt) + lettingGoMs - performance.now());
        await awaitSuggestions(run, target, key.key);
        if (each.pasted) await run.session.hosts.call(target.frame, 'pasteWithKey', [each.pasted]);
        pressedAt = performance.now();
        await pressKey(target.frame.page(), key);
        if (isLetter(key)) run.session.wroteAt = pressedAt;
        if (at === keys.length - 1) continue;
        if (isLetter(key) && (await awaitLetter(run, target))) continue;
        await awaitEffect(run, target, pressedAt);
      }
      return say`Pressed ${keys.map(key => nameOf(forThisSystem(key))).join(', ')} on ${target.phrase}.`;
    }),
};

/** Whoever writes on is still in the same field, whatever the page shows around it by now. */
async function onField(
  run: StepRun,
  find: FindElementDescriptor,
  act: (target: Target) => Promise<Phrase>,
): Promise<Phrase> {
  const { session } = run;
  const { written } = session;
  session.written = undefined;
  const uuid: string | undefined = isCustomFindType(find.findType)
    ? undefined
    : find.findTarget.selector?.uuid;
  const keep = (target: Target) => {
    if (uuid) session.written = { uuid, target };
  };
  if (written) {
    const { target } = written;
    const isSame = written.uuid === uuid && target.frame === run.frame;
    if (isSame && (await isStillThere(run, target))) {
      run.find = target.find;
      keep(target);
      return act(target);
    }
    const next = uuid && target.frame === run.frame && (await nextEditor(run, find, target));
    session.hosts.forget(target.frame, target.key);
    if (next) {
      keep(next);
      return act(next);
    }
  }
  return run.onElement(find, async target => {
    keep(target);
    return act(target);
  });
}

/** Where the page has taken the keyboard to since then, as from block to block. */
async function nextEditor(
  { session, frame }: StepRun,
  find: FindElementDescriptor,
  last: Target,
): Promise<Target | undefined> {
  const key = await session.hosts.call(frame, 'nextEditor', [last.key, find.findTarget.selector]);
  return key ? { frame, key, phrase: phraseOfWanted(find), find: { frameId: frame.id } } : undefined;
}

async function isStillThere(run: StepRun, target: Target): Promise<boolean> {
  try {
    return await run.ask(target, 'hasKeyboard');
  } catch (error) {
    if (isGone(error)) return false;
    throw error;
  }
}

/** Editors put the caret in its place once more after a press, and no hand is at the keys by then. */
const focusingMs = 250;
/** Fields keep the tags before them from whoever still holds the key that has deleted the letters. */
const lettingGoMs = 300;
/** Tables that have just closed one cell may take their time to open the next. */
const cellOpeningMs = 1_000;

/** Replaces what the field holds, key by key: pages look at every one of them. */
async function enterText(
  run: StepRun,
  target: Target,
  text: string,
  { place, pauses }: EntryArgs = {},
): Promise<void> {
  await reach(run, target, 'typing', 'enter text into');
  const { keyboard } = target.frame.page();
  const { hosts } = run.session;
  run.goOn();
  const begun = await hosts.call(target.frame, 'beginTyping', [target.key, place]);
  const { kind, isEmpty, handle, maxLength = Infinity } = begun;
  if (kind === 'none') throw refused(target);
  if (kind === 'picker') {
    // What shows the slider may close when the keyboard comes to it without a press.
    const isTaken = handle
      ? await pullSlider(run, target, handle, text)
      : await hosts.call(target.frame, 'setValue', [target.key, text]);
    if (!isTaken) throw refused(target);
    return;
  }
  if (!text) {
    if (!isEmpty) await keyboard.press('Backspace');
    return;
  }
  // A line break would send off the form around a field of one line.
  const written = kind === 'text' ? text.replace(/\s*[\r\n]+\s*/g, ' ') : text.replace(/\r\n?/g, '\n');
  // A code that was pasted into the first of its fields.
  const isTooLong = written.length > maxLength;
  if (isTooLong && (await run.session.hosts.call(target.frame, 'paste', [target.key, written]))) return;
  const isCellWritten = () => {
    const isWritten = () => hosts.call(target.frame, 'isCellWritten', [target.key]);
    return run.until(isWritten, Boolean, cellOpeningMs, cellOpeningMs / 50);
  };
  const isInLines = kind === 'lines' && !isEmpty;
  const missing = isInLines
    ? await run.session.hosts.call(target.frame, 'selectChanged', [target.key, written])
    : written;
  if (!missing) await keyboard.press('Backspace');
  for (let at = 0; at < missing.length; ) {
    // Letters of a step that was stopped would get between those of the next one.
    run.goOn();
    if (kind === 'text' && hasSignAt(missing, at)) {
      const written = await writtenSoFar(run, target, missing);
      if (written > at) {
        at = written;
        continue;
      }
    }
    const pause = kind === 'editor' && pauses?.find(each => each.at === at);
    if (pause) await keepPause(run, pause, performance.now());
    const letter = String.fromCodePoint(missing.codePointAt(at)!);
    at += letter.length;
    // Whoever stopped there may have chosen what the page has suggested for the last letters.
    if (pause && letter === '\n') {
      run.session.wroteAt = performance.now();
      await awaitSuggestions(run, target, 'Enter');
    }
    // Pages begin the new line with the sign of a list, which is a part of the text, or send the whole off.
    if (letter === '\n' && kind === 'lines') await target.frame.page().driver.keyboard.sendCharacter(letter);
    else if (letter === '\n') await keyboard.press('Enter');
    else await keyboard.type(letter);
    if (kind === 'editor') await awaitLetter(run, target);
    // The first letter opens the field that takes the others.
    if (kind === 'cell' && at === letter.length) await isCellWritten();
  }
  run.session.wroteAt = performance.now();
  if (kind === 'cell') {
    if (!(await isCellWritten())) throw refused(target);
  } else if (kind !== 'other') await pasteRefused(run, target, written);
}

const hasSignAt = (text: string, at: number): boolean =>
  at > 0 && /[^\p{L}\p{N}]/u.test(text.slice(at - 1, at + 1));

async function writtenSoFar({ session }: StepRun, { frame, key }: Target, text: string): Promise<number> {
  try {
    return await session.hosts.call(frame, 'writtenSoFar', [key, text]);
  } catch (error) {
    if (isGone(error)) return 0;
    throw error;
  }
}

async function pasteRefused(run: StepRun, target: Target, text: string): Promise<void> {
  const refusal = () => run.session.hosts.call(target.frame, 'refusedText', [target.key, text]);
  try {
    if (!(await refusal())) return;
    await run.ask(target, 'beginTyping');
    await target.frame.page().driver.keyboard.sendCharacter(text);
    if (!(await refusal())?.isWhole) return;
  } catch (error) {
    // The last letter has led to another page.
    if (isGone(error)) return;
    throw error;
  }
  throw refused(target);
}

const refused = ({ phrase }: Target) =>
  impossible('enter text into', phrase, say`the field does not take it`);

function secretOf({ session }: StepRun): string {
  const { totp_secret, secret, otp_secret } = session.context.credentials?.properties ?? {};
  const found = totp_secret ?? secret ?? otp_secret;
  if (!found)
    throw new StepFailure(say`The credentials of this session have no secret for authentication codes.`);
  return found;
}

function forThisSystem(press: KeyPress): SingleKeyPress {
  const { mac, windows } = press;
  return (process.platform === 'darwin' ? mac : process.platform === 'win32' ? windows : undefined) ?? press;
}

/** Undoing goes back to where something was written, wherever the caret is. */
const isUndoing = ({ key, ctrlKey, metaKey }: SingleKeyPress): boolean =>
  Boolean(ctrlKey || metaKey) && /^[yz]$/i.test(key);

const nameOf = (press: SingleKeyPress): string => [...namesOfHeld(press), press.key].join('+');

/** A smiling face counts as two in a text. */
const isLetter = ({ key }: SingleKeyPress): boolean => [...key].length === 1;

/** No keyboard writes these without Shift, and pages may ask for it. */
const isWithShift = ({ key }: SingleKeyPress): boolean => /^[A-Z~!@#$%^&*()_+{}|:"<>?]$/.test(key);

async function pressKey(page: ChromePage, press: SingleKeyPress): Promise<void> {
  const isHeld = namesOfHeld(press).length > 0;
  const held = isHeld ? press : { shiftKey: isWithShift(press) };
  // A character that no key of the layout gives is written as it is.
  const isWritten = isLetter(press) && !isHeld;
  await withHeldKeys(page, held, () => page.keyboard[isWritten ? 'type' : 'press'](press.key));
}
