import type { ReactNode } from 'react';
import { getFoundElementSelectors } from '../../../find/selectors/index.ts';
import { HIDDEN_VALUE, phraseOf } from '../../../model/page/index.ts';
import {
  type ExecuteFlowStep,
  humanizeWaitUntil,
  type SelectorDetail,
  type StepVariable,
} from '../../../model/steps/index.ts';
import { produceDescriptorDetails } from '../../../trainer/store/find-configuration/descriptor-details.ts';
import type { SelectorOverridesState } from '../../../trainer/store/slices/selector-overrides.ts';
import { useText } from '../../shell/texts/use-text.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { useStepWords } from '../steps/use-step-words.ts';
import styles from './row.module.css';

const FLOW_NAMESPACE = 'flow.';

interface StepDetailsProps {
  step: EditedStep;
  /** Runs the flow that the step belongs to. */
  flowStep?: ExecuteFlowStep | undefined;
  selectorOverrides: SelectorOverridesState['overrides'];
}

/** What an unfolded step tells beyond its sentence. */
export function StepDetails({ step, flowStep, selectorOverrides }: StepDetailsProps) {
  const text = useText('trainer');
  const inWords = useStepWords();
  const { findDescriptor, findOptions } = step;
  const { targetDetails, ancestorDetails } = produceDescriptorDetails(
    step.stepType,
    findDescriptor,
    selectorOverrides,
  );
  const waits = findOptions?.waitUntil && findDescriptor && getFoundElementSelectors(findDescriptor);
  const condition = waits && humanizeWaitUntil({ findDescriptor, findOptions });
  const count = waits && findOptions.waitUntil?.timeoutSeconds;
  const wait = condition
    ? inWords(condition)
    : Boolean(count) && text('trainer.step.details.wait.longest', { count });
  const variable = step.assertionTarget === 'variable' && step.variable;
  const place = step.place ?? step.releaseArgs?.place;
  const isEmpty = !wait && !targetDetails && !ancestorDetails && !variable && !place;
  return (
    <div className={styles.details}>
      {wait && (
        <Section heading={text('trainer.step.details.wait')}>
          <p>{wait}</p>
        </Section>
      )}
      {place && (
        <Section heading={text('trainer.step.details.place')}>
          <p>
            {text('trainer.step.details.place.value', { x: Math.round(place.x), y: Math.round(place.y) })}
          </p>
        </Section>
      )}
      {targetDetails && <SelectorSection heading={text('trainer.find.target')} details={targetDetails} />}
      {ancestorDetails && (
        <SelectorSection heading={text('trainer.find.ancestor.details')} details={ancestorDetails} />
      )}
      {variable && (
        <Section heading={text('trainer.step.details.variable')}>
          <code>
            {variable.humanizedName}: {valueForStep(variable, flowStep)}
          </code>
        </Section>
      )}
      {isEmpty && <code>{text('trainer.step.details.none')}</code>}
    </div>
  );
}

/** Inside a flow, the value that this use of the flow gives. Passwords stay hidden, however their name is written. */
function valueForStep(
  { name, humanizedName, value }: StepVariable,
  flowStep: ExecuteFlowStep | undefined,
): string {
  if (humanizedName?.toLowerCase().includes('password')) return HIDDEN_VALUE;
  const parameter = name.replace(FLOW_NAMESPACE, '');
  const given = flowStep?.flowConfiguration?.parameters ?? {};
  const declared = flowStep?.flow?.parameters?.find(each => each.name === parameter);
  const found = Object.hasOwn(given, parameter) ? given[parameter] : (declared?.default_value ?? value);
  return typeof found === 'string' ? found : (JSON.stringify(found) ?? '');
}

const Section = ({ heading, children }: { heading: string; children: ReactNode }) => (
  <section className="step-details-section">
    <h4>{heading}</h4>
    {children}
  </section>
);

function SelectorSection({ heading, details }: { heading: string; details: readonly SelectorDetail[] }) {
  const inWords = useStepWords();
  return (
    <Section heading={heading}>
      <dl>
        {details.map(({ key, label, value }) => (
          <div key={key}>
            <dt>{inWords(phraseOf(label))}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </Section>
  );
}
