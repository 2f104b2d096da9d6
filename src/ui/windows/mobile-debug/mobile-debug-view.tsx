/*
 * Shows three tabs about a mobile session: its console log, its page source as indented XML, and
 * switches for what is marked on the screen. The log is read from the desktop side and kept in
 * component state, while the page source is requested through the store and read back by a
 * selector. Both are asked for when `DebugTabs` mounts and again by the refresh button. As the
 * tabs stand inside `StaffOnly`, nothing is requested before that check has let them through.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { setMobileShowElementHighlightingForOutOfBoundElements } from '../../../mobile/shared/actions.ts';
import { RazarevoViewActions } from '../../../shell/channels/local-pages.ts';
import {
  MobileConsoleChannel,
  type MobileConsoleLine,
  MobileConsoleServerMessageTypes,
} from '../../../shell/channels/settings.ts';
import { getMobilePageSource } from '../../../trainer/store/actions/mobile.ts';
import { getMobilePageSourceStringAndElementsMap } from '../../../trainer/store/selectors.ts';
import { IconButton } from '../../kit/buttons.tsx';
import { SourceCodeEditor } from '../../kit/code-editor/source-code-editor.tsx';
import { TabGroup } from '../../kit/tab-group.tsx';
import { ToggleSwitch } from '../../kit/toggles.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { useAppDispatch, useAppSelector } from '../../shell/use-store.ts';
import { HelpDocsLink } from '../../trainer/forms/help-docs-link.tsx';
import { WindowBar, WindowPage } from '../frame/window-page.tsx';
import styles from './mobile-debug.module.css';
import { StaffOnly } from './staff-only.tsx';
import { colorTerminalText, indentXml, terminalColors } from './terminal-text.ts';
import { TerminalView } from './terminal-view.tsx';

/**
 * `sendSync` holds this window up until the answer is there. An empty or missing answer becomes an
 * empty list, since `JSON.parse` would throw on it.
 */
const readLog = (): MobileConsoleLine[] =>
  JSON.parse(
    window.desktopApi.sendSync(MobileConsoleChannel, { type: MobileConsoleServerMessageTypes.server }) ||
      '[]',
  );

/**
 * Fixed to one locale whatever the user's language: 24-hour times such as 14:05:09 have the same
 * length, so the texts after them line up.
 */
const clock = new Intl.DateTimeFormat('en-GB', { timeStyle: 'medium' });

/**
 * Gray is terminal code 90, which xterm draws in the `brightBlack` of its theme; `TerminalView`
 * sets that colour and the red.
 */
const toTerminal = ({ time, level, text }: MobileConsoleLine): string => {
  const stamp = colorTerminalText(clock.format(time), terminalColors.gray);
  return `${stamp} ${level === 'error' ? colorTerminalText(text, terminalColors.red) : text}`;
};

/** Looks into a running session on a device. */
function MobileDebugView() {
  const text = useText();
  return (
    <WindowPage
      header={
        <WindowBar title={text('window.mobile-debug')} note={text('mobile.debug.note')}>
          <HelpDocsLink slug="testing-in-webviews" />
        </WindowBar>
      }
    >
      <StaffOnly>
        <DebugTabs />
      </StaffOnly>
    </WindowPage>
  );
}

function DebugTabs() {
  const text = useText();
  const dispatch = useAppDispatch();
  const [lines, setLines] = useState<string[]>([]);
  const { pageSourceString = '' } = useAppSelector(getMobilePageSourceStringAndElementsMap);
  // Indenting goes through the whole source, so it is done again only when the string changes, not
  // when new log lines arrive.
  const source = useMemo(() => indentXml(pageSourceString), [pageSourceString]);
  // The function has to stay the same between renders, because the effect below depends on it. A
  // new one each time would run the effect again, set a new array of lines, and so render without
  // end.
  const refresh = useCallback(() => {
    setLines(readLog().map(toTerminal));
    void dispatch(getMobilePageSource(false));
  }, [dispatch]);
  useEffect(refresh, [refresh]);
  return (
    <TabGroup
      headers={['log', 'source', 'screen'].map(name => text(`mobile.debug.tab.${name}`))}
      ariaLabel={text('window.mobile-debug')}
      className={styles.tabs ?? ''}
      tabPanelClassName={styles.panel ?? ''}
      contentRight={
        <IconButton iconName="sync_no_spin" tooltip={text('mobile.debug.refresh')} onClick={refresh} />
      }
    >
      <TerminalView lines={lines} ariaLabel={text('mobile.debug.tab.log')} />
      <SourceCodeEditor
        isReadOnly
        format="xml"
        height="100%"
        text={source}
        ariaLabel={text('mobile.debug.tab.source')}
      />
      <ScreenOptions />
    </TabGroup>
  );
}

/** What the mirrored screen shows beside the picture. */
function ScreenOptions() {
  const text = useText();
  const dispatch = useAppDispatch();
  // Both switches show what the store says and keep no state here. The first asks the desktop side
  // over a channel and the second dispatches an action, so either shows its new position only once
  // the store has changed.
  const { elementSelection, showHighlightingForOutOfBoundElements } = useAppSelector(
    state => state.training.mobile,
  );
  return (
    <div className={styles.options}>
      <ToggleSwitch
        label={text('mobile.debug.elements')}
        checked={elementSelection.isSelecting}
        onChange={isWanted =>
          void window.desktopApi.invoke(RazarevoViewActions.SHOW_MOBILE_PAGE_SOURCE_ELEMENTS, isWanted)
        }
      />
      <ToggleSwitch
        label={text('mobile.debug.out.of.bounds')}
        checked={showHighlightingForOutOfBoundElements}
        onChange={isWanted => dispatch(setMobileShowElementHighlightingForOutOfBoundElements(isWanted))}
      />
    </div>
  );
}

export default MobileDebugView;
