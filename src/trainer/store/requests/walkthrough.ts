import { request } from '../background-requests.ts';

/** The person has gone to another page in the middle of a guided tour, and wants to go on with it. */
export const returnToWalkthrough = request('B_RETURN_TO_WALKTHROUGH');
