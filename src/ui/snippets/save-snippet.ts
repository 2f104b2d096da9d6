/*
 * Decides which ways of saving a snippet are offered, and turns the edited form into what is
 * saved. The buttons report the picked `SaveOption` through a callback; the form keeps it and
 * passes it to `buildSaveSnippetInfo` on submit. That option decides whether the snippet keeps its
 * identity and whether it is marked reusable. Values given to parameters travel beside the snippet
 * as overrides, not inside it.
 */
import type { SnippetParameterOverride } from '../../model/page/index.ts';
import { b64EncodeUnicode } from '../../model/page/text/base64.ts';
import {
  convertStepParametersToParameterOverrides,
  isReusable,
} from '../../trainer/store/snippet-functions.ts';
import type { Text } from '../shell/texts/use-text.ts';
import {
  convertStepParametersToSnippetParameters,
  type SnippetRecord,
  type StepParameter,
} from './parameters.ts';

export enum SaveOption {
  /** Inside the step. */
  OneTime = 'OneTime',
  NewReusable = 'NewReusable',
  ExistingReusable = 'ExistingReusable',
}

const labels = {
  save: 'common:button.save',
  reusable: 'common:entity.save.reusable',
  oneTime: 'common:entity.save.as.one.time',
};

type Choice = [label: string, option: SaveOption];
const asNewChoices: Choice[] = [
  [labels.oneTime, SaveOption.OneTime],
  [labels.reusable, SaveOption.NewReusable],
];
const reusableChoices: Choice[] = [
  [labels.save, SaveOption.ExistingReusable],
  [labels.reusable, SaveOption.NewReusable],
  [labels.oneTime, SaveOption.OneTime],
];
const oneTimeChoices: Choice[] = [
  [labels.save, SaveOption.OneTime],
  [labels.reusable, SaveOption.NewReusable],
];

interface SaveButtonOption {
  /** The main action has none. */
  key?: SaveOption;
  label: string;
  onClick: () => void;
}

/** The ways in which the snippet can be saved, the likeliest first; `entity` is what people call it. */
export function buildSaveButtonOptions(
  snippet: SnippetRecord | undefined,
  onSelect: (option: SaveOption) => void,
  entity: string,
  translate: Text,
  asNew = false,
): SaveButtonOption[] {
  // No snippet, or `asNew`, leaves nothing to overwrite, so plain "save" is not offered. For an
  // existing snippet, "save" keeps its present kind.
  const choices = !snippet || asNew ? asNewChoices : isReusable(snippet) ? reusableChoices : oneTimeChoices;
  return choices.map(([label, option], at) => ({
    ...(at > 0 && { key: option }),
    label: translate(label, { entity }),
    onClick: () => onSelect(option),
  }));
}

export interface SnippetFormValues {
  name: string;
  description: string;
  parameters: StepParameter[];
  /** As people read it. */
  script: string;
}

export interface SaveSnippetInfo {
  snippet: SnippetRecord;
  parameterOverrides: SnippetParameterOverride[];
}

export function buildSaveSnippetInfo(
  snippet: SnippetRecord | undefined,
  values: SnippetFormValues,
  saveOption: SaveOption,
  existingParameters: readonly StepParameter[],
  snippetType: string,
): SaveSnippetInfo {
  // Ids are found again by name: if "tax" had id "a" and its row was deleted and added anew as
  // "tax", it gets "a" back. A renamed row keeps the id it carries, and a new name without one
  // gets a random id in the conversion below.
  const parameters = values.parameters.map(parameter => {
    const known = existingParameters.find(({ name }) => name === parameter.name);
    return known?.id ? { ...parameter, id: known.id } : parameter;
  });
  // Both ids are taken out so that a copy saved as new or one-time does not pass for the original.
  // Fields that the form does not edit stay in `content` and are carried over.
  const { id, invariant_id, ...content } = snippet ?? {};
  return {
    snippet: {
      ...content,
      ...(saveOption === SaveOption.ExistingReusable && { id, invariant_id }),
      name: values.name,
      description: values.description,
      body: b64EncodeUnicode(values.script),
      parameters: convertStepParametersToSnippetParameters(parameters),
      snippet_type: snippetType,
      reusable: saveOption !== SaveOption.OneTime,
    },
    parameterOverrides: convertStepParametersToParameterOverrides(parameters),
  };
}
