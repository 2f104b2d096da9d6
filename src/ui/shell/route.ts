import type { ComponentType } from 'react';

/**
 * A screen of the local pages. Each stands in a file of its own beside its screen, named `*.route.ts`, that exports
 * it as default; the router finds these files by itself.
 */
export interface Route {
  /**
   * Where the path begins: the window's own root, the trainer's step panel, the mobile trainer's step panel, or the
   * secondary windows below "/main".
   */
  within?: 'window' | 'trainer' | 'mobileTrainer' | 'main';
  /** As React Router writes it: "assertion/create", "assertion/edit/:stepIndex", "trainer/*". */
  path: string;
  /** Loads the screen the first time it is shown: `() => import('./form.tsx')`, whose default export it is. */
  load: () => Promise<{ default: ComponentType }>;
}

export const registerRoute = (route: Route): Route => route;

/** The screen of a step form, for a new step and for one that is edited, or for one of these. */
export const registerForm = (
  form: string,
  load: Route['load'],
  ways: readonly ('create' | 'edit')[] = ['create', 'edit'],
): Route[] =>
  ways.map(way => ({
    within: 'trainer',
    path: way === 'create' ? `${form}/create` : `${form}/edit/:stepIndex`,
    load,
  }));
