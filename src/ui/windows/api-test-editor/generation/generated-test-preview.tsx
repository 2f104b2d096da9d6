/*
 * Lists the generated requests as collapsed cards and offers two ways on: take them over, or
 * generate again. The steps come in as props and are only read here, whereas the intent and the
 * generation request come from the editor context. Taking over is left to the caller through
 * onUse; generating again starts the shared request with the current intent, which must not be
 * blank.
 */
import { describeAssertion } from '../../../../api-tests/document/assertions.ts';
import { stepDisplayName } from '../../../../api-tests/document/items.ts';
import type { PostmanItem } from '../../../../api-tests/document/types.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { ExpandableCard } from '../../frame/expandable-card.tsx';
import { useApiTestEditor } from '../document/contexts.ts';
import { EventScriptList, StepDetailsSection } from '../results/step-details-section.tsx';
import styles from './generation.module.css';

interface GeneratedTestPreviewProps {
  /**
   * The ids serve as React keys, so they must differ within the list.
   */
  steps: readonly PostmanItem[];
  /**
   * Called without steps, since the caller already holds the array shown here.
   */
  onUse: () => void;
}

/** The generated requests, before the test takes them over. */
export function GeneratedTestPreview({ steps, onUse }: GeneratedTestPreviewProps) {
  const text = useText('apiTestEditor');
  const { intent, generateTestMutation } = useApiTestEditor();
  return (
    <>
      <ol className={styles.preview}>
        {steps.map(item => {
          // A step may lack events, and the default keeps the calls below from failing on
          // undefined.
          const { request, event = [] } = item;
          // Gathers the assertions of all events into one flat list: two events with two
          // assertions and none give two lines. Because map also passes the index and the array, a
          // second parameter added to describeAssertion would receive the index.
          const checks = event.flatMap(({ vornAssertions = [] }) => vornAssertions.map(describeAssertion));
          return (
            <li key={item.id}>
              <ExpandableCard
                initiallyCollapsed
                isCardHeaderClickable
                renderTitle={() => (
                  <>
                    <b>{request?.method}</b> <span>{stepDisplayName(item)}</span>
                  </>
                )}
                content={
                  <div className={styles.details}>
                    <StepDetailsSection data={request?.header ?? []}>
                      <p>{request?.url?.raw}</p>
                      {checks.map(check => (
                        <p key={check}>{check}</p>
                      ))}
                    </StepDetailsSection>
                    <EventScriptList events={event.filter(({ script }) => script?.exec?.length)} />
                  </div>
                }
              />
            </li>
          );
        })}
      </ol>
      <div className={styles.actions}>
        <PrimaryButton label={text('generation.use')} onClick={onUse} />
        <SecondaryButton
          startIcon="sync_no_spin"
          label={text('generation.generate.new.outline')}
          disabled={!intent.trim()}
          onClick={() => generateTestMutation?.start({ intent })}
        />
      </div>
    </>
  );
}
