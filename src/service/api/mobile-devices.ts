/*
 * Answers which sample phones there are and searches the app files of a workspace. A search turns
 * the stored files into the form that callers know, then filters and sorts them, so conditions and
 * sort columns name the fields of that form: "version" there is the stored app_version.
 */
import type { Hono } from 'hono';
import type { MobileAppFileQueryOptions } from '../../api/models/index.ts';
import type { Records, StoredRecord } from '../records.ts';
import { samplePhones, systemVersions } from '../sample-phone/sample-records.ts';
import { type ApiContext, answerPage, workspaceOf } from './collection.ts';

type Condition = NonNullable<MobileAppFileQueryOptions['filter_conditions']>[number];

type Comparable = string | number;

/**
 * Only "contains" turns both sides into text and ignores case. "equal" is strict, so the text "5"
 * does not equal the number 5.
 */
const comparisons: Record<Condition['comparator'], (value: Comparable, wanted: Comparable) => boolean> = {
  contains: (value, wanted) => String(value).toLowerCase().includes(String(wanted).toLowerCase()),
  equal: (value, wanted) => value === wanted,
  greater_than: (value, wanted) => value > wanted,
  greater_than_or_equal: (value, wanted) => value >= wanted,
  less_than: (value, wanted) => value < wanted,
  less_than_or_equal: (value, wanted) => value <= wanted,
};

/**
 * A string_value goes before a numeric_value. A comparator that is not in the table lets the
 * record through, as the missing result becomes true.
 */
const fits = (record: StoredRecord) => (condition: Condition) => {
  const { column_name, comparator, string_value, numeric_value } = condition;
  return comparisons[comparator]?.(record[column_name] as Comparable, string_value ?? numeric_value!) ?? true;
};

/** People know the version of the app, not of its record. */
export const showAppFile = ({ app_version, ...file }: StoredRecord): StoredRecord =>
  ({ ...file, version: app_version ?? '' }) as unknown as StoredRecord;

const listOf = <Item>(given: Item[] | null | undefined): Item[] => (Array.isArray(given) ? given : []);

/** The devices that this service has, and the apps for them. */
export function addMobileDevices(app: Hono<ApiContext>, records: Records) {
  app.get('/mobile/device/configuration', context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    return context.json({
      configurations: samplePhones.map(phone => ({ ...phone, workspace_id: workspace })),
      default_android_os_version: systemVersions.android,
      default_ios_os_version: systemVersions.ios,
    });
  });
  app.post('/mobileAppFiles/query', async context => {
    const workspace = workspaceOf(context);
    context.get('access').mayRead(workspace);
    // Who wants all of them sends no body.
    const options = (await context.req.json().catch(() => ({}))) as MobileAppFileQueryOptions | null;
    const conditions = listOf(options?.filter_conditions);
    const sorts = listOf(options?.sort_columns);
    const found = records
      .list('mobileAppFile', workspace)
      .map(showAppFile)
      .filter(record => conditions.every(fits(record)));
    // Sorting keeps the order of equal records, so the last column is sorted first and the first
    // one decides in the end. For name, then version: sorted by version, then by name, equal names
    // stay in the order of their versions.
    for (const { column_name, sort_direction } of [...sorts].reverse()) {
      const sign = sort_direction === 'DESC' ? -1 : 1;
      // Values that are neither less nor greater, such as a missing one beside a text, count as
      // equal.
      found.sort(
        ({ [column_name]: a }, { [column_name]: b }) =>
          sign * ((a as Comparable) < (b as Comparable) ? -1 : Number((a as Comparable) > (b as Comparable))),
      );
    }
    return answerPage(context, 'mobile_app_files', found);
  });
}
