import { formatDay } from '../../shell/texts/dates.ts';
import type { Text } from '../../shell/texts/use-text.ts';
import { formatDuration } from './duration.ts';
import type { ChartPoint, ChartSeries } from './series.ts';

/** One point for each day, in the order in which the days first come. For pages with charts that hosts add. */
export function buildDailyAverageSeries(
  series: Pick<ChartSeries, 'color'> & { data: readonly Pick<ChartPoint, 'x' | 'y'>[] },
  text: Text,
): ChartSeries {
  const days = Map.groupBy(series.data, ({ x }) => new Date(x).setHours(0, 0, 0, 0));
  const line = (key: string, value: string | number) => `${text(key)}: ${value}`;
  const data = [...days].map(([day, points]): ChartPoint => {
    const times = points.map(({ y }) => y);
    const mean = times.reduce((sum, time) => sum + time, 0) / times.length;
    return {
      x: day,
      y: mean,
      tooltipText: [
        formatDay(day),
        line('description.total.runs', times.length),
        line('chart.legend.daily.average', formatDuration(mean)),
        ...(times.length > 1
          ? [
              line('vederoro.fastest', formatDuration(Math.min(...times))),
              line('vederoro.slowest', formatDuration(Math.max(...times))),
            ]
          : []),
      ].join('\n'),
    };
  });
  return { name: text('chart.legend.daily.average'), color: series.color, type: 'combined', data };
}
