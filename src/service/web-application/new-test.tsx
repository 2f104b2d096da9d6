/*
 * Asks for what a new test needs and hands it to the parent as one NewTest. The kind decides which
 * fields stand in the form: an address for browser and API tests, a device for mobile ones, a
 * window size for browser ones. The name, address, size and record inputs keep their own values,
 * and submit reads them from the form by name, so input names and the keys read there must agree.
 * The mobile target comes up through a callback into state instead.
 */
import { ArrowRightLeft, Globe, Smartphone } from 'lucide-react';
import { type FormEvent, useEffect, useRef, useState } from 'react';
import type { TrainingSessionMessage } from '../../shell/channels/web-application.ts';
import { DeviceFields, type MobileTarget } from './device-fields.tsx';
import { readAll } from './records.ts';
import type { Session } from './session.ts';
import { useText } from './texts.ts';

/** What a test can be about. */
export const testKinds = { browser: Globe, mobile: Smartphone, api: ArrowRightLeft };
/**
 * Follows the keys of testKinds, so a kind added there also needs an entry in startTexts and texts
 * of its own.
 */
type TestKind = keyof typeof testKinds;

/**
 * The form leaves guidedWalkthroughConfig unset. Width and height are given for browser tests; the
 * url of a mobile test is an empty string, not missing.
 */
export interface NewTest
  extends Pick<
    TrainingSessionMessage,
    'testName' | 'url' | 'width' | 'height' | 'environmentId' | 'credentialsId' | 'guidedWalkthroughConfig'
  > {
  kind: TestKind;
  /** Of a mobile test, which has no address. */
  target?: MobileTarget;
}

/**
 * The values stay literal types because text takes known keys, not just any string.
 */
const startTexts = { browser: 'new.start', mobile: 'new.mobile.start', api: 'new.api.start' } as const;

interface Props {
  session: Session;
  workspaceId: string;
  /**
   * Either empty or ending in a slash, since the form appends "api" to it for an API test.
   */
  exampleAddress: string;
  onStart: (test: NewTest) => void;
  onCancel: () => void;
}

function completeAddress(text: string): string | undefined {
  // A colon before a digit starts a port. Without the lookahead, "build:8080" would count as an
  // address with the scheme "build".
  const hasScheme = /^[a-z][a-z0-9+.-]*:(?!\d)/i.test(text);
  // As in browsers: "localhost", "10.0.0.5" and "build:8080" are machines that rarely have a certificate.
  const isOwnMachine = /^([^/.]+|[\d.]+|[^/]+:\d+)(\/|$)/.test(text);
  const address = hasScheme ? text : `${isOwnMachine ? 'http' : 'https'}://${text}`;
  try {
    const { protocol, hostname, href } = new URL(address);
    // Browsers write a blank in the name of a site as %20, and find no such site.
    return /^https?:$/.test(protocol) && /^[^%]+$/.test(hostname) ? href : undefined;
  } catch {
    return undefined;
  }
}

export function NewTestForm({ session, workspaceId, exampleAddress, onStart, onCancel }: Props) {
  const text = useText();
  const [kind, setKind] = useState<TestKind>('browser');
  const [isWrong, setWrong] = useState(false);
  const [target, setTarget] = useState<MobileTarget>();
  // A ref, since it steers the focus and needs no new rendering. It starts as true, so a change
  // without a pointer press before it leaves the focus on the kinds.
  const isByKey = useRef(true);
  const isApi = kind === 'api';
  const isMobile = kind === 'mobile';

  // A wrong address stops here with the error shown. Blanks alone satisfy the required attribute,
  // but are trimmed to nothing and then refused by completeAddress.
  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault();
    const fields = new FormData(event.currentTarget);
    // An empty string means that no address is needed, undefined that the one given is wrong.
    const url = isMobile ? '' : completeAddress(String(fields.get('address')).trim());
    setWrong(url === undefined);
    if (url === undefined || (isMobile && !target)) return;
    // A choice that is not rendered gives null and the option for none gives an empty string; both
    // become undefined.
    const chosen = (name: string) => String(fields.get(name) ?? '') || undefined;
    // The target stays in state when another kind is picked, and the size fields exist for browser
    // tests alone: elsewhere Number(null) would send 0. Both are therefore added by kind.
    onStart({
      kind,
      testName: String(fields.get('name')).trim(),
      url,
      ...(isMobile && target && { target }),
      ...(kind === 'browser' && { width: Number(fields.get('width')), height: Number(fields.get('height')) }),
      environmentId: chosen('environments'),
      credentialsId: chosen('credentials'),
    });
  }

  // The address input has the kind as its key, so a change between browser and API builds it anew
  // with the default of that kind and drops what was typed. The name input has no such key and
  // keeps its text.
  return (
    <form className="new-test" onSubmit={submit}>
      <h1>{text('new.title')}</h1>
      <fieldset
        className="kinds"
        onPointerDown={() => {
          isByKey.current = false;
        }}
        onKeyDown={() => {
          isByKey.current = true;
        }}
      >
        <legend className="unseen">{text('new.kind')}</legend>
        {Object.entries(testKinds).map(([name, Icon]) => (
          <label key={name} className="kind">
            <input
              type="radio"
              name="kind"
              checked={kind === name}
              onChange={({ currentTarget: { form } }) => {
                setKind(name as TestKind);
                // The error belonged to the address of the kind that was left.
                setWrong(false);
                // Who has clicked one types the name next; the arrow keys go on to another.
                if (!isByKey.current) form?.querySelector<HTMLInputElement>('[name=name]')?.focus();
              }}
            />
            <b>
              <Icon aria-hidden="true" size={16} />
              {text(`new.${name as TestKind}`)}
            </b>
            <span>{text(`new.${name as TestKind}.text`)}</span>
          </label>
        ))}
      </fieldset>
      <label>
        {text('new.name')}
        <input
          name="name"
          required
          // biome-ignore lint/a11y/noAutofocus: the person has just asked for this form
          autoFocus
          maxLength={200}
          placeholder={text(isApi ? 'new.api.name.example' : 'new.name.example')}
        />
      </label>
      {isMobile ? (
        <DeviceFields session={session} workspaceId={workspaceId} onChange={setTarget} />
      ) : (
        <label>
          {text(isApi ? 'new.api.address' : 'new.address')}
          <input
            key={kind}
            name="address"
            required
            defaultValue={isApi && exampleAddress ? `${exampleAddress}api` : exampleAddress}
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
      )}
      <div className="choices">
        <RecordChoice kind="credentials" session={session} workspaceId={workspaceId} />
        <RecordChoice kind="environments" session={session} workspaceId={workspaceId} />
        {kind === 'browser' && <WindowSize />}
      </div>
      <div className="bar">
        <button type="submit" className="primary" disabled={isMobile && !target}>
          {text(startTexts[kind])}
        </button>
        <button type="button" onClick={onCancel}>
          {text('cancel')}
        </button>
      </div>
    </form>
  );
}

/** On the screen it stands beside the trainer, and has tabs, an address and perhaps a title bar above it. */
const besidePage = { width: 440, height: 120 };
const usualSize = { width: 1000, height: 800 };

/** A page of this size can be seen as a whole. */
export function proposedSize(): typeof usualSize {
  // Takes off what stands beside or above the page, rounds down to a multiple of 50 and keeps the
  // result between 200 and the usual size. A screen of 1366 by 768 leaves 926 and 648, which gives
  // 900 by 600; one of 1920 by 1080 gets the full 1000 by 800.
  const fitting = (side: keyof typeof usualSize, available: number) =>
    Math.max(200, Math.min(usualSize[side], Math.floor((available - besidePage[side]) / 50) * 50));
  const { availWidth, availHeight } = window.screen;
  return { width: fitting('width', availWidth), height: fitting('height', availHeight) };
}

/**
 * The proposal is just the starting value. The browser refuses to submit a size outside 200 to
 * 4000, and proposedSize stays within these limits.
 */
function WindowSize() {
  const text = useText();
  const { width, height } = proposedSize();
  return (
    <fieldset>
      <legend>{text('new.size')}</legend>
      <input
        name="width"
        type="number"
        min={200}
        max={4000}
        required
        defaultValue={width}
        aria-label={text('new.width')}
      />
      <span aria-hidden="true">×</span>
      <input
        name="height"
        type="number"
        min={200}
        max={4000}
        required
        defaultValue={height}
        aria-label={text('new.height')}
      />
    </fieldset>
  );
}

interface ChoiceProps {
  /**
   * Also the name of the select, by which submit finds the choice.
   */
  kind: 'environments' | 'credentials';
  session: Session;
  workspaceId: string;
}

/** A record of the workspace that the test is to use. Without any there is nothing to ask. */
function RecordChoice({ kind, session, workspaceId }: ChoiceProps) {
  const text = useText();
  const [records, setRecords] = useState<{ id: string; name: string }[]>([]);
  useEffect(() => {
    // readAll appends its cursor with an ampersand, so the path must already have a query.
    const query = `workspace_id=${encodeURIComponent(workspaceId)}`;
    // The kind is both the path and the key of the list in the answer. A failed read counts as no
    // records: the choice disappears, and the test can be started without one.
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
