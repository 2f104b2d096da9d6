import { FindType, type MobileFindDescriptor } from '../../../model/page/index.ts';
import { type ScreenPoint, type TapDescriptor, TapType } from '../../../model/steps/script/index.ts';
import { invalid } from '../../kit/form.tsx';
import { missingFind } from '../forms/step-sentence.ts';
import {
  isFindComplete,
  isOnlyByXPath,
  selectorOfFind,
  withOnlyByXPath,
} from '../mobile-steps/mobile-finds.ts';

/** What is tapped: an element of the app, or what the service finds by its looks. */
export const TargetKind = { element: 'element', visual: 'visual' } as const;
export type TargetKind = (typeof TargetKind)[keyof typeof TargetKind];

export interface TapValues {
  type: TapType;
  targetKind: TargetKind;
  /** A find; its type has more paths than a form's could follow. */
  findDescriptor?: any;
  findPrompt: string;
  /** In per cent of the element's size. */
  xCoordinate: string;
  yCoordinate: string;
  onlyFindByXPath: boolean;
}

const leastPercent = 1;
const mostPercent = 99;

const promptOf = (find: MobileFindDescriptor | undefined): string => selectorOfFind(find)?.find_prompt ?? '';

const toPercent = (share = 0.5): string => String(Math.round(share * 1000) / 10);
const toShare = (percent: string): number => Number((Number(percent) / 100).toFixed(3));

export function toTapValues(descriptor: TapDescriptor | undefined, hasVisualFind: boolean): TapValues {
  const { find, coordinatesWithinElement: at } = descriptor ?? {};
  const findPrompt = promptOf(find);
  const isVisual = descriptor ? findPrompt !== '' : hasVisualFind;
  return {
    type: descriptor?.type ?? TapType.tap,
    targetKind: isVisual ? TargetKind.visual : TargetKind.element,
    findDescriptor: find,
    findPrompt,
    xCoordinate: toPercent(at?.xPercent),
    yCoordinate: toPercent(at?.yPercent),
    onlyFindByXPath: isOnlyByXPath(find),
  };
}

function validatePercent(text: string): string {
  const percent = Number(text);
  if (!text.trim() || Number.isNaN(percent)) return invalid('required');
  if (percent < leastPercent) return invalid('min', { value: leastPercent });
  return percent > mostPercent ? invalid('max', { value: mostPercent }) : '';
}

export function validateTap({
  targetKind,
  findDescriptor,
  findPrompt,
  xCoordinate,
  yCoordinate,
}: TapValues): Partial<Record<keyof TapValues, string>> {
  const isVisual = targetKind === TargetKind.visual;
  return {
    ...(isVisual && !findPrompt.trim() && { findPrompt: invalid('required') }),
    ...(!isVisual && !isFindComplete(findDescriptor) && { findDescriptor: invalid('required') }),
    xCoordinate: validatePercent(xCoordinate),
    yCoordinate: validatePercent(yCoordinate),
  };
}

/** A prompt takes the place of all that else is known of an element. */
function findOf({ targetKind, findDescriptor, findPrompt }: TapValues): MobileFindDescriptor {
  if (targetKind === TargetKind.element) return findDescriptor ?? missingFind;
  // By the platform's record people and programs know that it is about an app.
  const selector = { android: {}, ...selectorOfFind(findDescriptor), find_prompt: findPrompt };
  return { findType: FindType.FIND_ONE, ...findDescriptor, findTarget: { selector } };
}

/** A point that nobody has moved stays as exact as it was recorded. */
function pointOf({ xCoordinate, yCoordinate }: TapValues, recorded: ScreenPoint | undefined): ScreenPoint {
  const isSame =
    toPercent(recorded?.xPercent) === xCoordinate && toPercent(recorded?.yPercent) === yCoordinate;
  return recorded && isSame ? recorded : { xPercent: toShare(xCoordinate), yPercent: toShare(yCoordinate) };
}

export const toTapDescriptor = (values: TapValues, edited: TapDescriptor | undefined): TapDescriptor => ({
  ...edited,
  type: values.type,
  coordinatesWithinElement: pointOf(values, edited?.coordinatesWithinElement),
  find: withOnlyByXPath(findOf(values), values.onlyFindByXPath),
});
