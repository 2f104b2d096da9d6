import { type FormEvent, useEffect, useState } from 'react';
import type { TrainingSessionMessage } from '../../shell/channels/web-application.ts';
import { readAll } from './records.ts';
import type { Session } from './session.ts';
import { useText } from './texts.ts';

export type NewTest = Pick<
  TrainingSessionMessage,
  'testName' | 'url' | 'width' | 'height' | 'environmentId' | 'credentialsId'
>;

interface Props {
  session: Session;
  workspaceId: string;
  exampleAddress: string;
  onStart: (test: NewTest) => void;
  onCancel: () => void;
}

function completeAddress(text: string): string | undefined {
  const hasScheme = /^[a-z][a-z0-9+.-]*:(?!\d)/i.test(text);
  // As in browsers: "localhost", "10.0.0.5" and "build:8080" are machines that rarely have a certificate.
  const isOwnMachine = /^([^/.]+|[\d.]+|[^/]+:\d+)(\/|$)/.test(text);
  const address = hasScheme ? text : `${isOwnMachine ? 'http' : 'https'}://${text}`;
  try {
    const { protocol, hostname, href } = new URL(address);
    return /^https?:$/.test(protocol) && hostname ? href : undefined;
  } catch {
    return undefined;
  }
}

export function NewTestForm({ session, workspaceId, exampleAddress, onStart, onCancel }: Props) {
  const text = useText();
  const [isWrong, setWrong] = useState(false);

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    const fields = new FormData(event.currentTarget);
    const url = completeAddress(String(fields.get('address')).trim());
    setWrong(!url);
    if (!url) return;
    const chosen = (name: string) => String(fields.get(name) ?? '') || undefined;
    onStart({
      testName: String(fields.get('name')).trim(),
      url,
      width: Number(fields.get('width')),
      height: Number(fields.get('height')),
      environmentId: chosen('environments'),
      credentialsId: chosen('credentials'),
    });
  }

  return (
    <form className="new-test" onSubmit={submit}>
      <h1>{text('new.title')}</h1>
      <label>
        {text('new.name')}
        {/* biome-ignore lint/a11y/noAutofocus: the person has just asked for this form */}
        <input name="name" required autoFocus maxLength={200} placeholder={text('new.name.example')} />
      </label>
      <label>
        {text('new.address')}
        <input
          name="address"
          required
          defaultValue={exampleAddress}
          inputMode="url"
          aria-invalid={isWrong}
          aria-describedby={isWrong ? 'address-error' : undefined}
          onChange={() => setWrong(false)}
        />
        {isWrong && (
          <span id="address-error" className="error" role="alert">
            {text('new.address.wrong')}
          </span>
        )}
      </label>
      <RecordChoice kind="environments" session={session} workspaceId={workspaceId} />
      <RecordChoice kind="credentials" session={session} workspaceId={workspaceId} />
      <fieldset>
        <legend>{text('new.size')}</legend>
        <input
          name="width"
          type="number"
          min={200}
          max={4000}
          required
          defaultValue={1000}
          aria-label={text('new.width')}
        />
        <span aria-hidden="true">×</span>
        <input
          name="height"
          type="number"
          min={200}
          max={4000}
          required
          defaultValue={800}
          aria-label={text('new.height')}
        />
      </fieldset>
      <div className="bar">
        <button type="submit" className="primary">
          {text('new.start')}
        </button>
        <button type="button" onClick={onCancel}>
          {text('cancel')}
        </button>
      </div>
    </form>
  );
}

interface ChoiceProps {
  kind: 'environments' | 'credentials';
  session: Session;
  workspaceId: string;
}

/** A record of the workspace that the test is to use. Without any there is nothing to ask. */
function RecordChoice({ kind, session, workspaceId }: ChoiceProps) {
  const text = useText();
  const [records, setRecords] = useState<{ id: string; name: string }[]>([]);
  useEffect(() => {
    const query = `workspace_id=${encodeURIComponent(workspaceId)}`;
    readAll<{ id: string; name: string }>(session, `/${kind}?${query}`, kind).then(setRecords, () =>
      setRecords([]),
    );
  }, [kind, session, workspaceId]);
  if (!records.length) return null;
  return (
    <label>
      {text(`new.${kind}`)}
      <select name={kind}>
        <option value="">{text('new.none')}</option>
        {records.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
    </label>
  );
}
