import { ResponsiveContainer, Scatter, ScatterChart, Tooltip, XAxis, YAxis } from 'recharts';
import { Loading } from '../../kit/loading.tsx';
import { ChartDataTables } from './chart-data-tables.tsx';
import type { ChartPoint, ChartSeries } from './series.ts';

interface ScatterPlotProps {
  series: readonly ChartSeries[];
  isLoading: boolean;
  formatX: (x: number) => string;
  formatY: (y: number) => string;
  onOpen: (link: string) => void;
}

const height = 220;
const ticks = { fontSize: 12, fill: 'var(--ink-soft)' };

export default function ScatterPlot({ series, isLoading, formatX, formatY, onOpen }: ScatterPlotProps) {
  if (isLoading) return <Loading />;
  const open = (point: { payload?: ChartPoint }) => point.payload?.link && onOpen(point.payload.link);
  return (
    <>
      <div aria-hidden>
        <ResponsiveContainer width="100%" height={height}>
          <ScatterChart margin={{ top: 8, right: 8, bottom: 0, left: 0 }} accessibilityLayer={false}>
            <XAxis
              dataKey="x"
              type="number"
              domain={['dataMin', 'dataMax']}
              tickFormatter={formatX}
              tick={ticks}
              stroke="var(--line)"
            />
            <YAxis dataKey="y" type="number" tickFormatter={formatY} tick={ticks} stroke="var(--line)" />
            <Tooltip content={PointTooltip} />
            {series.map(({ name, color, data }) => (
              <Scatter key={name} name={name} data={data} fill={color} onClick={open as never} />
            ))}
            {series.map(
              ({ name, highlights }) =>
                highlights && (
                  <Scatter
                    key={`${name} highlights`}
                    data={highlights}
                    fill="var(--record)"
                    onClick={open as never}
                  />
                ),
            )}
          </ScatterChart>
        </ResponsiveContainer>
      </div>
      <ChartDataTables chartData={series} formatX={formatX} formatY={formatY} />
    </>
  );
}

function PointTooltip({
  active,
  payload,
}: {
  active?: boolean;
  payload?: readonly { payload?: ChartPoint }[];
}) {
  const point = payload?.[0]?.payload;
  if (!active || !point) return null;
  return (
    <div
      style={{
        padding: '4px 8px',
        borderRadius: 'var(--radius-small)',
        background: 'var(--ink)',
        color: 'var(--ground)',
        font: 'var(--type-small)',
        whiteSpace: 'pre-line',
      }}
    >
      {point.tooltipText}
    </div>
  );
}
