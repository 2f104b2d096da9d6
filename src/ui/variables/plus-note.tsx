import { FieldNote } from '../kit/form.tsx';
import { useText } from '../shell/texts/use-text.ts';
import { splitAtReferences } from './split-at-references.ts';

interface PlusNoteProps {
  address: string;
  getValue: (name: string) => unknown;
}

/** Under an address: values go out as they are, and servers read a plus sign behind "?" as a blank. */
export function PlusNote({ address, getValue }: PlusNoteProps) {
  const text = useText('variables');
  const [, query = ''] = address.split(/\?(.*)/s);
  const isTold = splitAtReferences(query).some(
    ({ name }) => name !== undefined && String(getValue(name) ?? '').includes('+'),
  );
  return isTold && <FieldNote kind="warning">{text('reference.plus')}</FieldNote>;
}
