import { useMemo, useState } from 'react';
import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import { type Flow, getLastStepForIndex, type StepIndex } from '../../../model/steps/index.ts';
import type { StoreAction } from '../../../trainer/store/action.ts';
import { editStep } from '../../../trainer/store/actions/edit-step.ts';
import { getRootPath } from '../../../trainer/store/navigation.ts';
import { getFlowSteps } from '../../../trainer/store/selectors.ts';
import type { TrainerStore } from '../../../trainer/store/store.ts';
import { Sample } from '../../kit/gallery/gallery.tsx';
import { openSession } from '../sample-sessions.ts';
import { TrainerMain } from '../trainer-main.tsx';
import { formSamples, fullAccount } from './form-samples.ts';

const only = new URLSearchParams(location.search).get('form');

/** Each form as it opens for a new step and for a recorded one. */
export default function Forms() {
  return Object.entries(formSamples)
    .filter(([name]) => !only || name === only)
    .flatMap(([name, { created = {}, edited = {} }]) => [
      ...Object.entries(created).map(([title, actions]) => (
        <Sample key={`${name}-${title}`} title={`${name}: ${title}`}>
          <OpenForm open={store => actions().forEach(action => void store.dispatch(action as StoreAction))} />
        </Sample>
      )),
      ...Object.entries(edited).map(([title, line]) => (
        <Sample key={`${name}-edited-${title}`} title={`${name}: ${title}`}>
          <OpenForm line={line} open={store => editAt(store, [1])} />
        </Sample>
      )),
    ]);
}

const editAt = (store: TrainerStore, index: StepIndex) =>
  store.dispatch(editStep(index, getLastStepForIndex(getFlowSteps(store.getState()), index)!));

const variable = 'generate_random_string("INV-{{number:4}}").as("invoice")';

const sessionWith = (sample: string | Flow | undefined): (Flow | string[])[] =>
  typeof sample === 'object' ? [[variable], sample] : [[variable, ...(sample ? [sample] : [])]];

function OpenForm({ line, open }: { line?: string | Flow; open: (store: TrainerStore) => void }) {
  const [path, setPath] = useState(getRootPath());
  const store = useMemo(() => {
    const opened = openSession(sessionWith(line), undefined, setPath);
    opened.dispatch(fullAccount);
    open(opened);
    return opened;
  }, [line, open]);
  return (
    <div style={{ width: 400, height: 680, border: '1px solid var(--line)' }}>
      <Provider store={store as never}>
        <Routes location={path}>
          <Route path="/trainer/*" element={<TrainerMain />} />
        </Routes>
      </Provider>
    </div>
  );
}
