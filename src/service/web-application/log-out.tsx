/*
 * A button that logs out at once, or asks first while a test is being trained. The dialog exists
 * only while it asks; both of its buttons close it, and only one of them also logs out.
 */
import { useState } from 'react';
import type { Session } from './session.ts';
import { useText } from './texts.ts';
import { useTrainerNotice } from './trainer-notice.ts';

/**
 * As a ref it gets the element on mounting and null on unmounting. It stands outside the component
 * to remain the same function, since React would call a new one after each render.
 */
const open = (dialog: HTMLDialogElement | null) => dialog?.showModal();

/** A log-out ends the training at once, so whoever trains a test is asked first. */
export function LogOut({ session }: { session: Session }) {
  const text = useText();
  const isTraining = useTrainerNotice() === 'trainer.started';
  // Closing the dialog, with Escape too, sets this back through onClose. Otherwise the next click
  // would change nothing and the question couldn't appear again.
  const [isAsking, setAsking] = useState(false);
  const logOut = () => void session.logOut();
  return (
    <>
      <button type="button" className="quiet" onClick={() => (isTraining ? setAsking(true) : logOut())}>
        {text('logout')}
      </button>
      {isAsking && (
        <dialog ref={open} aria-labelledby="log-out-title" onClose={() => setAsking(false)}>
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
      )}
    </>
  );
}
