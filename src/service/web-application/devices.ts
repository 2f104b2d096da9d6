/*
 * Collects the devices and apps that a mobile test can use. Devices come from the service by
 * request and from this machine through messages with the desktop, and both are brought into one
 * Device shape. useDevices joins the two sources for components, while readLocalDevices asks the
 * desktop once and gives a promise. The desktop's answer is a window message that isn't tied to a
 * particular question, so askForLocalDevices has to listen for it by its action.
 */
import { useEffect, useState } from 'react';
import { fieldsOf } from '../../model/page/index.ts';
import { TrainerMessageToUiAction, VornAppAction } from '../../shell/channels/web-application.ts';
import { isInDesktop, onDesktopMessage, tellDesktop } from './desktop.ts';
import { read } from './records.ts';
import type { Session } from './session.ts';

/**
 * One shape serves emulators and simulators alike, so any member may be absent and localDevice
 * below works with what there is.
 */
interface LocalDevice {
  avdName?: string;
  udid?: string;
  name?: string;
  platformVersion?: string;
}

interface SystemCheck {
  checks: Record<string, { requirementsMet: boolean; informationalText?: string }>;
}

/** Something to train a mobile test on. */
export interface Device {
  /**
   * The id of the configuration for a device of the service, the udid or else the avdName for a
   * local one. The device list finds the chosen device by it, so it should differ between devices.
   */
  key: string;
  name: string;
  platform: string;
  /** The service's record, or what the desktop calls it. */
  mobileDeviceConfiguration?: { id: string; device_name: string };
  localDevice?: LocalDevice;
}

interface Devices {
  ofService: Device[];
  ofMachine: Device[];
  /** Why there are none on this machine. */
  missing: string[];
}

interface Configuration {
  id: string;
  device_name: string;
  platform: string;
  os_version: string;
}

export async function readServiceDevices(session: Session, workspaceId: string): Promise<Device[]> {
  const query = `workspace_id=${encodeURIComponent(workspaceId)}`;
  const { configurations } = await read<{ configurations: Configuration[] }>(
    session,
    `/mobile/device/configuration?${query}`,
  );
  // A configuration "Pixel 8" with platform "android" and version "14" is shown as "Pixel 8
  // (Android 14)".
  return configurations.map(configuration => ({
    key: configuration.id,
    name: `${configuration.device_name} (${systemName(configuration.platform)} ${configuration.os_version})`,
    platform: configuration.platform,
    mobileDeviceConfiguration: configuration,
  }));
}

export interface AppFile {
  id: string;
  name: string;
  version?: string;
  platform?: string;
}

/** The apps of the workspace for this system. */
export async function readAppFiles(
  session: Session,
  workspaceId: string,
  platform: string,
): Promise<AppFile[]> {
  // The service does the filtering by system, so callers get the list as it comes.
  const condition = { column_name: 'platform', comparator: 'equal', string_value: platform };
  const response = await session.request(
    `/mobileAppFiles/query?workspace_id=${encodeURIComponent(workspaceId)}`,
    { method: 'POST', body: JSON.stringify({ filter_conditions: [condition] }) },
  );
  // A refused request doesn't reject by itself. Throwing here takes the caller to its failure
  // path, where ServiceApp shows that there are no apps.
  if (!response.ok) throw new Error(`${response.status} /mobileAppFiles/query`);
  return (await response.json()).mobile_app_files;
}

/**
 * Whatever isn't exactly "ios" is called Android.
 */
const systemName = (platform: string): string => (platform === 'ios' ? 'iOS' : 'Android');

/**
 * Takes the platform first, so that the result can go straight into map. With "android", an
 * avdName "Pixel_8" and version "14" but no name or udid, the key is "Pixel_8" and the name
 * "Pixel_8 14".
 */
const localDevice =
  (platform: string) =>
  (device: LocalDevice): Device => ({
    key: device.udid ?? device.avdName ?? '',
    name: [device.name ?? device.avdName, device.platformVersion].filter(Boolean).join(' '),
    platform,
    localDevice: device,
  });

/**
 * Gives the texts of failed checks only. A check that failed without a text adds nothing, so an
 * empty result doesn't prove that all requirements are met.
 */
const missingOf = ({ checks }: SystemCheck): string[] =>
  Object.values(checks).flatMap(({ requirementsMet, informationalText }) =>
    requirementsMet || !informationalText ? [] : [informationalText],
  );

type OfMachine = Pick<Devices, 'ofMachine' | 'missing'>;

/** Asks the desktop which devices this machine has. */
function askForLocalDevices(onAnswer: (answer: OfMachine) => void): () => void {
  // Listening begins before the question goes out, so the answer can't arrive unheard.
  const forget = onDesktopMessage(message => {
    if (message.action !== TrainerMessageToUiAction.LOCAL_MOBILE_DEVICES_CHECKED) return;
    const { emulators, simulators, emulatorSystemCheck, simulatorSystemCheck } = fieldsOf(message);
    // Runs for every such answer, including one to a question that another caller asked, and
    // replaces the devices and reasons together.
    onAnswer({
      ofMachine: [...emulators.map(localDevice('android')), ...simulators.map(localDevice('ios'))],
      missing: [...missingOf(emulatorSystemCheck), ...missingOf(simulatorSystemCheck)],
    });
  });
  tellDesktop(VornAppAction.LOCAL_MOBILE_DEVICES_CHECK);
  // The listener stays until the caller calls this.
  return forget;
}

/**
 * Resolves with the first answer. Where no desktop answers it stays pending, so it is meant for
 * use after isInDesktop has said yes.
 */
export const readLocalDevices = (): Promise<Device[]> =>
  new Promise(resolve => {
    // Window messages are delivered later, never during the call that posts them, so forget is set
    // by the time the callback uses it.
    const forget = askForLocalDevices(({ ofMachine }) => {
      forget();
      resolve(ofMachine);
    });
  });

/** The service's devices, and those that the desktop finds on this machine. */
export function useDevices(session: Session, workspaceId: string, platform?: string): Devices | undefined {
  // Undefined means still loading, and the hook gives undefined for just as long. The machine's
  // devices start out empty instead, so a slow desktop doesn't hold up those of the service; they
  // join the list when the answer comes.
  const [ofService, setOfService] = useState<Device[]>();
  const [local, setLocal] = useState<OfMachine>({ ofMachine: [], missing: [] });
  useEffect(() => {
    // A failed read counts as no devices, which leaves those of this machine usable.
    readServiceDevices(session, workspaceId).then(setOfService, () => setOfService([]));
  }, [session, workspaceId]);
  // In a plain browser nobody would answer. The function returned by askForLocalDevices serves as
  // the effect's cleanup and ends the listening on unmount.
  useEffect(() => (isInDesktop() ? askForLocalDevices(setLocal) : undefined), []);
  if (!ofService) return undefined;
  const isFitting = (device: Device) => !platform || device.platform === platform;
  const ofMachine = local.ofMachine.filter(isFitting);
  // The reasons aren't filtered by platform, since they are plain texts that no longer tell which
  // system they belong to.
  return { ofService: ofService.filter(isFitting), ofMachine, missing: local.missing };
}
