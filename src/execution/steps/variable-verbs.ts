import {
  HIDDEN_VALUE,
  LegacyVariableSource,
  type Phrase,
  quoted,
  say,
  stringify,
  VariableType,
  variableNamed,
} from '../../model/page/index.ts';
import { VariableGenerator } from '../../model/steps/script/index.ts';
import { countElements } from '../finding/finding.ts';
import { workspaceApi } from '../service-calls.ts';
import { StepFailure } from '../step-failure.ts';
import type { StepRun } from '../step-run.ts';
import { runSnippet } from '../values/snippets.ts';
import { extract } from '../values/value-check.ts';
import { isSecretValue, mentionsSecret } from '../values/values.ts';
import type { Verbs } from './verbs.ts';

type Descriptor = Parameters<Verbs<'create_variable'>['create_variable']>[0];

interface Made {
  value: unknown;
  /** What there is to say although there is a value. */
  remark?: Phrase;
  isSecret?: boolean | undefined;
}

interface Maker {
  variableType: VariableType;
  source: LegacyVariableSource;
  make(descriptor: Descriptor, run: StepRun): Promise<Made>;
}

const takeFromPage = async ({ name, find, extractDescriptor }: Descriptor, run: StepRun): Promise<Made> => {
  const { value, subject, isSecret } = await extract(find!, extractDescriptor, run);
  if (value === undefined) throw new StepFailure(say`There is no value to keep: ${subject} is not set.`);
  const remark = say`${variableNamed(name)} is empty.`;
  return { value, isSecret, ...(value === '' && { remark }) };
};

const makers: Record<VariableGenerator, Maker> = {
  [VariableGenerator.PATTERN]: {
    variableType: VariableType.GENERATED,
    source: LegacyVariableSource.TEMPLATE,
    make: async ({ generator: { pattern } }, run) => ({
      value: run.text(pattern),
      isSecret: mentionsSecret(pattern, run.session.variables),
    }),
  },
  [VariableGenerator.ATTRIBUTE]: {
    variableType: VariableType.ELEMENT_PROPERTY,
    source: LegacyVariableSource.ELEMENT_PROP,
    make: takeFromPage,
  },
  [VariableGenerator.COOKIE_ATTRIBUTE]: {
    variableType: VariableType.COOKIE,
    source: LegacyVariableSource.ELEMENT_PROP,
    make: takeFromPage,
  },
  [VariableGenerator.ELEMENT_COUNT]: {
    variableType: VariableType.ELEMENT_COUNT,
    source: LegacyVariableSource.ELEMENT_COUNT,
    // Rows may still be on their way; that there are none is an answer, too.
    make: async ({ find }, run) => ({
      value: await run.until(
        () => countElements(run, find!),
        count => count > 0,
        run.patience.condition,
      ),
    }),
  },
  [VariableGenerator.JAVASCRIPT]: {
    variableType: VariableType.JAVASCRIPT,
    source: LegacyVariableSource.JAVASCRIPT,
    make: async ({ generator }, run) => ({ value: await runSnippet(run, generator.javaScript!) }),
  },
  [VariableGenerator.EMAIL]: {
    variableType: VariableType.VORN_MAILBOX,
    source: LegacyVariableSource.VORN_MAIL,
    make: async (_descriptor, run) => {
      const { api, workspaceId } = workspaceApi(run.session, say`Mailboxes`);
      const request = { workspace_id: workspaceId, context_id: run.session.context.mailboxContextId };
      return { value: (await api.mailboxs.createMailboxAddress(request)).email_address };
    },
  },
};

export const variableVerbs: Verbs<'create_variable' | 'evaluate_js'> = {
  create_variable: async (descriptor, run) => {
    const { make, ...kind } = makers[descriptor.generator.type];
    const made = await make(descriptor, run);
    const { value } = made;
    const isSecret = made.isSecret || isSecretValue(value, run.session.variables);
    run.saveVariable(descriptor.name, value, { ...kind, maskDisplay: isSecret });
    const said = say`Kept ${quoted(isSecret ? HIDDEN_VALUE : stringify(value))} in the variable ${quoted(descriptor.name)}.`;
    return { said, ...(made.remark && { remark: made.remark }) };
  },

  evaluate_js: async ({ javaScript }, run) => {
    const value = await runSnippet(run, javaScript);
    const shown = isSecretValue(value, run.session.variables) ? HIDDEN_VALUE : stringify(value);
    const said = value === undefined ? say`Ran the script.` : say`Ran the script; it gave ${quoted(shown)}.`;
    return { said, data: { value } };
  },
};
