import { useRef } from 'react';
import type { Session } from './session.ts';
import { useText } from './texts.ts';
import { useTrainerNotice } from './trainer-notice.ts';

/** A log-out ends the training at once, so whoever trains a test is asked first. */
export function LogOut({ session }: { session: Session }) {
  const text = useText();
  const isTraining = useTrainerNotice() === 'trainer.started';
  const question = useRef<HTMLDialogElement>(null);
  const logOut = () => void session.logOut();
  return (
    <>
      <button
        type="button"
        className="quiet"
        onClick={() => (isTraining ? question.current?.showModal() : logOut())}
      >
        {text('logout')}
      </button>
      <dialog ref={question} aria-labelledby="log-out-title">
        <form method="dialog">
          <h2 id="log-out-title">{text('logout.title')}</h2>
          <p>{text('logout.text')}</p>
          <div className="bar">
            <button type="submit" className="primary">
              {text('logout.stay')}
            </button>
            <button type="submit" onClick={logOut}>
              {text('logout')}
            </button>
          </div>
        </form>
      </dialog>
    </>
  );
}
