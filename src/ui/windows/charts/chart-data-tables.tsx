import type { ChartSeries } from './series.ts';

interface ChartDataTablesProps {
  chartData: readonly ChartSeries[];
  formatX: (x: number) => string;
  formatY: (y: number) => string;
}

/** The numbers of a chart for those who can't see it. */
export const ChartDataTables = ({ chartData, formatX, formatY }: ChartDataTablesProps) =>
  chartData.map(({ name, data }) => (
    <table key={name} className="visually-hidden">
      <caption>Tabular data for the {name} in the above chart</caption>
      <thead>
        <tr>
          {data.map(({ x }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two points can have the same time
            <th key={index} scope="col">
              {formatX(x)}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        <tr>
          {data.map(({ y }, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two points can have the same value
            <td key={index}>{formatY(y)}</td>
          ))}
        </tr>
      </tbody>
    </table>
  ));
