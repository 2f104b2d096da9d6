/*
 * Shows a bar of tabs and the panel that belongs to the selected one. The selected index is kept
 * here, but an owner can steer it through `selectedTabIndexExternal`; a layout effect then brings
 * the inner index into line. Clicks and outside changes both go through `show`, which reports to
 * the `TabTracking` context before it stores the index. Headers and panels are paired by position
 * alone.
 */
import { Tab, Tabs } from '@mui/material';
import {
  Children,
  createContext,
  useContext,
  useDeferredValue,
  useId,
  useLayoutEffect,
  useState,
} from 'react';
import { classNames } from './attributes.ts';
import styles from './tab-group.module.css';
import type { TabGroupProps, TabHeader } from './types.ts';

/**
 * Sent with each change of tab after mounting; the tab shown at first is not reported. `headers`
 * holds objects even where plain strings were given.
 */
export interface TabChange {
  headers: TabHeader[];
  trackingDetails: Record<string, unknown> | undefined;
  selectedTabIndex: number;
}

/** Hears which tabs people choose. */
export const TabTracking = createContext<(change: TabChange) => void>(() => {});

/**
 * `Children.toArray` leaves out null and false, so a child that is rendered on a condition shifts
 * the panels after it to other headers. Such a child should be wrapped or its header left out as
 * well.
 */
export function TabGroup({
  headers,
  children,
  tabVariant = 'standard',
  headerVariant = 'standard',
  orientation = 'horizontal',
  scrollButtons = 'auto',
  showDivider = false,
  renderHiddenTabs = false,
  selectedTabIndexExternal,
  setSelectedTabIndexExternal,
  trackingDetails,
  contentRight,
  contentRightClassName,
  className,
  tabPanelClassName,
  ariaLabel,
}: TabGroupProps) {
  // Prefix of the ids by which a tab and its panel refer to each other, so several groups can
  // share a page.
  const id = useId();
  const tabs = headers.map(toHeader);
  // Runs at mounting only: the outside index wins, then the first header marked `selected`. If
  // none is marked, `findIndex` gives -1 and `Math.max` turns it into 0. A `selected` flag that
  // changes later has no effect.
  const [selected, setSelected] = useState(
    () =>
      selectedTabIndexExternal ??
      Math.max(
        0,
        tabs.findIndex(tab => tab.selected),
      ),
  );
  const track = useContext(TabTracking);
  const show = (index: number) => {
    track({ headers: tabs, trackingDetails, selectedTabIndex: index });
    setSelected(index);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the two indices matter
  useLayoutEffect(() => {
    // As `selected` is watched too, an outside index that stays put wins over a click: with 0
    // outside and 2 clicked, the group goes back to 0. Once both are equal the effect stops, which
    // keeps it from looping.
    if (selectedTabIndexExternal === undefined || selectedTabIndexExternal === selected) return;
    show(selectedTabIndexExternal);
  }, [selectedTabIndexExternal, selected]);
  // The hidden tabs come once the chosen one can be seen.
  const hasHiddenTabs = useDeferredValue(renderHiddenTabs, false);
  const isStandard = tabVariant === 'standard';
  // Only the standard variant can stand upright; for the others `orientation` is ignored.
  const isVertical = isStandard && orientation === 'vertical';

  return (
    <div className={classNames(styles.group, isVertical && styles.vertical, className)}>
      <div className={classNames(styles.bar, showDivider && isStandard && styles.divided)}>
        <Tabs
          value={selected}
          onChange={(_, index: number) => {
            // If the owner keeps the index in state, both updates land in one render, the effect
            // finds them equal, and the click is tracked once.
            show(index);
            setSelectedTabIndexExternal?.(index);
          }}
          variant={headerVariant}
          orientation={isVertical ? 'vertical' : 'horizontal'}
          scrollButtons={scrollButtons}
          aria-label={ariaLabel}
          className={classNames(styles.tabs, styles[tabVariant])}
          slotProps={{
            indicator: { className: styles.indicator ?? '' },
            scrollButtons: { className: styles.scroll ?? '' },
          }}
        >
          {tabs.map((tab, index) => (
            <Tab
              key={tab.tabKey ?? `tab-header-${index}`}
              id={`${id}-tab-${index}`}
              aria-controls={`${id}-panel-${index}`}
              label={tab.label}
              disabled={tab.disabled ?? false}
              className={styles.tab ?? ''}
            />
          ))}
        </Tabs>
        {contentRight && (
          <div className={classNames(styles.right, contentRightClassName)}>{contentRight}</div>
        )}
      </div>
      {Children.toArray(children).map((panel, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: a panel is known by its place
          key={`tab-panel-${index}`}
          id={`${id}-panel-${index}`}
          role="tabpanel"
          aria-labelledby={`${id}-tab-${index}`}
          hidden={index !== selected}
          className={classNames(styles.panel, tabPanelClassName)}
        >
          {(index === selected || hasHiddenTabs) && panel}
        </div>
      ))}
    </div>
  );
}

/**
 * A plain string serves as label and as React key, so string headers within a group have to
 * differ.
 */
const toHeader = (header: string | TabHeader): TabHeader =>
  typeof header === 'string' ? { label: header, tabKey: header } : header;
