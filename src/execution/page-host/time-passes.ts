/** In the page's own world it is known what the page waits for since the last press. */
export const timePasses = 'vorn-time-passes';

/** As for a person, who takes longer than a replay. */
export const letTimePass = (): void => void dispatchEvent(new Event(timePasses));
