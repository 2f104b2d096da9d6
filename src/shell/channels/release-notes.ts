import history from '../../../resources/release-notes.json';

export enum ReleasePriority {
  LOW = 'Low',
  MEDIUM = 'Medium',
  HIGH = 'High',
}

/** Each entry is a sentence for the people who use the application. */
export interface ReleaseRecord {
  /** "YYYY-MM-DD" */
  releaseDate: string;
  added?: string[];
  changed?: string[];
  deprecated?: string[];
  removed?: string[];
  fixed?: string[];
  security?: string[];
  /** How urgent the update is; absent for no particular urgency. */
  priority?: ReleasePriority;
  decommissioned?: true;
}

/** By version, the newest first. */
export type Changelog = Record<string, ReleaseRecord>;

export const RAZAREVO_CHANGELOG: Changelog = history as Changelog;
