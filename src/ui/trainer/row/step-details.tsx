/*
 * Builds the panel below an unfolded step: how the element is recognised, how long it is waited
 * for, the place, the variable and the technical selectors. StepDetails derives all of these first
 * and then draws a section for each that exists, or one sentence when there is none. KnownBy picks
 * the properties a person can perceive, while SelectorList shows every detail as it comes. Values
 * of variables pass through valueForStep, which resolves them for the flow step at hand.
 */
import type { ReactNode } from 'react';
import { getFoundElementSelectors, isConfigured, selectorPhrase } from '../../../find/selectors/index.ts';
import { HIDDEN_VALUE, phraseOf, withVariableNames } from '../../../model/page/index.ts';
import {
  type ExecuteFlowStep,
  humanizeWaitUntil,
  type SelectorDetail,
  type StepVariable,
} from '../../../model/steps/index.ts';
import { produceDescriptorDetails } from '../../../trainer/store/find-configuration/descriptor-details.ts';
import type { SelectorOverridesState } from '../../../trainer/store/slices/selector-overrides.ts';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import type { EditedStep } from '../forms/edited-step.ts';
import { withPlainVariables } from '../steps/sentence-parts.ts';
import { useStepWords } from '../steps/use-step-words.ts';
import styles from './row.module.css';

const FLOW_NAMESPACE = 'flow.';

interface StepDetailsProps {
  step: EditedStep;
  /** Runs the flow that the step belongs to. */
  flowStep?: ExecuteFlowStep | undefined;
  selectorOverrides: SelectorOverridesState['overrides'];
  /** The step's variable as the session has it by now. */
  present?: StepVariable | undefined;
}

/** What an unfolded step tells beyond its sentence. */
export function StepDetails({ step, flowStep, selectorOverrides, present }: StepDetailsProps) {
  const text = useText('trainer');
  const inWords = useStepWords();
  const { findOptions } = step;
  const findDescriptor = step.findDescriptor && withVariableNames(step.findDescriptor, findOptions);
  const { targetDetails, ancestorDetails } = produceDescriptorDetails(
    step.stepType,
    findDescriptor,
    selectorOverrides,
  );
  // The chain of && ends in something truthy only if the step has wait settings and its descriptor
  // has element selectors. The condition and the count below depend on it.
  const waits = findOptions?.waitUntil && findDescriptor && getFoundElementSelectors(findDescriptor);
  const condition = waits && humanizeWaitUntil({ findDescriptor, findOptions });
  const count = waits && findOptions.waitUntil?.timeoutSeconds;
  // A condition in words wins over the plain time limit. With no condition and timeoutSeconds 20
  // the text names 20; a limit of 0 or none gives false, and the section is left out.
  const wait = condition
    ? inWords(condition)
    : Boolean(count) && text('trainer.step.details.wait.longest', { count });
  // The session's present variable goes before the one recorded with the step. For any other
  // assertion target this is false, even if the step carries a variable.
  const variable = step.assertionTarget === 'variable' && (present ?? step.variable);
  const place = step.place ?? step.releaseArgs?.place;
  // Has to name each thing that can be drawn below. A new section that is missing here would
  // appear together with the sentence that there is nothing to tell.
  const isEmpty = !wait && !targetDetails && !ancestorDetails && !variable && !place;
  return (
    <div className={styles.details}>
      {targetDetails && !isConfigured(findDescriptor) && <KnownBy details={targetDetails} />}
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
      {variable && (
        <Section heading={text('trainer.step.details.variable')}>
          <code>
            {variable.humanizedName}: {valueForStep(variable, flowStep)}
          </code>
        </Section>
      )}
      {(targetDetails || ancestorDetails) && (
        <details>
          <summary>
            <Icon name="caret-right" size="xs" ariaLabel="" />
            {text('trainer.step.details.technical')}
          </summary>
          {targetDetails && <SelectorList details={targetDetails} />}
          {ancestorDetails && <h4>{text('trainer.find.ancestor.details')}</h4>}
          {ancestorDetails && <SelectorList details={ancestorDetails} />}
        </details>
      )}
      {isEmpty && <p>{text('trainer.step.details.none')}</p>}
    </div>
  );
}

/** Inside a flow, the value that this use of the flow gives. Passwords stay hidden, however their name is written. */
function valueForStep(
  { name, humanizedName, value, maskDisplay }: StepVariable,
  flowStep: ExecuteFlowStep | undefined,
): string {
  // Stands before the lookup, so that a value given by the flow step is masked as well as the
  // variable's own.
  if (maskDisplay || humanizedName?.toLowerCase().includes('password')) return HIDDEN_VALUE;
  // Variables of a flow carry the prefix and its parameters do not: "flow.name" is looked up as
  // "name".
  const parameter = name.replace(FLOW_NAMESPACE, '');
  const given = flowStep?.flowConfiguration?.parameters ?? {};
  const declared = flowStep?.flow?.parameters?.find(each => each.name === parameter);
  // The value given by the flow step comes first, then the declared default, then the variable's
  // own value. With "Bob" given and "Ada" as default the result is "Bob". A given null is kept,
  // while a default of null falls through to the variable's value.
  const found = Object.hasOwn(given, parameter) ? given[parameter] : (declared?.default_value ?? value);
  // JSON.stringify returns undefined for undefined, hence the fallback to an empty string. The
  // number 3 becomes "3", and strings are returned without added quotes.
  return typeof found === 'string' ? found : (JSON.stringify(found) ?? '');
}

const Section = ({ heading, children }: { heading: string; children: ReactNode }) => (
  <section className="step-details-section">
    <h4>{heading}</h4>
    <div>{children}</div>
  </section>
);

/** What people can see or hear of an element, by the name that forms have for it. */
const perceived: Readonly<Record<string, string>> = {
  text: 'text',
  label: 'label',
  aria_label: 'label',
  contentDesc: 'content-desc',
  placeholder: 'placeholder',
  hint: 'hint',
  title_attr: 'title',
  alt: 'alt',
};

/** How the element is recognised, for people who write no code. */
function KnownBy({ details }: { details: readonly SelectorDetail[] }) {
  const text = useText('trainer');
  const inWords = useStepWords();
  // Turns the list into an object by key to pick out two entries; either may be missing.
  const { tag_name, inputElementType } = Object.fromEntries(details.map(({ key, value }) => [key, value]));
  // The phrase is made from the tag and the input type alone, without the texts, which have lines
  // of their own.
  const kind =
    tag_name && inWords(selectorPhrase({ tag_name, ...(inputElementType && { inputElementType }) }));
  // Keeps the first perceived property for each value. A label "Email" with a placeholder "Email"
  // gives one line, for the label. Properties outside the table are passed over in the search too,
  // so an id with the same value doesn't suppress the label.
  const seen = details.filter(
    ({ key, value }, at) =>
      Object.hasOwn(perceived, key) &&
      details.findIndex(other => Object.hasOwn(perceived, other.key) && other.value === value) === at,
  );
  // A phrase with angle brackets still shows a raw tag, which says little to readers who write no
  // code, so it is not offered as a kind.
  const isNamed = kind && !/[<>]/.test(kind);
  // Keeps the heading from standing there with nothing below it.
  if (!seen.length && !isNamed) return null;
  return (
    <Section heading={text('trainer.step.known')}>
      {seen.map(({ key, value }) => (
        <p key={key}>
          {text('trainer.step.known.property', {
            property: text(`form.property.${perceived[key]}`).toLowerCase(),
            value: withPlainVariables(value),
          })}
        </p>
      ))}
      {isNamed && <p>{text('trainer.step.known.kind', { kind })}</p>}
    </Section>
  );
}

function SelectorList({ details }: { details: readonly SelectorDetail[] }) {
  const inWords = useStepWords();
  return (
    <dl>
      {details.map(({ key, label, value }) => (
        <div key={key}>
          <dt>{inWords(phraseOf(label))}</dt>
          <dd>{withPlainVariables(value)}</dd>
        </div>
      ))}
    </dl>
  );
}
