/*
 * Draws lines in an xterm terminal that is made on mount and disposed of on unmount. A second
 * effect writes the lines and must stay below the first: effects run in the order they are
 * written, and the terminal has to exist by then.
 */
import '@xterm/xterm/css/xterm.css';
import { FitAddon } from '@xterm/addon-fit';
import { Terminal } from '@xterm/xterm';
import { useEffect, useRef } from 'react';
import { colors, faces } from '../../shell/theme/tokens.ts';
import styles from './mobile-debug.module.css';

/**
 * `convertEol` takes each line feed back to the first column too; lines joined by `\n` alone would
 * otherwise start where the last one ended.
 */
const options = {
  disableStdin: true,
  convertEol: true,
  fontFamily: faces.code,
  fontSize: 12,
  scrollback: 5_000,
  screenReaderMode: true,
  theme: {
    background: colors.ink,
    foreground: colors.ground,
    red: colors.badOnInk,
    brightBlack: colors.accentFaint,
  },
};

/** Lines as a terminal shows them, the newest in sight. */
export function TerminalView({ lines, ariaLabel }: { lines: readonly string[]; ariaLabel: string }) {
  const place = useRef<HTMLDivElement>(null);
  const terminal = useRef<Terminal>(undefined);
  useEffect(() => {
    const opened = new Terminal(options);
    const fit = new FitAddon();
    opened.loadAddon(fit);
    opened.open(place.current!);
    const observer = new ResizeObserver(() => fit.fit());
    observer.observe(place.current!);
    terminal.current = opened;
    return () => {
      observer.disconnect();
      opened.dispose();
    };
  }, []);
  useEffect(() => {
    // The whole list is written on each change, so what was there before has to go first.
    terminal.current?.reset();
    terminal.current?.write(lines.join('\n'));
  }, [lines]);
  // biome-ignore lint/a11y/useSemanticElements: a terminal is no section of text
  return <div ref={place} role="region" aria-label={ariaLabel} className={styles.terminal} />;
}
