import { useEffect, useRef } from 'react';
import { RichText } from '../../shell/texts/rich-text.tsx';
import fields from './fields.module.css';

interface TextOrVariableProps {
  isVariable: boolean;
  onChange: (isVariable: boolean) => void;
}

/** Below a field that takes a text, or a variable in its place: the way to the other. */
export function TextOrVariable({ isVariable, onChange }: TextOrVariableProps) {
  const note = useRef<HTMLParagraphElement>(null);
  // Whoever has asked for the other field wants to use it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the field has changed with it
  useEffect(() => {
    if (!note.current?.contains(document.activeElement)) return;
    note.current.parentElement?.querySelector<HTMLElement>('input, textarea')?.focus();
  }, [isVariable]);
  return (
    <p className={fields.note} ref={note}>
      <RichText
        namespace="trainer"
        textKey={isVariable ? 'trainer.find.enter.string' : 'trainer.find.enter.variable'}
        components={{
          other: <button type="button" className={fields.link} onClick={() => onChange(!isVariable)} />,
        }}
      />
    </p>
  );
}
