/*
 * Shares the known secrets and one show-or-hide switch with everything below a provider.
 * `MaskingToggle` flips the switch, and readers of the context then render again with the new
 * state.
 */
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { IconButton } from '../../../kit/buttons.tsx';
import { useText } from '../../../shell/texts/use-text.ts';
import { maskSecrets } from './secrets.ts';

interface Masking {
  /** Values that nobody should read over the user's shoulder. */
  secrets: readonly string[];
  isMasked: boolean;
  toggle: () => void;
}

/**
 * Without a provider, values stay masked by their names, no secret is known by its value, and the
 * toggle does nothing.
 */
const MaskingContext = createContext<Masking>({ secrets: [], isMasked: true, toggle: () => {} });
MaskingContext.displayName = 'MaskingContext';
export const useMasking = (): Masking => useContext(MaskingContext);

/** Hides secret values in everything inside until the user wants to see them. */
export function MaskingProvider({ secrets, children }: { secrets: readonly string[]; children: ReactNode }) {
  const [isMasked, setMasked] = useState(true);
  // Keeps the same object until the secrets or the switch change; a new one at each render would
  // make every reader of the context render again. `toggle` works from the previous state, so it
  // never acts on an outdated one.
  const masking = useMemo(
    () => ({ secrets, isMasked, toggle: () => setMasked(before => !before) }),
    [secrets, isMasked],
  );
  return <MaskingContext value={masking}>{children}</MaskingContext>;
}

/** Only where something is hidden, or would be. */
export function MaskingToggle({ hasSecrets }: { hasSecrets: boolean }) {
  const text = useText('apiTestEditor');
  const { isMasked, toggle } = useMasking();
  if (!hasSecrets) return null;
  return (
    <IconButton
      size="sm"
      iconName={isMasked ? 'visibility_off' : 'visibility'}
      ariaLabel={text('masking.toggle')}
      tooltip={text(isMasked ? 'masking.show' : 'masking.hide')}
      pressed={!isMasked}
      onClick={toggle}
    />
  );
}

export function useMasked(): (value: string) => string {
  const { secrets, isMasked } = useMasking();
  return value => (isMasked ? maskSecrets(value, secrets) : value);
}
