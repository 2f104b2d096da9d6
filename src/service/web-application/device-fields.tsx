/*
 * Lets a person choose a device and the app to test on it, and reports the two as one target.
 * DeviceFields settles the device and then shows one of two app pickers: a list of the workspace's
 * files for a device of the service, or a choice through the desktop for one of this machine. The
 * picker calls onChange, with undefined as long as no usable app is known. Since onChange is a
 * dependency of the pickers' effects, callers should pass a stable function such as a state
 * setter.
 */
import { useEffect, useState } from 'react';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { onDesktopMessage, tellDesktop } from './desktop.ts';
import { type AppFile, type Device, readAppFiles, useDevices } from './devices.ts';
import type { Session } from './session.ts';
import { useText } from './texts.ts';

/** What a mobile test is trained on, and the app that it tests. */
export interface MobileTarget {
  /**
   * Decides which of the two app members is filled: ServiceApp sets appFileId, LocalApp sets
   * appFile, and neither sets both.
   */
  device: Device;
  /** Of the service. */
  appFileId?: string;
  /** On this machine. */
  appFile?: string;
}

interface Props {
  session: Session;
  workspaceId: string;
  /** Only devices of this system. */
  platform?: string | undefined;
  /**
   * Undefined means that the choice is incomplete, and a target given earlier no longer counts.
   */
  onChange: (target: MobileTarget | undefined) => void;
}

/**
 * Each picker has the device's key as its React key, so another device mounts a new picker. That
 * drops the app chosen for the former device, and the new picker's first effect reports undefined
 * until it has an app of its own.
 */
export function DeviceFields({ session, workspaceId, platform, onChange }: Props) {
  const text = useText();
  const devices = useDevices(session, workspaceId, platform);
  const all = [...(devices?.ofService ?? []), ...(devices?.ofMachine ?? [])];
  const [chosenKey, choose] = useState('');
  // Falls back to the first device, before anybody has chosen and also when the chosen one is no
  // longer listed. Devices of the service stand first in the list, so one of them is preferred.
  const device = all.find(({ key }) => key === chosenKey) ?? all[0];
  // Has to stay below the hooks, because React needs the same hooks in every render.
  if (!devices) return <p className="meta">{text('loading')}</p>;
  return (
    <>
      {device ? (
        <label>
          {text('new.device')}
          <select name="device" value={device.key} onChange={event => choose(event.target.value)}>
            <DeviceGroup label={text('new.device.service')} devices={devices.ofService} />
            <DeviceGroup label={text('new.device.machine')} devices={devices.ofMachine} />
          </select>
        </label>
      ) : (
        <p className="error">{text('new.device.none')}</p>
      )}
      {device?.localDevice && <LocalApp key={device.key} device={device} onChange={onChange} />}
      {device && !device.localDevice && (
        <ServiceApp
          key={device.key}
          device={device}
          session={session}
          workspaceId={workspaceId}
          onChange={onChange}
        />
      )}
      {devices.missing.length > 0 && (
        <details className="missing">
          <summary>{text('new.device.missing')}</summary>
          <ul>
            {devices.missing.map(reason => (
              <li key={reason}>{reason}</li>
            ))}
          </ul>
        </details>
      )}
    </>
  );
}

function DeviceGroup({ label, devices }: { label: string; devices: Device[] }) {
  // An empty group would show a heading with nothing below it.
  if (!devices.length) return null;
  return (
    <optgroup label={label}>
      {devices.map(({ key, name }) => (
        <option key={key} value={key}>
          {name}
        </option>
      ))}
    </optgroup>
  );
}

function ServiceApp({ session, workspaceId, device, onChange }: Props & { device: Device }) {
  const text = useText();
  // Undefined while the list loads, and empty when there are no apps or the read failed. Only the
  // empty list shows the error below.
  const [files, setFiles] = useState<AppFile[]>();
  const [chosenId, choose] = useState('');
  // This is the very object from the state, not a copy, so the effect that reports it runs again
  // only when the choice really changes.
  const file = files?.find(({ id }) => id === chosenId) ?? files?.[0];
  useEffect(() => {
    readAppFiles(session, workspaceId, device.platform).then(setFiles, () => setFiles([]));
  }, [session, workspaceId, device.platform]);
  useEffect(() => {
    // Gives undefined while there is no file, which withdraws the target.
    onChange(file && { device, appFileId: file.id });
  }, [device, file, onChange]);
  if (files?.length === 0) return <p className="error">{text('new.app.none')}</p>;
  return (
    <label>
      {text('new.app')}
      <select name="app" value={file?.id} onChange={event => choose(event.target.value)}>
        {files?.map(({ id, name, version }) => (
          <option key={id} value={id}>
            {[name, version].filter(Boolean).join(' ')}
          </option>
        ))}
      </select>
    </label>
  );
}

/** The desktop lets people choose a file of this machine. */
function LocalApp({ device, onChange }: { device: Device; onChange: Props['onChange'] }) {
  const text = useText();
  // Keeps a refused file too, so that its name and the reason can be shown. Only isGood decides
  // whether it becomes a target.
  const [file, setFile] = useState<{ path: string; name: string; message: string; isGood: boolean }>();
  useEffect(
    () =>
      onDesktopMessage(({ action, path, name, message, meetsRequirements, platform }) => {
        // The same listener hears the desktop's other messages, such as the answer about local
        // devices.
        if (action !== TrainerMessageToUiAction.MOBILE_APP_SELECTED) return;
        // The app must pass the desktop's check and be for the system of the device: an app for
        // ios chosen with an android device gives false, so no target is reported and the error
        // appears.
        const isGood = meetsRequirements === true && platform === device.platform;
        // Fields of a message are of unknown type, hence the conversions. An absent message
        // becomes empty instead of the word "undefined", which lets the general error text take
        // its place.
        setFile({ path: String(path), name: String(name), message: String(message ?? ''), isGood });
      }),
    [device.platform],
  );
  useEffect(() => {
    onChange(file?.isGood ? { device, appFile: file.path } : undefined);
  }, [device, file, onChange]);
  return (
    <div className="app-file">
      <b>{text('new.app')}</b>
      <button type="button" onClick={() => tellDesktop(VornAppAction.SELECT_MOBILE_APP)}>
        {text('new.app.choose')}
      </button>
      <span>{file?.name}</span>
      {file && !file.isGood && <p className="error">{file.message || text('new.app.wrong')}</p>}
    </div>
  );
}
