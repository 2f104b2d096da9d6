import type { SelectorOverride } from '../../model/page/index.ts';
import type { FindResultAsJson } from '../find-host/contract.ts';

const resultsIn = (result: FindResultAsJson): FindResultAsJson[] => [
  result,
  ...Object.values(result.auxiliaryFindResults ?? {}).flatMap(resultsIn),
];

const ownVariant = 'healed-';

/** What the session has taken for the element, and nobody has accepted. */
export const isOwnVariant = ({ selector_variant_id: id }: SelectorOverride): boolean =>
  id?.startsWith(ownVariant) ?? false;

/** How elements look now that a session had to heal: its next replay finds them at once. */
export class HealedElements {
  private readonly overrides = new Map<string, SelectorOverride>();

  remember(result: FindResultAsJson): void {
    for (const { isHeal, foundSelector, otherName, primarySelectorUuid: uuid } of resultsIn(result)) {
      // An element that has not changed is found at once as it is.
      if (!isHeal || otherName || !foundSelector || !uuid) continue;
      const selector_variant_id = ownVariant + uuid;
      const created_time = Date.now();
      this.overrides.set(uuid, {
        selector: foundSelector,
        selector_variant_id,
        created_time,
        accepted: true,
      });
    }
  }

  overridesOf(uuid: string | undefined): SelectorOverride[] {
    const override = this.overrides.get(uuid ?? '');
    return override ? [override] : [];
  }

  /** A healed element is still not the one that was recorded, however quickly it was found. */
  isHealed(result: FindResultAsJson): boolean {
    return resultsIn(result).some(
      ({ isHeal, foundCandidate, primarySelectorUuid: uuid }) =>
        isHeal || (uuid !== undefined && foundCandidate?.selectorVariantId === ownVariant + uuid),
    );
  }
}
