import { useSyncExternalStore } from 'react';

/** What the address of the page says. The desktop navigates by the same paths. */
export interface Place {
  path: string;
  query: URLSearchParams;
  workspaceId?: string;
  testId?: string;
  /** A run whose result is shown. */
  runId?: string;
  branch: string;
  exampleAddress: string;
  /** The site on which new users are led through their first test. */
  tourAddress: string;
  /** Somebody has asked for the guided tour elsewhere. */
  isTourWanted: boolean;
}

const changed = new EventTarget();

export function navigate(path: string) {
  const { pathname, search } = new URL(path, window.location.origin);
  window.history.pushState(null, '', pathname + search);
  changed.dispatchEvent(new Event('change'));
}

function subscribe(listener: () => void) {
  window.addEventListener('popstate', listener);
  changed.addEventListener('change', listener);
  return () => {
    window.removeEventListener('popstate', listener);
    changed.removeEventListener('change', listener);
  };
}

export function usePlace(): Place {
  const address = useSyncExternalStore(subscribe, () => window.location.href);
  const { pathname, searchParams, port, protocol, hostname } = new URL(address);
  const [, workspaceId, testId] = /^\/workspaces\/([^/]+)(?:\/train\/tests\/([^/]+))?/.exec(pathname) ?? [];
  const [, runId] = /^\/workspaces\/[^/]+\/results\/tests\/([^/]+)/.exec(pathname) ?? [];
  const site = (name: string) =>
    hostname === 'app.localhost' ? `${protocol}//${name}.localhost:${port}/` : '';
  return {
    path: pathname,
    query: searchParams,
    workspaceId: workspaceId && decoded(workspaceId),
    testId: testId && decoded(testId),
    runId: runId && decoded(runId),
    branch: searchParams.get('branch') || 'master',
    exampleAddress: site('shop'),
    tourAddress: site('tour'),
    isTourWanted: searchParams.has('tour'),
  };
}

/** Links come from outside, and may be cut off in the middle of a letter. */
function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

const branchQuery = (branch: string) => (branch === 'master' ? '' : `?branch=${encodeURIComponent(branch)}`);

export function workspacePath(workspaceId: string, branch: string): string {
  return `/workspaces/${encodeURIComponent(workspaceId)}${branchQuery(branch)}`;
}

export function testPath(workspaceId: string, testId: string, branch: string): string {
  const workspace = `/workspaces/${encodeURIComponent(workspaceId)}`;
  return `${workspace}/train/tests/${encodeURIComponent(testId)}/current${branchQuery(branch)}`;
}

/** The help page leads back to the workspace that it was opened from. */
export const helpPath = (workspaceId: string, branch: string): string =>
  `/help/guided-tour?${new URLSearchParams({ workspace: workspaceId, branch })}`;

/** Starts the guided tour in the workspace. */
export function tourPath(workspaceId: string, branch: string): string {
  const path = workspacePath(workspaceId, branch);
  return `${path}${path.includes('?') ? '&' : '?'}tour`;
}

/** The trainer's links to results lead there, too. */
export const runPath = (workspaceId: string, runId: string): string =>
  `/workspaces/${encodeURIComponent(workspaceId)}/results/tests/${encodeURIComponent(runId)}/logs`;
