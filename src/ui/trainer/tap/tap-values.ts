import { FindType, type MobileFindDescriptor } from '../../../model/page/index.ts';
import type { AnyFind } from '../../../model/steps/index.ts';
import { type ScreenPoint, type TapDescriptor, TapType } from '../../../model/steps/script/index.ts';
import { invalid } from '../../kit/form.tsx';
import { missingFind } from '../forms/step-sentence.ts';
import { toPercent, wrongNumber } from '../forms/typed-numbers.ts';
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
  findDescriptor?: AnyFind;
  findPrompt: string;
  /** In per cent of the element's size. */
  xCoordinate: string;
  yCoordinate: string;
  onlyFindByXPath: boolean;
}

const leastPercent = 1;
const mostPercent = 99;
const middle = 0.5;

const promptOf = (find: MobileFindDescriptor | undefined): string => selectorOfFind(find)?.find_prompt ?? '';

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
    xCoordinate: toPercent(at?.xPercent ?? middle),
    yCoordinate: toPercent(at?.yPercent ?? middle),
    onlyFindByXPath: isOnlyByXPath(find),
  };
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
    xCoordinate: wrongNumber(xCoordinate, leastPercent, mostPercent),
    yCoordinate: wrongNumber(yCoordinate, leastPercent, mostPercent),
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
    recorded && toPercent(recorded.xPercent) === xCoordinate && toPercent(recorded.yPercent) === yCoordinate;
  return isSame ? recorded : { xPercent: toShare(xCoordinate), yPercent: toShare(yCoordinate) };
}

export const toTapDescriptor = (values: TapValues, edited: TapDescriptor | undefined): TapDescriptor => ({
  ...edited,
  type: values.type,
  coordinatesWithinElement: pointOf(values, edited?.coordinatesWithinElement),
  find: withOnlyByXPath(findOf(values), values.onlyFindByXPath),
});
