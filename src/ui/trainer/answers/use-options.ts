import { useMemo } from 'react';
import type { Option } from '../../../trainer/store/http-step-options.ts';
import type { SelectOption } from '../../kit/types.ts';
import { useText } from '../../shell/texts/use-text.ts';

/** The options in the user's language: the text of each is "<key>.<value>". */
export function useOptions(options: readonly Option[], key: string): SelectOption[] {
  const text = useText('trainer');
  return useMemo(
    () => options.map(({ value }) => ({ value, label: text(`${key}.${value}`) })),
    [options, key, text],
  );
}
