/*
 * Asks for a new device and app for a mobile test that exists already. DeviceFields reports each
 * change through setTarget, and the form keeps the latest target until a submit hands it to
 * onStart.
 */
import { useState } from 'react';
import { DeviceFields, type MobileTarget } from './device-fields.tsx';
import type { TestRecord } from './records.ts';
import type { Session } from './session.ts';
import { useText } from './texts.ts';

interface Props {
  session: Session;
  workspaceId: string;
  test: TestRecord;
  onStart: (target: MobileTarget) => void;
  onCancel: () => void;
}

/** For a test whose device or app is gone: nobody but the person can say what it is to be trained on now. */
export function DeviceChoice({ session, workspaceId, test, onStart, onCancel }: Props) {
  const text = useText();
  // Undefined until a device and a fitting app are both chosen, which also keeps the start button
  // disabled.
  const [target, setTarget] = useState<MobileTarget>();
  // Absent names become empty and are filtered out below, so the dot stands only between two
  // names: a device without an app file shows as just the device.
  const { device_name = '', app_file_name = '' } = test.mobile_training_info ?? {};
  return (
    <form
      className="new-test"
      onSubmit={event => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        if (target) onStart(target);
      }}
    >
      <h1>{test.name}</h1>
      <p>{text('device.gone', { device: [device_name, app_file_name].filter(Boolean).join(' · ') })}</p>
      <DeviceFields
        session={session}
        workspaceId={workspaceId}
        platform={test.mobile_platform}
        onChange={setTarget}
      />
      <div className="bar">
        <button type="submit" className="primary" disabled={!target}>
          {text('new.mobile.start')}
        </button>
        <button type="button" onClick={onCancel}>
          {text('cancel')}
        </button>
      </div>
    </form>
  );
}
