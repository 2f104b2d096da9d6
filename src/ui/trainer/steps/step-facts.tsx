import { getFoundTargetSelector } from '../../../find/selectors/index.ts';
import { flattenVariables, ownMember, readZerezuzezoString } from '../../../model/page/index.ts';
import {
  type AssertStep,
  type ExecuteFlowStep,
  explainUnchangingCheck,
  flowKeyOf,
  getLastStepForIndex,
  getStepsForFlow,
  isSnippetStep,
  isStepWithReusableFlow,
  runsOnlyInCloud,
  StepType,
  type StepWithSnippet,
  type TrainerStep,
} from '../../../model/steps/index.ts';
import { openStepAnnotationsForm } from '../../../trainer/store/actions/step-list.ts';
import { ORDINAL_CURRENT_LOOP_INDEX } from '../../../trainer/store/iterations.ts';
import { getFlowParametersPath, trainerNavigation } from '../../../trainer/store/navigation.ts';
import { getFlowSteps, getPresentVariableState } from '../../../trainer/store/selectors.ts';
import { setIterationContext } from '../../../trainer/store/slices/replay.ts';
import { hasTrainerScreen } from '../../shell/screens.tsx';
import { useAppDispatch, useAppSelector } from '../../shell/store-hooks.ts';
import { useText } from '../../shell/texts/use-text.ts';
import { FindCriteriaBadgeSwitch } from '../find/find-criteria-badge.tsx';
import { badgeModeOf } from '../find/find-of-step.ts';
import { Badge } from '../row/badge.tsx';
import { FlowParameterBadge } from '../row/flow-parameter-badge.tsx';
import { LoopIndexSelector } from '../row/loop-index-selector.tsx';
import { SnippetParameterBadge } from '../row/snippet-parameter-badge.tsx';
import { StepDetails } from '../row/step-details.tsx';
import { FailureActions } from './failure-actions.tsx';
import { tellIn, wordsIn } from './sentence-language.ts';
import styles from './step-facts.module.css';
import type { StepRow } from './step-rows.ts';
import type { StepRun } from './step-run.ts';
import { useEditStep } from './use-edit-step.ts';
import { useLanguage } from './use-step-words.ts';

/** What stands below a step's sentence, as far as there is anything to say. */
export function StepFacts({ row, run }: { row: StepRow; run: StepRun | undefined }) {
  const { step, humanizedStep } = row;
  const text = useText('trainer');
  const language = useLanguage();
  const unchanging = unchangingCheckOf(step);
  return (
    <>
      {humanizedStep.validation?.map(({ humanized, said }) => (
        <p key={humanized} className={styles.found}>
          {wordsIn(language, said)}
        </p>
      ))}
      {run?.reason && (
        <p className={run.outcome === 'failed' ? styles.reason : styles.found}>
          {tellIn(language, run.reason)}
        </p>
      )}
      {run?.rounds && run.rounds.failed > 0 && (
        <p className={styles.reason}>{text('trainer.run.rounds', { ...run.rounds })}</p>
      )}
      {run?.outcome === 'failed' && !isStepWithReusableFlow(step) && <FailureActions row={row} />}
      {unchanging && <p className={styles.found}>{tellIn(language, unchanging)}</p>}
      {run?.remark && run.remark.words !== unchanging?.words && (
        <p className={styles.found}>{tellIn(language, run.remark)}</p>
      )}
      {run?.found && (
        <p className={styles.found}>
          {text('trainer.run.healed.now', { element: tellIn(language, run.found) })}
        </p>
      )}
      {isStepWithReusableFlow(step) ? (
        <FlowFacts row={row} step={step} />
      ) : (
        <div className={styles.facts}>
          <FindCriteriaBadgeSwitch
            flowStep={step}
            flowStepIndex={row.stepIndex}
            badgeMode={badgeModeOf(step)}
          />
          {isSnippetStep(step) && <SnippetBadge row={row} step={step} />}
          <NoteBadge row={row} />
        </div>
      )}
      {humanizedStep.isExpanded && <Details row={row} />}
    </>
  );
}

/** Said before the check has run, too: it would pass. */
function unchangingCheckOf(step: TrainerStep) {
  const { findDescriptor, elementAttrProp, assertionType } = step as AssertStep;
  if (step.stepType !== StepType.ASSERTION || !findDescriptor) return undefined;
  const selector = getFoundTargetSelector(findDescriptor as never);
  return explainUnchangingCheck(selector, elementAttrProp, assertionType);
}

function SnippetBadge({ row, step }: { row: StepRow; step: StepWithSnippet }) {
  const edit = useEditStep(row);
  return <SnippetParameterBadge step={step} {...(edit && { handleClick: edit })} />;
}

function NoteBadge({ row: { step, stepIndex, humanizedStep } }: { row: StepRow }) {
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const note = readZerezuzezoString(step.annotations?.note ?? '');
  if (!note) return null;
  return (
    <Badge
      icon="note"
      tooltip={note}
      onClick={() => dispatch(openStepAnnotationsForm(stepIndex, humanizedStep.step))}
    >
      {text('trainer.step.note')}
    </Badge>
  );
}

function FlowFacts({ row, step }: { row: StepRow; step: ExecuteFlowStep }) {
  const { stepIndex } = row;
  const text = useText('trainer');
  const dispatch = useAppDispatch();
  const count = useAppSelector(state => getStepsForFlow(getFlowSteps(state), flowKeyOf(step)).length);
  const { count: others = 0 } =
    useAppSelector(state => state.flows.flowJourneys[flowKeyOf(step) ?? '']) ?? {};
  const path = getFlowParametersPath(stepIndex);
  const obstacle = !step.flow ? 'missing' : runsOnlyInCloud(step.flow) && 'cloud';
  if (obstacle)
    return <div className={`${styles.facts} ${styles.ofFlow}`}>{text(`trainer.flow.${obstacle}`)}</div>;
  const configure = hasTrainerScreen(path) ? () => dispatch(trainerNavigation(path)) : undefined;
  return (
    <div className={`${styles.facts} ${styles.ofFlow}`}>
      <span>{text('trainer.flow.steps', { count })}</span>
      {others > 0 && <span>{text('trainer.flow.others', { count: others })}</span>}
      <FlowParameterBadge step={step} onClick={configure} />
      <LoopIndexSelector
        journeyStepIndex={stepIndex}
        canConfigure={configure !== undefined}
        handleValueChange={loop =>
          loop === 0
            ? configure?.()
            : dispatch(setIterationContext(step.instanceId, { [ORDINAL_CURRENT_LOOP_INDEX]: loop }))
        }
      />
      <NoteBadge row={row} />
    </div>
  );
}

function Details({ row: { step, stepIndex } }: { row: StepRow }) {
  const overrides = useAppSelector(state => state.selectorOverrides.overrides);
  const around = useAppSelector(state => getLastStepForIndex(getFlowSteps(state), stepIndex.slice(0, -1)));
  const { name = '' } = (step as AssertStep).variable ?? {};
  const present = useAppSelector(state =>
    ownMember(flattenVariables(getPresentVariableState(state).variables), name),
  );
  return (
    <StepDetails
      step={step}
      present={present}
      flowStep={isStepWithReusableFlow(around) ? around : undefined}
      selectorOverrides={overrides}
    />
  );
}
