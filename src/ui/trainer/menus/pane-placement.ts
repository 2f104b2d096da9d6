/** The panes of the trainer come from the side of a mobile session, which is wide, and from below otherwise. */
export const panePlacement = (isMobile: boolean, size: { mobile: number; browser: number }) =>
  isMobile
    ? ({ type: 'right', size: size.mobile } as const)
    : ({ type: 'bottom', size: size.browser } as const);
