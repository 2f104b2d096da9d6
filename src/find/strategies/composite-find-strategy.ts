import { BaseFindStrategy } from './base-find-strategy.ts';

/** A strategy made of others: they locate and match, it has nothing of its own for that. */
export class CompositeFindStrategy extends BaseFindStrategy {
  override getCompleteLocator(): never {
    throw new Error('This find strategy cannot generate complete candidate locator.');
  }

  override getWeightedMatchers(): never {
    throw new Error('This find strategy cannot generate weighted candidate matchers.');
  }
}
