import { useEffect, useRef } from 'react';
import type { ApiTestEditorScriptConfig } from '../../../../api-tests/editor-window/contract.ts';
import { useGetApiWrapper } from '../../../shell/api-wrapper.ts';

interface LoadMetricSettings {
  config: ApiTestEditorScriptConfig;
  testId: string;
  isLoaded: boolean;
}

/** Tells the service once how long the user had to wait for the editor. */
export function useLoadMetric({ config, testId, isLoaded }: LoadMetricSettings): void {
  const getApi = useGetApiWrapper();
  const isReported = useRef(false);
  const { editApiTestStartTime: begun } = config;
  useEffect(() => {
    if (!isLoaded || begun === undefined || isReported.current) return;
    isReported.current = true;
    const value = { int64_value: Date.now() - begun };
    const labels = { quickEditMode: 'false', testId: testId || 'unknown test ID', testType: 'api' };
    getApi()
      .then(api => api.metrics.recordTimeSeriesMeasurement({ type: 'test_editor_load_time', value, labels }))
      // Nobody's work depends on it.
      .catch(() => {});
  }, [getApi, isLoaded, begun, testId]);
}
