import { createContext, useContext } from 'react';

/**
 * The Tab key comes by the steps at the cursor and passes all others: the arrow keys have brought the cursor to the
 * one that is meant.
 */
export const TabStops = createContext(true);

export const useTabIndex = (): 0 | -1 => (useContext(TabStops) ? 0 : -1);
