import { useState } from 'react';
import { EditorLayout } from './editor-layout.tsx';
import type { EditorProperties } from './editor-properties.ts';
import { EditorProviders } from './editor-providers.tsx';

/** The whole window of an API test. */
export function ApiTestEditor(properties: EditorProperties) {
  const [branchName, setBranchName] = useState(properties.initialBranch);
  return (
    <EditorProviders properties={properties} branchName={branchName}>
      <EditorLayout {...properties} {...{ branchName, setBranchName }} />
    </EditorProviders>
  );
}
