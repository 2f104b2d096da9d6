import { segmentEventPayload, type Thunk } from '../action.ts';
import { type SearchStepsTableState, UPDATE_SEARCH_STEPS_TABLE_STATE } from '../slices/training.ts';

/** The search bar of the step list. The analytics hear when it opens and closes, not what is typed. */
export const updateSearchStepsTableStateAction =
  (change: Partial<SearchStepsTableState>): Thunk =>
  (dispatch, getState) => {
    const current = getState().training.searchStepsTableState;
    const { showSearchBar } = change;
    const isToggled = showSearchBar !== undefined && showSearchBar !== current.showSearchBar;
    dispatch({
      type: UPDATE_SEARCH_STEPS_TABLE_STATE,
      payload: change,
      ...(isToggled && {
        meta: segmentEventPayload(UPDATE_SEARCH_STEPS_TABLE_STATE, {
          ...current,
          ...change,
          searchQuery: change.searchQuery || current.searchQuery,
        }),
      }),
    });
  };
