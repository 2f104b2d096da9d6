/*
 * Puts the origin of a variable's value into words for the table: a translated label, and lines
 * that name the records behind it. The source selects the case, and the names come from the
 * current session.
 */
import { VariableSource } from '../../../model/page/index.ts';
import type { TrainingSession } from '../../../trainer/store/slices/training.ts';
import type { Text } from '../../shell/texts/use-text.ts';

interface Sourced {
  source?: VariableSource | undefined;
  /** Of the record that the value comes from. */
  sourceId?: string | undefined;
}

interface SourceDescription {
  source?: string;
  sourceDetails?: string[];
}

/** Where a variable's initial value comes from: in a word, and by name. */
export function describeVariableSource(
  t: Text,
  session: TrainingSession,
  { source, sourceId }: Sourced,
): SourceDescription {
  // The result is spread into a row, so an empty object adds neither field.
  if (!source) return {};
  const { application, environment, credentials, journey } = session;
  // Pairs without a name are left out: with an application "Shop" and no named environment, one
  // line remains.
  const describe = (label: string, ...named: [label: string, name: string | null | undefined][]) => ({
    source: label,
    sourceDetails: named.flatMap(([kind, name]) =>
      name ? t('common:about', { what: kind, more: name }) : [],
    ),
  });
  const entity = (name: string) => t(`common:entity.${name}`);
  // The same word serves as the label and as the kind in front of the name.
  const describeOne = (label: string, name: string | null | undefined) => describe(label, [label, name]);

  switch (source) {
    case VariableSource.Application:
    case VariableSource.Environment:
      // Both sources name the application and the environment, and only the label differs.
      return describe(
        entity(source === VariableSource.Application ? 'application' : 'environment'),
        [entity('application'), application?.name],
        [entity('environment'), environment?.name],
      );
    case VariableSource.Credentials:
      return describeOne(entity('credentials'), credentials?.name);
    case VariableSource.DataTableScenario:
      return describeOne(entity('datatable.scenario'), journey?.parameters?.user_variables?.name);
    case VariableSource.FlowDataDrivenDefault:
    case VariableSource.FlowParameter: {
      // Without an id or a matching flow the label stays and the detail line is dropped.
      const flow = sourceId && journey?.journeyFlows.find(({ invariant_id }) => invariant_id === sourceId);
      return describeOne(entity('flow'), flow ? flow.description : undefined);
    }
    case VariableSource.Runtime:
      return describe(entity('runtime'));
    case VariableSource.TestDataDrivenDefault:
    case VariableSource.TestGenerated:
      return describeOne(entity('test'), journey?.name);
    default:
      // The table leaves out an empty label, so an unlisted source shows nothing.
      return describe('');
  }
}
