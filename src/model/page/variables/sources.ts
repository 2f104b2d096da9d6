/*
 * Translates variable sources between the session's values and the labels of the trainer, with one
 * lookup table for each direction. The tables are not inverses of each other, so a source may
 * change or get lost on the way there and back.
 */
import { LegacyVariableSource, VariableSource } from './kinds.ts';
import { ownMember } from './value-functions.ts';

/**
 * Sources without an entry, such as "credentials" or "runtime", have no label here and give
 * undefined.
 */
const toLegacySource: Partial<Record<string, LegacyVariableSource>> = {
  [VariableSource.Environment]: LegacyVariableSource.ENV,
  [VariableSource.DataTableScenario]: LegacyVariableSource.DDT,
  [VariableSource.FlowDataDrivenDefault]: LegacyVariableSource.JOURNEY_VAR,
  [VariableSource.TestDataDrivenDefault]: LegacyVariableSource.JOURNEY_VAR,
};

/**
 * Several labels share a source. "flow default" becomes "Default value" and returns as "test
 * default", so keep the original source where that difference matters.
 */
const fromLegacySource: Partial<Record<string, VariableSource>> = {
  [LegacyVariableSource.API]: VariableSource.TestGenerated,
  [LegacyVariableSource.DDT]: VariableSource.DataTableScenario,
  [LegacyVariableSource.ELEMENT_COUNT]: VariableSource.TestGenerated,
  [LegacyVariableSource.ELEMENT_PROP]: VariableSource.TestGenerated,
  [LegacyVariableSource.ENV]: VariableSource.Environment,
  [LegacyVariableSource.FLOW_PARAMETER]: VariableSource.FlowParameter,
  [LegacyVariableSource.JAVASCRIPT]: VariableSource.TestGenerated,
  [LegacyVariableSource.JOURNEY_VAR]: VariableSource.TestDataDrivenDefault,
  [LegacyVariableSource.VORN_MAIL]: VariableSource.TestGenerated,
  [LegacyVariableSource.PLAN]: VariableSource.Application,
  [LegacyVariableSource.RUNTIME]: VariableSource.Runtime,
  [LegacyVariableSource.TEMPLATE]: VariableSource.TestGenerated,
  [LegacyVariableSource.TEST_RUN]: VariableSource.Runtime,
};

export function convertToLegacySource(source: string | undefined): LegacyVariableSource | undefined {
  // Looking at own members only keeps a source called "constructor" from returning an inherited
  // function.
  return ownMember(toLegacySource, source ?? '');
}

export function convertLegacySourceToVariableSource(label: string | undefined): VariableSource | undefined {
  return ownMember(fromLegacySource, label ?? '');
}
