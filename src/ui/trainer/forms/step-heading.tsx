import { type Control, type FieldValues, useWatch } from 'react-hook-form';
import type { Phrase } from '../../../model/page/index.ts';
import type { FlowItem } from '../../../model/steps/index.ts';
import { positionOfNewStep } from '../../../trainer/store/opening-steps.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { Sentence } from '../steps/sentence.tsx';
import { useLanguage } from '../steps/use-step-words.ts';
import styles from './step-heading.module.css';
import { sentenceOfItem } from './step-sentence.ts';
import { useFlowStepIndex } from './use-flow-step-index.ts';

interface StepHeadingProps {
  /** What kind of step it is. */
  title: string;
  sentence: Phrase | undefined;
}

/** The step as the step list will show it, with gaps for what is missing. */
export function StepHeading({ title, sentence }: StepHeadingProps) {
  const text = useText('trainer');
  const edited = useFlowStepIndex();
  const step = useAppSelector(state =>
    (edited ?? positionOfNewStep(state, false)).map(position => position + 1).join('.'),
  );
  return (
    <header className={styles.heading}>
      <h2>
        {title}
        <span>{text(edited ? 'form.step' : 'form.step.new', { step })}</span>
      </h2>
      <p>
        <Sentence sentence={sentence} language={useLanguage()} />
      </p>
    </header>
  );
}

interface HeadingOfItemProps<Values extends FieldValues> {
  title: string;
  toItem: (values: Values) => FlowItem;
  control: Control<Values, unknown, unknown>;
}

/** Changes with each choice in the form. */
export function HeadingOfItem<Values extends FieldValues>({
  title,
  toItem,
  control,
}: HeadingOfItemProps<Values>) {
  const values = useWatch({ control }) as Values;
  return <StepHeading title={title} sentence={sentenceOfItem(toItem(values))} />;
}
