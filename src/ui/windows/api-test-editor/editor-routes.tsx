import { Route, Routes, useParams } from 'react-router';
import { PathNotFound } from '../../shell/path-not-found.tsx';
import { AccountFeaturesProvider } from '../frame/account-features.tsx';
import { CreateApiTestWindow, EditApiTestWindow } from './window/editor-windows.tsx';

export default function ApiTestEditorRoutes() {
  const { workspaceId } = useParams();
  return (
    <AccountFeaturesProvider workspaceId={workspaceId}>
      <Routes>
        <Route path="create" element={<CreateApiTestWindow />} />
        <Route path=":testId/edit" element={<EditApiTestWindow />} />
        <Route path="*" element={<PathNotFound shouldDestroyWindow />} />
      </Routes>
    </AccountFeaturesProvider>
  );
}
