/** What the service writes into its records itself. */
const ownedByService: readonly string[] = [
  'created_by_id',
  'created_time',
  'invariant_id',
  'is_latest',
  'last_updated_by_id',
  'last_updated_time',
  'latest_version',
  'previous_version',
  'revision_history',
  'source_control_tags',
  'variant_last_updated_by_id',
  'variant_last_updated_time',
];

/** An entity as an update sends it. */
export const prepareVersionedEntityForUpdate = <Entity extends object>(entity: Entity): Entity =>
  Object.fromEntries(
    Object.entries(entity).filter(([field, value]) => value !== undefined && !ownedByService.includes(field)),
  ) as Entity;

/** Reusable entities have no other rules. */
export const prepareReusableVersionedEntityForUpdate = prepareVersionedEntityForUpdate;
