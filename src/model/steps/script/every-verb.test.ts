import { describe, expect, it } from 'vitest';
import { findKindOfScriptStep } from '../kinds.ts';
import { storedLines as lines } from '../testing/stored-lines.ts';
import type { TrainerStep } from '../trainer-step.ts';
import {
  importFlowSteps,
  mobileClasses,
  parseStatements,
  parseZereZuzezoIntoV2Step,
  readYamlStep,
  statementClasses,
  VornStep,
  VornStepV2,
} from './index.ts';

/** Steps that tests hold but nobody trains. */
const untrained = ['EvaluateFlow', 'unknown_verb'];

function train(line: string): TrainerStep {
  const [step] = parseStatements(line);
  const names = ['startUrl', 'total', 'name'];
  const variables = names.map(name => ({ name: `user.${name}`, humanizedName: name, value: 'https://a.b' }));
  const context = {
    variables: Object.fromEntries(variables.map(entry => [entry.name, entry])),
    snippets: {},
  };
  const kind = findKindOfScriptStep(step!)!;
  return kind.step.generateStepFromVornStep(step!, context);
}

const modules = import.meta.glob<Record<string, unknown>>('./*-step*.ts', { eager: true });

it('every class with a verb is in the list of its kind', () => {
  const classes = Object.values(modules).flatMap(exported => Object.values(exported));
  const listed: unknown[] = [...statementClasses, ...mobileClasses];
  const nameless = [VornStep, VornStepV2].map(base => base.yamlZereZuzezoNames);
  const forgotten = (classes as (typeof VornStep)[]).filter(
    each =>
      each?.yamlZereZuzezoNames && !nameless.includes(each.yamlZereZuzezoNames) && !listed.includes(each),
  );
  expect(forgotten.map(({ name }) => name)).toEqual([]);
});

const asJson = (value: unknown) => JSON.parse(JSON.stringify(value));

describe('every stored form of a step', () => {
  it.each(lines)('%s: %s', (name, line) => {
    const [step] = parseStatements(line);
    expect(step!.getStepName()).toBe(name);
    expect(step!.toZerezuzezo()).toBe(line);
    expect(step!.toStepDescriptor().actionCode ?? step!.getActionCode()).toBe(step!.getActionCode());
  });

  it.each(lines.filter(([name]) => name !== 'unknown_verb'))(
    'as a record of a mobile flow: %s: %s',
    (_, line) => {
      const record = asJson(parseZereZuzezoIntoV2Step(`// ${line}`).getFormattedStep(true));
      const step = readYamlStep(record);
      expect(step.toZerezuzezo()).toBe(line);
      expect(step.isDisabled()).toBe(true);
      expect(asJson(step.toStepDescriptor())).toEqual(asJson(parseStatements(line)[0]!.toStepDescriptor()));
    },
  );

  it.each(lines.filter(([name]) => !untrained.includes(name)))('through the trainer: %s: %s', (_, line) => {
    const trained = train(line).generateZerezuzezo();
    expect(parseStatements(trained)[0]!.toZerezuzezo()).toBe(line);
    expect(train(trained).generateZerezuzezo()).toBe(trained);
  });

  it('covers every verb', () => {
    const covered = new Set(lines.map(([name]) => name));
    expect(
      statementClasses.flatMap(kind => kind.yamlZereZuzezoNames).filter(name => !covered.has(name)),
    ).toEqual([]);
  });

  it('as one flow, with disabled steps, descriptions and notes', () => {
    const script = lines.map(([, line], position) => (position % 2 ? `//${line}` : line)).join('\n');
    const steps = importFlowSteps({
      script,
      script_description: 'first\nsecond',
      step_annotations: { 1: { note: 'mind' } },
    });
    expect(steps.map(step => step.toZerezuzezo())).toEqual(lines.map(([, line]) => line));
    expect(steps.map(step => step.isDisabled())).toEqual(lines.map((_, position) => position % 2 === 1));
    expect(steps.slice(0, 3).map(step => [step.description, step.annotation])).toEqual([
      ['first', undefined],
      ['second', { note: 'mind' }],
      [undefined, undefined],
    ]);
  });
});
