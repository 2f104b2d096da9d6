/** What the sample phone can be. */
export type PhoneSystem = 'android' | 'ios';

/** A picture of the phone has this many pixels for each of its page. */
export const pixelRatio = 2;

/** Android measures in the pixels of the picture, iOS in points. */
export const unitsPerPagePixel: Record<PhoneSystem, number> = { android: pixelRatio, ios: 1 };
