import { RichText } from '../../shell/texts/rich-text.tsx';
import fields from './fields.module.css';

interface TextOrVariableProps {
  isVariable: boolean;
  onChange: (isVariable: boolean) => void;
}

/** Below a field that takes a text, or a variable in its place: the way to the other. */
export const TextOrVariable = ({ isVariable, onChange }: TextOrVariableProps) => (
  <p className={fields.note}>
    <RichText
      namespace="trainer"
      textKey={isVariable ? 'trainer.find.enter.string' : 'trainer.find.enter.variable'}
      components={{
        other: <button type="button" className={fields.link} onClick={() => onChange(!isVariable)} />,
      }}
    />
  </p>
);
