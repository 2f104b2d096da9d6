/*
 * Fills the place of a test with a single heading if the wanted test is missing or the person
 * cannot train, and otherwise with an invitation that has a button when a tour is on offer.
 */
import { MousePointerClick } from 'lucide-react';
import { useText } from './texts.ts';

interface Props {
  isMissing: boolean;
  canTrain: boolean;
  onTour: (() => void) | undefined;
}

/** Where no test is shown: what can be done about it. */
export function Welcome({ isMissing, canTrain, onTour }: Props) {
  const text = useText();
  // Missing wins over reading only: a reader who follows the address of a missing test is told
  // that it is missing.
  if (isMissing || !canTrain) {
    return (
      <div className="welcome">
        <h1>{text(isMissing ? 'test.missing' : 'tests.reader')}</h1>
      </div>
    );
  }
  return (
    <div className="welcome">
      <MousePointerClick color="var(--accent)" size={24} aria-hidden="true" />
      <h1>{text('tests.none')}</h1>
      <p>{text(onTour ? 'tour.offer' : 'tests.none.text')}</p>
      {onTour && (
        <button type="button" className="primary" onClick={onTour}>
          {text('tour.start')}
        </button>
      )}
    </div>
  );
}
