/*
 * Renders the trainer's main view once per situation, each time in a frame of fixed size. The
 * table holds functions, not stores: a Session calls its own one, hands the store to the Provider
 * and starts a replay where there is one.
 */
import { useEffect, useMemo } from 'react';
import { Provider } from 'react-redux';
import { Route, Routes } from 'react-router';
import { Sample } from '../kit/gallery/gallery.tsx';
import {
  emptySession,
  failedSession,
  longSession,
  recordingSession,
  repeatedElementSession,
} from './sample-sessions.ts';
import { TrainerMain } from './trainer-main.tsx';

const sessions = {
  'Nothing recorded yet': emptySession,
  Recording: recordingSession,
  'A step has failed': failedSession,
  'One element of several': repeatedElementSession,
  'Thousand steps': longSession,
};

/** The whole window, in the situations in which people see it most. */
export default function Trainer() {
  return Object.entries(sessions).map(([title, open]) => (
    <Sample key={title} title={title}>
      <Session open={open} />
    </Sample>
  ));
}

function Session({ open }: { open: (typeof sessions)[keyof typeof sessions] }) {
  // Opened once for this sample; opening on each render would swap the store and lose its state.
  const session = useMemo(() => {
    return open();
  }, [open]);
  const store = 'store' in session ? session.store : session;
  useEffect(() => {
    // An effect runs after the view is mounted, so the replay meets a view that is already there.
    if ('replay' in session) session.replay();
  }, [session]);
  return (
    <div style={{ width: 400, height: 560, border: '1px solid var(--line)' }}>
      <Provider store={store as never}>
        <Routes location="/trainer">
          <Route path="/trainer/*" element={<TrainerMain />} />
        </Routes>
      </Provider>
    </div>
  );
}
