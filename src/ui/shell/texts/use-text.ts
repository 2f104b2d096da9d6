import { useTranslation } from 'react-i18next';
import type { KnownKey } from '../../../shell/channels/text-keys.ts';
import type { NAMESPACES } from '../../../shell/channels/texts.ts';

export type TextNamespace = (typeof NAMESPACES)[number];

/** Gives the text of a key in the user's language; `values` fill its placeholders. */
export type Text = <const Key extends string>(key: KnownKey<Key>, values?: Record<string, unknown>) => string;

/**
 * A bare key belongs to `namespace`; "common:button.save" names its own. The component draws itself anew when the
 * language changes.
 */
export function useText(namespace: TextNamespace = 'common'): Text {
  const { t } = useTranslation(namespace);
  return t as unknown as Text;
}
