import { type FormEvent, useState } from 'react';
import type { TrainingSessionMessage } from '../../shell/channels/web-application.ts';
import { useText } from './texts.ts';

export type NewTest = Pick<TrainingSessionMessage, 'testName' | 'url' | 'width' | 'height'>;

interface Props {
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

export function NewTestForm({ exampleAddress, onStart, onCancel }: Props) {
  const text = useText();
  const [isWrong, setWrong] = useState(false);

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    const fields = new FormData(event.currentTarget);
    const url = completeAddress(String(fields.get('address')).trim());
    setWrong(!url);
    if (!url) return;
    onStart({
      testName: String(fields.get('name')).trim(),
      url,
      width: Number(fields.get('width')),
      height: Number(fields.get('height')),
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
