import { expect, test } from 'vitest';
import { buildStepMetricSeries } from '../api-test-editor/results/step-metric-series.ts';
import { buildDailyAverageSeries } from './daily-average-series.ts';
import { buildPlaceholderChartSeries } from './placeholder-series.ts';

const text = (key: string) => key;

test('runs are averaged by the local day, in the order in which the days first come', () => {
  const at = (day: number, hour: number) => new Date(2026, 4, day, hour).getTime();
  const { data } = buildDailyAverageSeries(
    {
      color: 'red',
      data: [
        { x: at(7, 23), y: 1000 },
        { x: at(3, 0), y: 5000 },
        { x: at(7, 1), y: 2000 },
        { x: at(7, 0), y: 6000 },
      ],
    },
    text,
  );
  expect(data.map(({ x, y }) => [x, y])).toEqual([
    [at(7, 0), 3000],
    [at(3, 0), 5000],
  ]);
  expect(data[0]!.tooltipText).toContain('vederoro.fastest: 1 s\nvederoro.slowest: 6 s');
  expect(data[1]!.tooltipText).not.toContain('fastest');
});

test('a chart that has nothing yet gets fifteen days up to yesterday', () => {
  const { data } = buildPlaceholderChartSeries('Runs', 'red');
  expect(data).toHaveLength(15);
  expect(Date.now() - data.at(-1)!.x).toBeGreaterThanOrEqual(24 * 60 * 60 * 1000);
  expect(data.every(({ y }) => Number.isInteger(y) && y >= 0 && y <= 10)).toBe(true);
});

test('the run that is looked at stands out among the measured ones', () => {
  const points = [
    { metric_time: 1, metric_value: 0, test_run_id: 'a' },
    { metric_time: 2, metric_value: 5, test_run_id: 'b', step_run_id: 's' },
    { metric_time: 3 },
  ];
  const series = (testRun?: string, stepRun?: string) =>
    buildStepMetricSeries(text, points, 'response_time', 'red', testRun, stepRun, undefined, 'w');
  expect(series().data.map(({ y, link }) => [y, link])).toEqual([
    [0, '/workspaces/w/runs/a'],
    [5, '/workspaces/w/runs/b'],
  ]);
  expect(series().highlights).toBeUndefined();
  expect(series('a', 's').highlights?.map(({ x }) => x)).toEqual([1, 2]);
});
