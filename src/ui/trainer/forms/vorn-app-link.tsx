/*
 * Draws a button that passes its address to the store instead of navigating the window it stands
 * in. Its type keeps a click from submitting a form around it.
 */
import type { CSSProperties } from 'react';
import { sendToVornApp } from '../../../trainer/store/actions/web-application.ts';
import { useAppDispatch } from '../../shell/store-hooks.ts';
import styles from './links.module.css';

interface VornAppLinkProps {
  url: string;
  text: string;
  style?: CSSProperties;
}

/** Opens an address in the hosted web application. */
export function VornAppLink({ url, text, style }: VornAppLinkProps) {
  const dispatch = useAppDispatch();
  return (
    <button type="button" className={styles.link} style={style} onClick={() => dispatch(sendToVornApp(url))}>
      {text}
    </button>
  );
}
