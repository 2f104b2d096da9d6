/*
 * Answers, from the tags that an entity keeps per branch name, whether it has a version on a
 * branch and which one applies there. The checks and the lookup both look at own keys only, so a
 * branch named like an inherited object member finds nothing by accident.
 */
import { ownMember } from '../../model/page/index.ts';
import { type Branch, MASTER_BRANCH } from './slices/branches.ts';
import type { RootState } from './state.ts';

/** A test or a flow: its version on each branch that has one of its own. */
export interface VersionedEntity {
  source_control_tags?: Record<string, unknown> | null;
  [field: string]: unknown;
}

export const getCurrentBranch = (state: RootState): Branch => state.branches.currentBranch;

/**
 * Without a name the empty string is looked up. A key that holds undefined counts as no version.
 */
const hasVersionOn = ({ source_control_tags }: VersionedEntity, name = ''): boolean =>
  !!source_control_tags &&
  Object.hasOwn(source_control_tags, name) &&
  source_control_tags[name] !== undefined;

export const entityExistsOnBranch = (entity: VersionedEntity, branch: Partial<Branch>): boolean =>
  hasVersionOn(entity, branch.name);

/** Every branch falls back on master. */
export const entityAvailableOnBranch = (entity: VersionedEntity, branch: Partial<Branch>): boolean =>
  hasVersionOn(entity, branch.name) || hasVersionOn(entity, MASTER_BRANCH.name);

/**
 * The presence of the key decides, not its value: a branch with its own key is used as it is, and
 * master is read only when that key is missing.
 */
export function getEntityVersionForBranchName(name: string, entity: VersionedEntity): unknown {
  const tags = entity.source_control_tags ?? {};
  const branch = Object.hasOwn(tags, name) ? name : MASTER_BRANCH.name;
  return ownMember(tags, branch);
}
