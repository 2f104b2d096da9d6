import { classNames } from '../../kit/attributes.ts';
import { useText } from '../../shell/texts/use-text.ts';
import illustration from './fail.svg';
import styles from './trainer-error-screen.module.css';

interface TrainerErrorScreenProps {
  escapeMessage: string;
  escapeFunction: () => void;
  className?: string | undefined;
}

export function TrainerErrorScreen({ escapeMessage, escapeFunction, className }: TrainerErrorScreenProps) {
  const text = useText('trainer');
  return (
    <div className={classNames(styles.screen, className)}>
      <img className="fail-vorn" src={illustration} alt={text('trainer.error.illustration')} />
      <p>{text('trainer.error.message')}</p>
      <button
        type="button"
        className={classNames('fail-vorn-option-link', styles.link)}
        onClick={escapeFunction}
      >
        {escapeMessage}
      </button>
    </div>
  );
}
