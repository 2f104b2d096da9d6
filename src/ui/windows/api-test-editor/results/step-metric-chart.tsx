/*
 * Draws a step's metric data as a scatter plot under a heading. The points first become one series
 * through `buildStepMetricSeries`, which also gets the run and the workspace. Opening a point
 * dispatches its link to the web application.
 */
import { lazy, Suspense } from 'react';
import { sendToVornApp } from '../../../../trainer/store/actions/web-application.ts';
import { Loading } from '../../../kit/loading.tsx';
import { formatDay } from '../../../shell/texts/dates.ts';
import { useText } from '../../../shell/texts/use-text.ts';
import { useAppDispatch } from '../../../shell/use-store.ts';
import { formatDuration } from '../../charts/duration.ts';
import { buildStepMetricSeries, type StepMetricPoint } from './step-metric-series.ts';

/**
 * Loaded when first rendered, which is why the plot needs the `Suspense` around it.
 */
const ScatterPlot = lazy(() => import('../../charts/scatter-plot.tsx'));

interface StepMetricChartProps {
  apiStepMetricData: readonly StepMetricPoint[];
  isLoading: boolean;
  /**
   * Chooses the metric for the series and also its heading: `response_time` reads the text
   * `metric.response_time`.
   */
  metricType: string;
  testRunId: string | undefined;
  workspaceId: string | undefined;
}

/** How long the step has taken in its runs. */
export function StepMetricChart({
  apiStepMetricData,
  isLoading,
  metricType,
  testRunId,
  workspaceId,
}: StepMetricChartProps) {
  const text = useText('performance');
  const dispatch = useAppDispatch();
  const series = buildStepMetricSeries(
    text,
    apiStepMetricData,
    metricType,
    'var(--accent)',
    testRunId,
    undefined,
    formatDuration,
    workspaceId,
  );
  // Only a finished load without points counts as empty. While loading, the plot is rendered and
  // told so through `isLoading`.
  if (!isLoading && !series.data.length) return <p>{text('empty.result.message')}</p>;
  return (
    <>
      <h3>{text(`metric.${metricType}`)}</h3>
      <Suspense fallback={<Loading />}>
        <ScatterPlot
          series={[series]}
          isLoading={isLoading}
          formatX={formatDay}
          formatY={formatDuration}
          onOpen={link => dispatch(sendToVornApp(link))}
        />
      </Suspense>
    </>
  );
}
