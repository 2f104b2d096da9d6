import { useEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { RollbarUtil } from '../../model/page/reporting.ts';
import { PrimaryButton } from '../kit/buttons.tsx';
import styles from './path-not-found.module.css';
import { useText } from './texts/use-text.ts';

interface PathNotFoundProps {
  /** A way back inside the window. */
  backPath?: string;
  shouldDestroyWindow?: boolean;
}

export function PathNotFound({ backPath, shouldDestroyWindow = false }: PathNotFoundProps) {
  const text = useText();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const isReported = useRef(false);
  useEffect(() => {
    if (isReported.current) return;
    isReported.current = true;
    RollbarUtil.error('Razarevo user ended up on a non-matched path', undefined, { pathname });
  });

  const leadsBack = backPath !== undefined && !shouldDestroyWindow;
  const label = text(leadsBack ? 'path.unknown.home' : 'path.unknown.close');
  return (
    <main className={styles.page}>
      <h2>{text('path.unknown.title')}</h2>
      <p>{text('path.unknown.text', { path: pathname })}</p>
      <PrimaryButton
        label={label}
        ariaLabel={label}
        onClick={() => (leadsBack ? navigate(backPath) : window.close())}
      />
    </main>
  );
}
