import { AlertBanner } from '../../kit/alert-banner.tsx';
import { PrimaryButton } from '../../kit/buttons.tsx';
import { Icon } from '../../kit/icon.tsx';
import { useText } from '../../shell/texts/use-text.ts';
import { TitledCancelPanel } from './step-choice.tsx';

/** What goes into the field that the user picks. */
type TargetInput = 'text' | 'email' | 'variable';

interface SelectTargetPromptProps {
  input: TargetInput;
  onCancel: () => void;
}

/** Of the steps in the catalogue. */
const names = {
  text: 'trainer.add.auth.code',
  variable: 'trainer.add.variable.use',
  email: 'trainer.add.email.use',
} as const;

const messages: Record<TargetInput, string> = {
  text: 'trainer.target.select.message',
  variable: 'trainer.variable.select.message',
  email: 'trainer.mailbox.select.message',
};

/** While the user picks an element in the page. */
export function SelectTargetPrompt({ input, onCancel }: SelectTargetPromptProps) {
  const text = useText('trainer');
  return (
    <TitledCancelPanel title={text(names[input])} onCancel={onCancel}>
      <p role="status">{text(messages[input])}</p>
    </TitledCancelPanel>
  );
}

/** The picked element takes no text. */
export function InvalidTargetPanel({
  input,
  onRetry,
  onCancel,
}: SelectTargetPromptProps & { onRetry: () => void }) {
  const text = useText('trainer');
  return (
    <TitledCancelPanel
      title={text(names[input])}
      onCancel={onCancel}
      action={<PrimaryButton fullWidth label={text('trainer.target.invalid.reselect')} onClick={onRetry} />}
    >
      <AlertBanner
        color="error"
        icon={<Icon name="error" ariaLabel="" />}
        alertTitle={text(`trainer.target.invalid.${input}`)}
      >
        {text(`trainer.target.invalid.${input}.description`)}
      </AlertBanner>
    </TitledCancelPanel>
  );
}
