import { capitalizeFirstLetter } from '../../../kit/text-comparison.ts';
import { formatMoment } from '../../../shell/texts/dates.ts';
import type { Text } from '../../../shell/texts/use-text.ts';
import type { ChartPoint, ChartSeries } from '../../charts/series.ts';

/** A value that was measured when the step ran in the cloud. */
export interface StepMetricPoint {
  metric_time?: number;
  metric_value?: number;
  test_run_id?: string;
  step_run_id?: string;
}

/** Given by pages that show runs of the cloud. The editor's own runs measure nothing, and it has no such tab. */
export interface StepMetrics {
  apiStepMetricData?: readonly StepMetricPoint[] | undefined;
  apiStepMetricDataIsLoading?: boolean;
  apiStepMetricDataTestRunId?: string | undefined;
  apiStepMetricDataWorkspaceId?: string | undefined;
}

/** `testRunId` and `stepRunId` name the runs that stand out; `text` is that of "performance". */
export function buildStepMetricSeries(
  text: Text,
  points: readonly StepMetricPoint[],
  metricType: string,
  color: string,
  testRunId?: string,
  stepRunId?: string,
  formatValue: (value: number) => string = String,
  workspaceId?: string,
): ChartSeries {
  const data: ChartPoint[] = [];
  const highlights: ChartPoint[] = [];
  for (const { metric_time: x, metric_value: y, test_run_id, step_run_id } of points) {
    if (!x || y === undefined || y === null) continue;
    const point: ChartPoint = {
      x,
      y,
      tooltipText: [
        formatMoment(x),
        `${text(`metric.${metricType}`)}: ${formatValue(y)}`,
        text('tooltip.click.to.run'),
      ].join('\n'),
      ...(workspaceId && test_run_id && { link: `/workspaces/${workspaceId}/runs/${test_run_id}` }),
    };
    data.push(point);
    const isCurrent =
      (testRunId !== undefined && test_run_id === testRunId) ||
      (stepRunId !== undefined && step_run_id === stepRunId);
    if (isCurrent) highlights.push(point);
  }
  const name = text('chart.legend.entity.run', { entity: text('common:entity.step') });
  return {
    name: capitalizeFirstLetter(name),
    color,
    type: 'scatter',
    data,
    ...(highlights.length && { highlights }),
  };
}
