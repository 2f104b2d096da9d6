import { Loading } from '../kit/loading.tsx';
import styles from './loading-placeholder.module.css';

/** Stays unseen for a moment, so that a screen which is there at once doesn't flicker. */
export const LoadingPlaceholder = () => (
  <div className={styles.placeholder}>
    <Loading />
  </div>
);
