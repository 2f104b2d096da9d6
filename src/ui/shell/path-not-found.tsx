import { useEffect, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { RollbarUtil } from '../../model/page/reporting.ts';
import { PrimaryButton } from '../kit/buttons.tsx';
import styles from './path-not-found.module.css';

interface PathNotFoundProps {
  /** A way back inside the window. */
  backPath?: string;
  shouldDestroyWindow?: boolean;
}

export function PathNotFound({ backPath, shouldDestroyWindow = false }: PathNotFoundProps) {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const isReported = useRef(false);
  useEffect(() => {
    if (isReported.current) return;
    isReported.current = true;
    RollbarUtil.error('Razarevo user ended up on a non-matched path', undefined, { pathname });
  });

  const leadsBack = backPath !== undefined && !shouldDestroyWindow;
  const label = leadsBack ? 'Take me home' : 'Close window';
  return (
    <main className={styles.page}>
      <h2>We're sorry</h2>
      <p>Page {pathname} does not exist :(</p>
      <PrimaryButton
        label={label}
        ariaLabel={label}
        onClick={() => (leadsBack ? navigate(backPath) : window.close())}
      />
    </main>
  );
}
