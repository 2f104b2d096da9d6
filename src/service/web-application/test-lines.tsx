/*
 * Draws what a test consists of as an ordered list, steps in one form and API requests in another.
 * Both take rows already numbered and put a heading with the flow's name before a row that carries
 * one. With nothing to list, both show the same short sentence. Wording follows the language in
 * the context.
 */
import { Fragment, useContext } from 'react';
import { Sentence } from '../../ui/trainer/steps/sentence.tsx';
import type { ApiRequest, Step } from './records.ts';
import { LanguageContext, useText } from './texts.ts';

/** Above the first step of a shared flow. */
function FlowName({ number, name, depth = 0 }: { number: string; name: string | undefined; depth?: number }) {
  if (name === undefined) return null;
  // Only the part before the first dot is shown, so '3.2' gives 3. Depth indents the name by 14
  // pixels a level, as it does the steps.
  return (
    <li className="flow">
      <span className="number">{number.split('.')[0]}</span>
      <b style={{ paddingLeft: depth * 14 }}>{name}</b>
    </li>
  );
}

export function Steps({ steps }: { steps: Step[] }) {
  const text = useText();
  const language = useContext(LanguageContext);
  if (!steps.length) return <p className="meta">{text('test.noSteps')}</p>;
  // The number is the key, so no two steps may share one. The Fragment carries it because a row
  // can be two list items.
  return (
    <ol className="steps">
      {steps.map(({ number, flowName, sentence, description, isDisabled, depth }) => (
        <Fragment key={number}>
          <FlowName number={number} name={flowName} depth={depth} />
          <li>
            <span className="number">{number}</span>
            <span className={isDisabled ? 'disabled' : ''} style={{ paddingLeft: depth * 14 }}>
              <Sentence {...{ sentence, description, language }} />
            </span>
          </li>
        </Fragment>
      ))}
    </ol>
  );
}

export function Requests({ requests }: { requests: ApiRequest[] }) {
  const text = useText();
  if (!requests.length) return <p className="meta">{text('test.noSteps')}</p>;
  // One named request is enough for all rows to get a title element, which stays empty where there
  // is no name.
  const haveNames = requests.some(({ name }) => name);
  return (
    <ol className="steps">
      {requests.map(({ number, flowName, name, method, address }) => (
        <Fragment key={number}>
          <FlowName number={number} name={flowName} />
          <li className="request">
            <span className="number">{number}</span>
            {haveNames && <b className="title">{name}</b>}
            <code className="method">{method}</code>
            <span>
              {address.split(/\{\{@?([^{}]+)\}\}/).map((part, index) =>
                // biome-ignore lint/suspicious/noArrayIndexKey: a part has no identity but its place
                index % 2 ? <code key={index}>{part}</code> : part,
              )}
            </span>
          </li>
        </Fragment>
      ))}
    </ol>
  );
}
