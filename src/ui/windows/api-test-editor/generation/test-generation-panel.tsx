/*
 * Chooses what stands in place of the missing steps by the state of the generation request:
 * progress, a preview of the steps, or an error with a retry. The request and the intent are
 * shared through the editor context, so the parts below read them there instead of getting them as
 * props. Definitions from a successful answer are turned into editor items first, and the caller
 * receives them only when the user accepts the preview.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { normalizeItemForEditor } from '../../../../api-tests/document/prepare.ts';
import { type ItemDefinition, itemDefinitionToItem } from '../../../../api-tests/document/request-steps.ts';
import type { PostmanItem } from '../../../../api-tests/document/types.ts';
import { PrimaryButton, SecondaryButton } from '../../../kit/buttons.tsx';
import { Icon } from '../../../kit/icon.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { useApiTestEditor } from '../document/contexts.ts';
import { GeneratedTestPreview } from './generated-test-preview.tsx';
import generating from './generating.svg';
import styles from './generation.module.css';
import { TestIntentField } from './test-intent-field.tsx';

interface TestGenerationPanelProps {
  /** The user builds the test by hand. */
  handleAddStep: () => void;
  /** The user takes the generated steps. */
  handleUseSteps: (steps: PostmanItem[]) => void;
}

/** What the AI makes of the user's words, in place of the steps that the test does not have yet. */
export function TestGenerationPanel({ handleAddStep, handleUseSteps }: TestGenerationPanelProps) {
  const text = useText('apiTestEditor');
  const { generateTestMutation: request } = useApiTestEditor();
  // No request at all counts as loading too, so the error panel can't flash up before generation
  // has begun.
  if (!request || request.status === 'idle' || request.status === 'loading') {
    return (
      <Panel title={text('generation.building.test')}>
        <TestGenerationLoading />
      </Panel>
    );
  }
  // A success can still end in the error panel: if none of three definitions has a request, the
  // filter leaves an empty list and the length check below fails. The button hands over the same
  // array that the preview shows.
  const steps = request.status === 'success' ? toItems(request.data.steps) : [];
  if (steps.length) {
    return (
      <Panel
        title={
          <>
            <Icon name="ai_stars_gradient" ariaLabel="" /> {text('generation.preview.test')}
          </>
        }
      >
        <GeneratedTestPreview steps={steps} onUse={() => handleUseSteps(steps)} />
      </Panel>
    );
  }
  return (
    <Panel title={text('generation.error.generating')}>
      <TestGenerationError handleAddStep={handleAddStep} />
    </Panel>
  );
}

const Panel = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <section className={styles.panel}>
    <h2>{title}</h2>
    {children}
  </section>
);

/** Definitions that are no requests can't be steps. */
const toItems = (steps: readonly ItemDefinition[] | undefined): PostmanItem[] =>
  (steps ?? [])
    .filter(({ request }) => request)
    .map(definition => normalizeItemForEditor(itemDefinitionToItem(definition)));

/**
 * Endings of text keys, in the order shown. The last one stays until the panel changes.
 */
const stages = ['breaking.down.intent', 'analyzing.description', 'generating.steps'];
/**
 * Milliseconds for each stage.
 */
const stageMs = 4000;

/**
 * The stages follow the clock and say nothing about the real progress of the request.
 */
function TestGenerationLoading() {
  const text = useText('apiTestEditor');
  const [stage, setStage] = useState(0);
  useEffect(() => {
    // The effect runs once, so the updater form is needed: a captured stage would stay 0. The
    // stage is 1 after 4 seconds and 2 after 8; at 12 seconds Math.min(3, 2) keeps it at 2, within
    // the array.
    const timer = setInterval(() => setStage(before => Math.min(before + 1, stages.length - 1)), stageMs);
    // Without this the interval would go on after the loading view is gone.
    return () => clearInterval(timer);
  }, []);
  return (
    <>
      <TestIntentField disabled />
      <img src={generating} width={155} alt={text('generation.generating.your.test')} />
      <p role="status">{text(`generation.loading.${stages[stage]}`)}</p>
    </>
  );
}

/**
 * Serves failed requests as well as answers without a usable step. The intent can be edited here
 * before the retry, which sends the text as it is then.
 */
function TestGenerationError({ handleAddStep }: Pick<TestGenerationPanelProps, 'handleAddStep'>) {
  const text = useText('apiTestEditor');
  const { intent, generateTestMutation } = useApiTestEditor();
  return (
    <>
      <TestIntentField />
      <p role="alert" className={styles.failed}>
        {text('generation.error.occurred')}
      </p>
      <div className={styles.actions}>
        <PrimaryButton
          startIcon="sync_no_spin"
          label={text('generation.generate.new.outline')}
          disabled={!intent.trim()}
          onClick={() => generateTestMutation?.start({ intent })}
        />
        <SecondaryButton startIcon="add" label={text('api.test.editor.step.add')} onClick={handleAddStep} />
      </div>
    </>
  );
}
