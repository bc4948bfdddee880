/*
 * Reads what a bridge is set to before its setup, and later writes the user's entries and records
 * the bridge. The details serve twice: those from the start supply the role and band for the
 * record, and a fresh reading decides what still has to be written. The record comes last, so a
 * failed write leaves the bridge outside the group and the user can try again.
 */
import { I18n } from '#/core/text/I18n';
import { nbGetHostname, nbGetSysinfo } from '#/services/device/bridges/bridgeCare';
import { nbGetWdsStatus } from '#/services/device/bridges/bridgeLists';
import { isNamedBridge } from '#/services/device/bridges/bridgeRecords';
import type { BridgeDevice } from '../projects/BridgeProject';
import { nbDbGetGroup, nbDbInsertDevice } from '../projects/nbDb';
import { getNetBrideRole, type RunAtBridge } from '../projects/olderBridge';
import { applyChanges } from './applyChanges';
import type { SetupBridge } from './SetupBridge';
import { type BridgeAddress, ifTold, isSameAddress, readAddress, readRadio, recordedAddress } from './settings';

/** Reads a bridge's settings before it is set up. Only the end at the recorder decides on the channel. */
export const readDetails = async (weburl: string, sid: string) => {
  const role = await getNetBrideRole(weburl, sid);
  const radio = role === 'AP' ? await readRadio(weburl, sid) : undefined;
  const hostname = await ifTold(nbGetHostname(weburl, sid));
  // A name that is untold or that isNamedBridge rejects becomes empty. The channel becomes text,
  // 'auto' if absent, so that it compares with the chosen one.
  return {
    role,
    name: hostname && isNamedBridge({ hostname }) ? hostname.trim() : '',
    radio: radio && { type: radio.type, channel: `${radio.channel ?? 'auto'}` },
  };
};

export type Details = Awaited<ReturnType<typeof readDetails>>;

const lockText = (lock: unknown) => {
  // As text, the boolean true and the word 'true' count alike. An absent value becomes 'undefined'
  // and is shown as unknown.
  const isTold = `${lock}` === 'true' || `${lock}` === 'false';
  return I18n.t(!isTold ? 'common.unknow' : `${lock}` === 'true' ? 'netBridgeMng.locked' : 'netBridgeMng.unlock');
};

type ProjectGroup = { projectId: string; groupId: string };
type BridgeEntries = {
  address: BridgeAddress;
  validCameraIP: string[];
  name: string;
  channel?: string;
  password: string;
};

/**
 * Writes the user's entries to a new wireless bridge and, once it has taken them all, adds it to a group of the
 * project.
 */
export const pairBridge = async (
  runAtBridge: RunAtBridge,
  { mac, sn, deviceType }: SetupBridge,
  { projectId, groupId }: ProjectGroup,
  before: Details,
  { address, validCameraIP, name, channel, password }: BridgeEntries,
): Promise<void> => {
  const refuseWithoutGroup = () => {
    if (!nbDbGetGroup(projectId, groupId)) throw new Error(I18n.t('netBridgeMng.groupGone'));
  };
  // Checked before the bridge is contacted, so that it isn't changed for a group that no longer
  // exists.
  refuseWithoutGroup();
  // All readings are taken before the first write, because a new password may end the session.
  const { sysinfo, status, current } = await runAtBridge(async (weburl, sid) => ({
    sysinfo: await nbGetSysinfo(weburl, sid, true),
    status: await nbGetWdsStatus(weburl, sid, true),
    // An earlier attempt may have changed the settings.
    current: { ...(await readDetails(weburl, sid)), address: await readAddress(weburl, sid) },
  }));
  // Passes on only what differs. If the bridge is called 'Tower' already, that name isn't sent
  // again; an empty name isn't sent at all. At a camera end both channels are undefined and so
  // equal. The password can't be read back to compare, so it is always passed, and applyChanges
  // skips an empty one.
  await applyChanges(runAtBridge, mac, {
    ...(name && name !== current.name && { name }),
    ...(!isSameAddress(address, current.address) && { address }),
    ...(channel !== current.radio?.channel && { channel }),
    password,
  });
  // The user may have deleted it meanwhile.
  refuseWithoutGroup();
  // The serial number that the bridge tells wins over the one on its label. Channel and band are
  // stored only for the end at the recorder.
  nbDbInsertDevice(projectId, groupId, {
    mac,
    deviceType,
    role: before.role,
    sn: sysinfo.serial_num || sn,
    ...(password && ({ pswd: password } satisfies Partial<BridgeDevice>)),
    deviceAliasName: name,
    ip: recordedAddress(address),
    pairCode: '',
    validCameraIP,
    softVersion: sysinfo.software_version ?? '',
    lock: lockText(status?.lock),
    softLock: lockText(status?.soft_lock),
    ...(before.radio && ({ channel, band: before.radio.type } satisfies Partial<BridgeDevice>)),
  });
};
