import { useMemo } from 'react';
import { FormProvider, useForm } from 'react-hook-form';
import { useText } from '../shell/texts/use-text.ts';
import { ParameterTable } from './parameter-table.tsx';
import type { StepParameter } from './parameters.ts';

interface SnippetParametersPanelProps {
  snippetType?: string;
  /** What the snippet takes, with the values that the step gives. */
  stepParameters: readonly StepParameter[];
  /** All of them, once one has got another value. */
  onParametersUpdated: (parameters: StepParameter[]) => void;
}

/** The values that a step gives to the parameters of its snippet. */
export function SnippetParametersPanel({
  snippetType = 'javascript',
  stepParameters,
  onParametersUpdated,
}: SnippetParametersPanelProps) {
  const text = useText('snippets');
  const values = useMemo(() => ({ parameters: structuredClone([...stepParameters]) }), [stepParameters]);
  const form = useForm({ values });
  const kind = snippetType === 'sql' ? 'query' : 'snippet';

  const update = (index: number, currentValue: string) => {
    if (currentValue === (stepParameters[index]?.currentValue ?? '')) return;
    onParametersUpdated(
      stepParameters.map((parameter, at) => (at === index ? { ...parameter, currentValue } : parameter)),
    );
  };

  return (
    <section>
      <h3>{text('snippet.parameters.title')}</h3>
      {stepParameters.length ? (
        <FormProvider {...form}>
          <ParameterTable valuesOnly onValueChange={update} />
        </FormProvider>
      ) : (
        <p>{text(`snippet.parameters.no.parameters.for.${kind}`)}</p>
      )}
    </section>
  );
}
