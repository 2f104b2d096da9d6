import { PrimaryButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import styles from './window.module.css';

interface EntityLoadErrorPageProps {
  entityId: string;
  entityType: string;
  errorResponse: { status?: number; statusText?: string; message?: string } | undefined;
  retry: () => void;
}

export function EntityLoadErrorPage({
  entityId,
  entityType,
  errorResponse,
  retry,
}: EntityLoadErrorPageProps) {
  const text = useText('common');
  const { status, statusText, message } = errorResponse ?? {};
  return (
    <main className={styles.error}>
      <h1>{text('error.title', { entityType: text(`entity.${entityType}`).toLocaleLowerCase() })}</h1>
      <ul>
        <li>{text('error.id', { entityId })}</li>
        <li>{text('error.status', { status: status ?? '–' })}</li>
        <li>{text('error.message', { statusText: statusText || message })}</li>
      </ul>
      <PrimaryButton label={text('error.retry')} onClick={retry} />
    </main>
  );
}
