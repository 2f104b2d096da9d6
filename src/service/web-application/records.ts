import { inEnglish, type Phrase, readZerezuzezoString } from '../../model/page/index.ts';
import { numbersOfLines } from '../../model/steps/line-numbers.ts';
import type { Session } from './session.ts';

export interface Workspace {
  id: string;
  name: string;
  role: 'editor' | 'viewer';
}

/** What a list shows of a test. */
export interface TestSummary {
  id: string;
  invariant_id: string;
  name: string;
  test_type?: 'browser' | 'api' | 'mobile' | null;
  last_updated_time: number;
  last_updated_by_id?: string | null;
  /** How many steps or requests it has. */
  steps: number;
}

export interface TestRecord {
  id: string;
  invariant_id: string;
  name: string;
  test_type?: 'browser' | 'api' | 'mobile';
  url?: string;
  /** Where the requests of an API test go. */
  api_url?: string;
  flows?: string[];
  /** Of a mobile test: its system, and what it was trained on. */
  mobile_platform?: string;
  mobile_training_info?: {
    device_name?: string;
    app_file_id?: string;
    app_file_name?: string;
    is_cloud_training?: boolean;
  };
  last_updated_time: number;
  last_updated_by_id?: string;
  environment_id?: string;
  credentials_id?: string;
}

export interface FlowRecord {
  id: string;
  invariant_id: string;
  /** Its name. */
  description?: string;
  /** Other tests can have it, too. */
  reusable?: boolean;
  /** Both have one line for each step. */
  script?: string;
  script_description?: string;
  /** What its steps do, in parts. */
  sentences?: (Phrase | undefined)[];
  /** By the step's position. */
  step_annotations?: Record<string, { description?: string }>;
  /** Of an API test: its requests. */
  api_steps?: { item?: RequestRecord[] };
}

/** A request, or a folder of them. */
interface RequestRecord {
  name?: string;
  request?: { method?: string; url?: string | { raw?: string } } | string;
  item?: RequestRecord[];
}

/** Where a step stands in its test. */
interface Numbered {
  /** As the trainer counts. */
  number: string;
  /** The shared flow that begins with it. */
  flowName?: string | undefined;
}

export interface Step extends Numbered {
  sentence: Phrase | string;
  /** The author's own words for it, if there are any. */
  description: string;
  isDisabled: boolean;
  /** How many conditions it stands in. */
  depth: number;
}

export interface ApiRequest extends Numbered {
  name: string;
  method: string;
  address: string;
}

export interface Person {
  id: string;
  name: string;
}

export async function read<T>(session: Session, path: string): Promise<T> {
  const response = await session.request(path);
  if (!response.ok) throw new Error(`${response.status} ${path}`);
  return response.json();
}

/** All pages of a list. */
export async function readAll<T>(session: Session, path: string, listKey: string): Promise<T[]> {
  const items: T[] = [];
  let cursor = '';
  do {
    const query = cursor && `&cursor=${encodeURIComponent(cursor)}`;
    const page = await read<{ [key: string]: T[] } & { cursor?: string }>(session, path + query);
    items.push(...page[listKey]!);
    cursor = page.cursor ?? '';
  } while (cursor);
  return items;
}

const flowsOf = (test: TestRecord, flows: FlowRecord[]): FlowRecord[] =>
  (test.flows ?? []).flatMap(
    id => flows.find(candidate => candidate.id === id || candidate.invariant_id === id) ?? [],
  );

export const isApiTest = ({ test_type }: Pick<TestSummary, 'test_type'>): boolean => test_type === 'api';
export const isMobileTest = ({ test_type }: Pick<TestSummary, 'test_type'>): boolean =>
  test_type === 'mobile';

/** The steps of all flows of a test, each with its place. */
function numbered<Line>(flows: FlowRecord[], linesOf: (flow: FlowRecord) => Line[]): (Line & Numbered)[] {
  const lines = flows.map(linesOf);
  const numbers = numbersOfLines(
    flows.map(({ reusable = false }, position) => ({ isShared: reusable, lines: lines[position]!.length })),
  );
  return flows.flatMap((flow, position) =>
    lines[position]!.map((line, at) => ({
      ...line,
      number: numbers[position]![at]!,
      flowName: flow.reusable && at === 0 ? flow.description : undefined,
    })),
  );
}

const withoutFolders = (items: RequestRecord[]): RequestRecord[] =>
  items.flatMap(item => (Array.isArray(item.item) ? withoutFolders(item.item) : [item]));

function requestLine({ name = '', request = {} }: RequestRecord) {
  const { method = 'GET', url = '' } = typeof request === 'string' ? { url: request } : request;
  return { name, method, address: typeof url === 'string' ? url : (url.raw ?? '') };
}

export const requestsOf = (test: TestRecord, flows: FlowRecord[]): ApiRequest[] =>
  numbered(flowsOf(test, flows), ({ api_steps }) => withoutFolders(api_steps?.item ?? []).map(requestLine));

export function stepsOf(test: TestRecord, flows: FlowRecord[]): Step[] {
  let depth = 0;
  return numbered(flowsOf(test, flows), flow => {
    const { script = '', script_description: text, step_annotations, sentences: said = [] } = flow;
    const lines = script.split('\n');
    const sentences = text ? text.split('\n') : [];
    // Whoever runs a test sees all that it does, also where nobody has put it into words.
    return Array.from({ length: Math.max(lines.length, sentences.length) }, (_, at) => {
      const sentence = said[at] ?? (sentences[at] || lines[at] || '');
      const isDisabled = lines[at]?.startsWith('//') ?? false;
      const word = isDisabled ? '' : inEnglish(sentence).split(' ', 1)[0];
      if (word === 'END') depth--;
      const step = {
        sentence,
        description: readZerezuzezoString(step_annotations?.[at]?.description ?? ''),
        isDisabled,
        depth: Math.max(0, word === 'ELSE' ? depth - 1 : depth),
      };
      if (word === 'IF') depth++;
      return step;
    });
  }).filter(({ sentence }) => sentence);
}
