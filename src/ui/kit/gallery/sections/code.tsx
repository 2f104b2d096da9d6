/*
 * Shows the code editor once with text that can be changed and once read only.
 */
import { useState } from 'react';
import { SourceCodeEditor } from '../../code-editor/source-code-editor.tsx';
import { Sample } from '../gallery.tsx';

export default function Code() {
  // Goes back into the editor as `text` after each change, so the sample exercises the controlled
  // round trip.
  const [json, setJson] = useState('{\n  "total": 1200\n}\n');
  return (
    <>
      <Sample title="Edited">
        <SourceCodeEditor text={json} onChange={setJson} format="json" height={120} ariaLabel="Body" />
      </Sample>
      <Sample title="Read only">
        <SourceCodeEditor
          text="SELECT name FROM customers;"
          format="sql"
          isReadOnly
          height={60}
          ariaLabel="Query"
        />
      </Sample>
    </>
  );
}
