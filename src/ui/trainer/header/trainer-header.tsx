/*
 * Draws the top of the trainer window: the logo and a title, and beside them the branches, the
 * search button and a menu, unless actions are disabled. Search and menu read the store
 * themselves, so the header passes them nothing. The search bar can be toggled by the button here
 * or by a message from the desktop application, and both go through the same function and its
 * check for an open form.
 */
import { useEffect, useRef } from 'react';
import { openMobileDebugWindow } from '../../../trainer/store/actions/secondary-windows.ts';
import { updateSearchStepsTableStateAction } from '../../../trainer/store/actions/step-search.ts';
import { sendToHelpDocs } from '../../../trainer/store/actions/web-application.ts';
import { getTestDetailsPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { isEditingStep, isMobileTrainingSession } from '../../../trainer/store/selectors.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { DropupAwareDropdown } from '../../kit/dropdown.tsx';
import type { DropdownItem } from '../../kit/types.ts';
import logo from '../../shell/logo.svg';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector, useTrainingSessionTestType } from '../../shell/store-hooks.ts';
import { i18n } from '../../shell/texts/i18n.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { BranchDropdown } from './branch-dropdown.tsx';
import styles from './trainer-header.module.css';

const PRODUCT_NAME = 'vorn';
/** Sent by the "Find" entry of the application's menu. */
const TOGGLE_SEARCH = 'TOGGLE_SEARCH';

interface TrainerHeaderProps {
  /** Only the logo and the title. */
  disableActions: boolean;
  /**
   * Replaces the title in either language; an empty string counts as given and leaves the heading
   * empty.
   */
  pageNameOverride?: string;
}

export function TrainerHeader({ disableActions, pageNameOverride }: TrainerHeaderProps) {
  const text = useText('trainer');
  const isJapanese = i18n.language === 'ja';
  // In Japanese the full header shows the bare product name, while a header without actions shows
  // the translated title in every language.
  const title = isJapanese && !disableActions ? PRODUCT_NAME : text('trainer.title');
  return (
    <header className={styles.header}>
      <div className={styles.title}>
        <img src={logo} alt={text('trainer.logo')} className="title-logo" />
        <h1>{pageNameOverride ?? title}</h1>
      </div>
      {!disableActions && (
        <>
          <BranchDropdown />
          <SearchToggle />
          <SettingsMenu />
        </>
      )}
    </header>
  );
}

function SearchToggle() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const { showSearchBar } = useAppSelector(state => state.training.searchStepsTableState);
  const isEditing = useAppSelector(isEditingStep);
  const toggle = () => {
    // A form stands where the steps are; the application's menu does not know.
    if (!isEditing) dispatch(updateSearchStepsTableStateAction({ showSearchBar: !showSearchBar }));
  };
  // The subscription below is made once and would hold on to the toggle of the first render. With
  // the bar hidden at first, that toggle would ask to show it each time, and a second message
  // could not hide it again. The ref leads to the toggle of the latest render.
  const latest = useRef(toggle);
  latest.current = toggle;
  // What the subscription returns is handed to React as the cleanup of the effect, so the arrow
  // must keep returning it.
  useEffect(() => window.desktopApi.on(TOGGLE_SEARCH, () => latest.current()), []);
  return (
    <IconButton
      iconName={showSearchBar ? 'clear' : 'search'}
      tooltip={text(showSearchBar ? 'hide.search.bar' : 'show.search.bar')}
      disabled={isEditing}
      onClick={toggle}
    />
  );
}

function SettingsMenu() {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const trainerHeight = useAppSelector(state => state.mainUI.trainerHeight);
  const isMobile = isMobileTrainingSession(useTrainingSessionTestType());
  // An entry that does not apply stands here as false and is filtered out before the dropdown gets
  // the list.
  const items: (DropdownItem | false)[] = [
    hasTrainerScreen(getTestDetailsPath()) && {
      key: 'details',
      label: text('trainer.settings.details'),
      onClick: () => dispatch(trainerNavigation(getTestDetailsPath())),
    },
    isMobile && {
      key: 'debug',
      label: text('trainer.settings.debug.view'),
      onClick: () => dispatch(openMobileDebugWindow()),
    },
    { key: 'help', label: text('trainer.settings.help'), onClick: () => dispatch(sendToHelpDocs()) },
  ];
  return (
    <DropupAwareDropdown
      alignRight
      trainerHeight={trainerHeight}
      toggle={<IconButton iconName="moreVert" tooltip={text('trainer.header.more')} />}
      items={items.filter(item => item !== false)}
    />
  );
}
