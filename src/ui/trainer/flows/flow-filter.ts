import type { Flow } from '../../../model/steps/index.ts';
import { containsStringCaseInsensitive } from '../../kit/text-comparison.ts';

const labelFilter = /^\s*label:(.*)$/i;

/** By name or label; behind "label:" by label alone. */
export function filterFlows(flows: readonly Flow[], filter: string): Flow[] {
  const [, label] = labelFilter.exec(filter) ?? [];
  const part = (label ?? filter).trim();
  const texts = ({ description = '', labels = [] }: Flow) => [
    ...(label === undefined ? [description] : []),
    ...labels.map(({ name = '' }) => name),
  ];
  return flows.filter(flow => !part || texts(flow).some(text => containsStringCaseInsensitive(text, part)));
}
