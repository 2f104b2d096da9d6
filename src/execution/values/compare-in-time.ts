import { runInNewContext } from 'node:vm';
import { say } from '../../model/page/index.ts';
import { findMismatch } from '../../model/steps/script/index.ts';
import { Undecided } from '../step-failure.ts';

/** Most patterns take less than a thousandth of it. */
export const longestPatternMs = 1000;

/**
 * The rule book's comparison in this process, where nothing else happens meanwhile. A pattern of somebody's test and a text
 * of somebody's page can keep each other busy for years.
 */
export const compareInTime: typeof findMismatch = (...comparison) => {
  if (comparison[0] !== 'matches_regex') return findMismatch(...comparison);
  try {
    return runInNewContext(`(${findMismatch})(...comparison)`, { comparison }, { timeout: longestPatternMs });
  } catch (error) {
    throw reasonOf(error as NodeJS.ErrnoException);
  }
};

export const reasonOf = (error: NodeJS.ErrnoException): Error =>
  error.code === 'ERR_SCRIPT_EXECUTION_TIMEOUT'
    ? new Undecided(say`The pattern takes too long to compare with this text.`)
    : error;
