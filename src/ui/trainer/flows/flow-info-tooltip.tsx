import type { Flow } from '../../../model/steps/index.ts';
import { useAppSelector } from '../../shell/store-hooks.ts';
import { RichText } from '../../shell/texts/rich-text.tsx';
import styles from './flows.module.css';

/** How much a flow is used, and what it takes. */
export function FlowInfoTooltip({ flow }: { flow: Flow }) {
  const journeys = useAppSelector(state => state.flows.flowJourneys);
  const { invariant_id: id = '', parameters, labels } = flow;
  const facts: [key: string, count: number][] = [
    ['trainer.flows.select.tooltip.usage', Object.hasOwn(journeys, id) ? journeys[id]!.count : 0],
    ['trainer.flows.search.tooltip.parameters', parameters?.length ?? 0],
    ['trainer.flows.search.tooltip.labels', labels?.length ?? 0],
  ];
  return (
    <>
      {facts.map(([textKey, count]) => (
        <div key={textKey}>
          <RichText
            namespace="trainer"
            textKey={textKey}
            values={{ count }}
            components={{ topic: <span className={styles.topic} />, content: <span /> }}
          />
        </div>
      ))}
      <FlowLabels flow={flow} />
    </>
  );
}

export const FlowLabels = ({ flow }: { flow: Flow }) =>
  flow.labels?.map(({ name, color }: { name: string; color: string }) => (
    <span key={name} className={styles.label}>
      <i style={{ background: color }} />
      {name}
    </span>
  ));
