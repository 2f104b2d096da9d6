import { DraggedThing, editorWithKeyboard, nextFrame, scrolledAround } from '../../model/page/dom/index.ts';
import { uuidV4 } from '../../model/page/index.ts';
import { createFindHost } from '../find-host/find-host.ts';
import { bringCaret, isOfSameMake } from './caret.ts';
import { awaitColumn } from './columns.ts';
import type { FrameHost } from './contract.ts';
import { dragAway, dropFromOutside, endDrag, restOnTheWay, simulateDrag } from './drag.ts';
import { DragEffect } from './drag-effect.ts';
import { noteFading } from './fading.ts';
import { awaitFirstDrawing, watchFirstDrawing } from './first-drawing.ts';
import { placeInOwner } from './frame-place.ts';
import { choose, pressFileInput, pressList, setValue } from './given-values.ts';
import { isFloating, isShown, placeToShow } from './hidden-element.ts';
import { awaitChoice, focus } from './keyboard.ts';
import { Leaving } from './leaving.ts';
import { isLoading } from './loading.ts';
import { scrollToRecorded } from './long-list.ts';
import { mark } from './mark.ts';
import { pointBeside } from './place-in-view.ts';
import { elementAt, middleOf, receivesEvents } from './points.ts';
import { PressGuard } from './press-guard.ts';
import { pick, query } from './query.ts';
import { awaitClosing, describe, dialogOver, hasComeIn, makeReady } from './readiness.ts';
import { findFileInput, read } from './reading.ts';
import { refusedText } from './refused-text.ts';
import { awaitElements, awaitLayer, makesRoom, rest, restOfPage } from './rest.ts';
import { letTimePass } from './time-passes.ts';
import {
  awaitEmptied,
  beginTyping,
  isCellWritten,
  paste,
  pasteWithKey,
  placeOfValue,
  selectChanged,
  suggests,
  takesLetter,
  writtenSoFar,
} from './typing.ts';

export function createFrameHost(): FrameHost {
  const finds = createFindHost();
  const queried = new Map<string, Element>();
  const guard = new PressGuard();
  let leaving: Leaving | undefined;
  let dragEffect: DragEffect | undefined;
  let dragged: DraggedThing | undefined;
  noteFading();
  watchFirstDrawing();

  const keep = (element: Element): string => {
    const key = uuidV4();
    queried.set(key, element);
    return key;
  };
  /** Nothing once the page has been left. */
  const lookUp = (key: string) => queried.get(key) ?? finds.element(key);
  const known = (key: string): Element => {
    const element = lookUp(key);
    if (!element) throw new Error('The element is no longer known');
    return element;
  };
  const watchPage = (key: string): void => {
    const element = lookUp(key);
    dragEffect?.end();
    dragEffect = element && new DragEffect(element);
  };

  return {
    async find({ read: source, ...request }) {
      const question = source && (source.kind === 'seen' ? 'presence' : 'value');
      const answer = await finds.find({ ...request, ...(question && { question }) });
      const element = source && finds.element(answer.resultKey);
      return element ? { ...answer, read: read(element, source) } : answer;
    },
    attempt: finds.attempt,
    rehearse: finds.rehearse,
    element: lookUp,
    release(key) {
      queried.delete(key);
      finds.release(key);
    },
    async query(request) {
      const found = await query(request);
      const element = pick(found, request.which);
      return { count: found.length, ...(element && { key: keep(element) }) };
    },
    isShown,
    isFloating: key => isFloating(known(key)),
    placeToShow,
    scrollToRecorded,
    async makeReady(key, request) {
      const element = known(key);
      if (request.needs !== 'place') {
        await awaitFirstDrawing();
        letTimePass();
      }
      if (guard.pressed && request.needs !== 'place') await awaitClosing(guard.pressed, element);
      if (guard.pressed && request.needs === 'press') await awaitColumn(guard.pressed, guard.watchedAt);
      if (request.needs === 'press' && element === document.body) await restOfPage();
      let answer = await makeReady(element, request);
      if (request.needs === 'press' && (await leaving?.end(element)))
        answer = await makeReady(element, request);
      const { needs, place, keepsMenuClosed = false } = request;
      if ('point' in answer && needs === 'press') {
        guard.watch(element, answer.point, { keepsMenuClosed, isAtPlace: place !== undefined });
        leaving = new Leaving(element);
      }
      return answer;
    },
    middleOf(key, place) {
      const element = lookUp(key);
      return element && middleOf(element, place);
    },
    isReached(key, at) {
      const element = lookUp(key);
      return element !== undefined && receivesEvents(element, elementAt(at));
    },
    placeInOwner,
    letPassBy: () => guard.letPassBy(),
    pressed() {
      const { isUnfelt } = guard;
      const missed = guard.end();
      return { ...(missed && { missed }), ...(isUnfelt && { isUnfelt }) };
    },
    async beginTyping(key, place) {
      const element = known(key);
      await hasComeIn(element);
      await awaitChoice(element);
      return beginTyping(element, place);
    },
    placeOfValue: (key, value) => placeOfValue(known(key), value),
    selectChanged: (key, text) => selectChanged(known(key) as HTMLTextAreaElement, text),
    pasteWithKey,
    paste: (key, text) => paste(known(key), text),
    writtenSoFar(key, text) {
      const element = lookUp(key);
      return element ? writtenSoFar(element as HTMLInputElement, text) : 0;
    },
    refusedText(key, typed) {
      const element = lookUp(key);
      return element && refusedText(element, typed);
    },
    isCellWritten(key) {
      const cell = lookUp(key);
      return cell === undefined || isCellWritten(cell);
    },
    setValue: (key, value, isPressed) => setValue(known(key), value, isPressed),
    async focus(key) {
      const element = known(key) as HTMLElement;
      await awaitChoice(element);
      focus(element);
      await (element === document.body ? restOfPage() : hasComeIn(element));
      return element.isContentEditable;
    },
    bringCaret,
    dialogOver(key) {
      const dialog = dialogOver(known(key));
      return dialog && describe(dialog);
    },
    hasKeyboard(key) {
      const element = lookUp(key);
      return element?.isConnected === true && element.matches(':focus');
    },
    nextEditor(key, recorded) {
      const editor = editorWithKeyboard();
      const isNext = editor && editor !== lookUp(key) && isOfSameMake(editor, recorded);
      return isNext ? keep(editor) : undefined;
    },
    suggests: (key, pressed) => suggests(known(key), pressed),
    awaitElements,
    async awaitLayer(key, longestMs) {
      if (lookUp(key) === document.body) await awaitLayer(longestMs);
    },
    awaitEmptied,
    takesLetter,
    drawn: nextFrame,
    isLoading,
    hearKey: key => (lookUp(key) === document.body ? restOfPage() : nextFrame()),
    rest,
    makesRoom,
    pointBeside(key, place, heldKey, heldPlace) {
      const element = lookUp(key);
      return element && pointBeside(element, place, { element: lookUp(heldKey), place: heldPlace });
    },
    scrolledAround(key) {
      const element = lookUp(key);
      return element ? scrolledAround(element) : { x: 0, y: 0 };
    },
    watchPage,
    watchDrag(key) {
      const element = lookUp(key);
      if (dragEffect?.dragged !== element) watchPage(key);
      dragEffect?.begin();
      dragged = element && new DraggedThing(element);
      const isDrawn = element?.matches('canvas') === true;
      return { isDrawn, isUnreadable: isDrawn && dragEffect?.isUnreadable === true };
    },
    hasFollowedDrag(at, targetKey) {
      const target = targetKey && lookUp(targetKey);
      if (target) dragged?.aimAt(target, at);
      return dragEffect?.hasMoved() ?? true;
    },
    letTimePass,
    compareDrag: async (recorded, longestMs) => (await dragged?.compare(recorded, longestMs)) ?? 'same',
    async hasAnsweredDrag() {
      if (!dragEffect || dragEffect.hasAnswer()) return true;
      await rest();
      return dragEffect.hasAnswer();
    },
    pressList: key => pressList(known(key)),
    choose: (key, options, type) => choose(known(key), options, type),
    read: (key, source) => read(known(key), source),
    describe: key => describe(known(key)),
    async fileInput(key) {
      const input = findFileInput(known(key));
      if (input) await pressFileInput(input as HTMLInputElement);
      return input && keep(input);
    },
    simulateDrag(sourceKey, targetKey, place, heldAt) {
      const [source, target] = [known(sourceKey), known(targetKey)];
      const thing = new DraggedThing(source);
      dragged = thing;
      return simulateDrag({ source, heldAt }, target, place, at => thing.aimAt(target, at));
    },
    restOnTheWay: (sourceKey, key, heldAt) => restOnTheWay({ source: known(sourceKey), heldAt }, known(key)),
    dragAway: (key, heldAt) => dragAway({ source: known(key), heldAt }),
    dropFromOutside: (key, data, place) => dropFromOutside(known(key), data, place),
    endDrag(key) {
      const source = lookUp(key);
      if (source) endDrag(source);
    },
    mark: key => mark(known(key)),
  };
}
