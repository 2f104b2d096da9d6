/**
 * The windows can reach the main process, so the only scripts that run in them are the application's own and that
 * of the one guide service which the deployment names.
 */
export function contentPolicy(guideScript: URL | undefined): string {
  const scripts = ["'self'", ...(guideScript ? [guideScript.origin] : [])].join(' ');
  return `script-src ${scripts}; worker-src 'self' blob:; object-src 'none'; base-uri 'none'`;
}

/** Holds for everything that the page loads from now on. */
export function applyContentPolicy(policy: string): void {
  const element = document.createElement('meta');
  element.httpEquiv = 'Content-Security-Policy';
  element.content = policy;
  document.head.append(element);
}
