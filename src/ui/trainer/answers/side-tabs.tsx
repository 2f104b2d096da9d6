import { classNames } from '../../kit/attributes.ts';
import { TabGroup } from '../../kit/tab-group.tsx';
import type { TabGroupProps } from '../../kit/types.ts';
import styles from './answers.module.css';

interface SideTabsProps extends Pick<TabGroupProps, 'headers' | 'children' | 'contentRight'> {
  /** At the left is what the step asks, at the right what it makes of the answer. */
  side: 'left' | 'right';
  tab: number;
  onTab: (tab: number) => void;
}

/** One half of an editor that has a window of its own. */
export const SideTabs = ({ side, tab, onTab, ...group }: SideTabsProps) => (
  <TabGroup
    {...group}
    tabVariant="pill"
    className={classNames(styles.side, side === 'right' && styles.right) ?? ''}
    tabPanelClassName={styles.panel ?? ''}
    selectedTabIndexExternal={tab}
    setSelectedTabIndexExternal={onTab}
  />
);
