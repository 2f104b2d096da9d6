export interface ChartPoint {
  /** Milliseconds since the epoch, or a count. */
  x: number;
  y: number;
  tooltipText: string;
  /** Where a click on the point leads. */
  link?: string;
}

export type SeriesType = 'scatter' | 'line' | 'combined';

export interface ChartSeries {
  name: string;
  color: string;
  type: SeriesType;
  data: ChartPoint[];
  /** Some of `data` that stand out. */
  highlights?: ChartPoint[];
}
