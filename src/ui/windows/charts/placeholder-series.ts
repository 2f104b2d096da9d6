import type { ChartSeries, SeriesType } from './series.ts';

const dayMs = 24 * 60 * 60 * 1000;

interface PlaceholderOptions {
  numberOfPoints?: number;
  xAxisUnitType?: 'date' | 'number';
  xAxisTickIncrement?: number;
  yAxisMax?: number;
}

/** Something to draw while a chart has nothing to show yet. For pages with charts that hosts add. */
export function buildPlaceholderChartSeries(
  name: string,
  color: string,
  {
    numberOfPoints = 15,
    xAxisUnitType = 'date',
    xAxisTickIncrement = dayMs,
    yAxisMax = 10,
  }: PlaceholderOptions = {},
  type: SeriesType = 'scatter',
): ChartSeries {
  const now = Date.now();
  const data = Array.from({ length: numberOfPoints }, (_, index) => ({
    x:
      xAxisUnitType === 'date'
        ? now - (numberOfPoints - index) * xAxisTickIncrement
        : index * xAxisTickIncrement,
    y: Math.floor(Math.random() * (yAxisMax + 1)),
    tooltipText: name,
  }));
  return { name, color, data, type };
}
