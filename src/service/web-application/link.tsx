/*
 * An ordinary link whose plain click changes the place within the page. It keeps its href, so the
 * browser can still open it elsewhere or copy its address.
 */
import type { MouseEvent, ReactNode } from 'react';
import { navigate } from './routes.ts';

interface LinkProps {
  to: string;
  className: string;
  isCurrent?: boolean;
  onFollow?: () => void;
  children: ReactNode;
}

/** Leads to another place of this page without loading it anew. */
export function Link({ to, className, isCurrent = false, onFollow, children }: LinkProps) {
  function follow(event: MouseEvent) {
    // With these keys the browser opens the address in its own way, and this page stays where it
    // is, so onFollow isn't called either.
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    // Runs before the place changes, while the old one is still current.
    onFollow?.();
    navigate(to);
  }
  return (
    <a className={className} href={to} aria-current={isCurrent ? 'page' : undefined} onClick={follow}>
      {children}
    </a>
  );
}
