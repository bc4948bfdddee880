import { ensureSuccess, Unanswered } from '#/core/changes/ensureSuccess';
import { formBaseline } from '#/core/changes/formBaseline';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { changedIn } from '#/core/helpers/changedIn';
import { isValidIpAddress } from '#/core/helpers/ipv4';
import { I18n } from '#/core/text/I18n';
import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  addCustomTunnel,
  type CustomTunnel,
  deleteCustomTunnel,
  getCustomTunnelList,
  type ListedTunnel,
} from '#/services/cloud/customTunnels';
import { createTunnelService, destroyTunnel } from '#/services/cloud/tunnels';

// Devices behind the gateway that the user reaches from afar, each by a tunnel of its own.

export const MAX_TARGETS = 5;
const OPEN_HOURS = 1;
const OPENING_TIMEOUT_MS = 30000;

export const targetsKey = ({ lnid }: NetworkRecord) => ['tunnelTargets', lnid];

export const isTunnelOpen = ({ tunnelStatus }: ListedTunnel) => tunnelStatus === 'ESTABLISHED';

const words = (key: string) => I18n.t(`sceneConfig.${key}`);

/** Reads the devices that the user reaches from afar. The cloud may omit the list if the network has never had any. */
export const readTargets = async (network: NetworkRecord): Promise<ListedTunnel[]> =>
  (await atCloud(network, () => getCustomTunnelList(network))).list ?? [];

const hasSameId = (target: ListedTunnel, otherTarget: ListedTunnel) => `${target.id}` === `${otherTarget.id}`;

const findTarget = (targets: ListedTunnel[], target: ListedTunnel) =>
  targets.find((otherTarget) => hasSameId(otherTarget, target));

/**
 * Returns the device as it is now: another user may have changed it, or opened its tunnel. Throws if the cloud omits
 * the list.
 */
const readTarget = async (network: NetworkRecord, target: ListedTunnel) =>
  findTarget(demandList((await atCloud(network, () => getCustomTunnelList(network))).list), target);

/**
 * Opens the tunnel through which the user reaches a device of the network from anywhere, unless it is open already.
 * Throws if another user has deleted the device.
 */
export const openTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const gatewaySn = gatewaySnOf(network);
  if (!gatewaySn) throw new Error(words('nonGateway'));
  const currentTarget = await readTarget(network, target);
  if (!currentTarget) throw new Error(words('targetGone'));
  if (isTunnelOpen(currentTarget)) return;
  const { ip, port } = currentTarget;
  const open = () =>
    ensureSuccess(createTunnelService(gatewaySn, ip, 'UNKOWN', port, OPEN_HOURS, OPENING_TIMEOUT_MS, network));
  const isOpen = async () => {
    const { tunnelStatus } = (await readTarget(network, target)) ?? {};
    // While it is being opened, the result isn't known.
    if (tunnelStatus === 'CREATING') throw new Error(tunnelStatus);
    return tunnelStatus === 'ESTABLISHED';
  };
  await writeAndVerify(open, isOpen);
};

const closeTunnel = (network: NetworkRecord, target: ListedTunnel) => {
  const isClosed = async () => {
    const currentTarget = findTarget(await readTargets(network), target);
    return !currentTarget || !isTunnelOpen(currentTarget);
  };
  return changeAtCloud(network, () => destroyTunnel(target.tunnelId ?? ''), isClosed);
};

export const closeTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const currentTarget = await readTarget(network, target);
  if (currentTarget && isTunnelOpen(currentTarget)) await closeTunnel(network, currentTarget);
};

/** Deletes a device. Closes its tunnel first, because that isn't possible afterwards. */
export const deleteTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const currentTarget = await readTarget(network, target);
  if (!currentTarget) return;
  if (currentTarget.tunnelId) {
    await closeTunnel(network, currentTarget).catch((error) => {
      throw error instanceof Unanswered ? error : new Error(words('deleteNatFailed'));
    });
  }
  await changeAtCloud(
    network,
    () => deleteCustomTunnel(network, currentTarget.id),
    async () => !findTarget(await readTargets(network), currentTarget),
  );
};

/** The fields as typed. `icon`: a recorder, or any other device. */
export type TargetForm = { name: string; icon: string; ip: string; port: string };

export const newTarget: TargetForm = { name: '', icon: 'NVR', ip: '', port: '80' };

export const formOf = ({ name, icon, ip, port }: ListedTunnel): TargetForm => ({ name, icon, ip, port: `${port}` });

const MAX_NAME_LENGTH = 16;

const portFault = (port: string) => {
  if (!/^\d+$/.test(port)) return words('portNonInteger');
  return Number(port) > 1 && Number(port) <= 65535 ? undefined : words('portNumError');
};

/** Returns for each field what is wrong with it, or undefined. */
export const faultsOf = ({ name, ip, port }: TargetForm) => {
  const { length } = name.trim();
  return {
    name: length && length <= MAX_NAME_LENGTH ? undefined : words('remarkError'),
    ip: isValidIpAddress(ip) ? undefined : I18n.t('IpManager.errorIpTips'),
    port: portFault(port),
  };
};

const isSame = (form: TargetForm, otherForm: TargetForm) =>
  Object.entries(form).every(([name, value]) => value === otherForm[name as keyof TargetForm]);

/**
 * Adds a device that the user wants to reach from anywhere. With `before`, changes that device instead, in those fields
 * that the user has changed. `sentForms` collects what the form has sent: an earlier try that wasn't answered may have
 * added the device.
 */
export const saveTarget = async (
  network: NetworkRecord,
  form: TargetForm,
  before?: ListedTunnel,
  sentForms: TargetForm[] = [],
) => {
  const targets = await readTargets(network);
  const wasSent = (target: ListedTunnel) => sentForms.some((sentForm) => isSame(formOf(target), sentForm));
  const oldTarget = before ?? targets.find(wasSent);
  const currentTarget = oldTarget && findTarget(targets, oldTarget);
  if (oldTarget && !currentTarget) throw new Error(words('targetGone'));

  // A value of an unanswered try counts as changed if the user has typed the old one back: the cloud may have it.
  const changes = oldTarget && changedIn(form, formBaseline(form, formOf(oldTarget), sentForms));
  const newForm: TargetForm = { ...(currentTarget ? formOf(currentTarget) : form), ...changes };
  const isSaved = (currentTargets: ListedTunnel[]) =>
    currentTargets.some((target) => isSame(formOf(target), newForm) && (!oldTarget || hasSameId(target, oldTarget)));
  if (isSaved(targets)) return;
  if (!oldTarget && targets.length >= MAX_TARGETS) throw new Error(words('devSupportNum'));

  const record: CustomTunnel = {
    ...newForm,
    groupId: network.nimboGroupId,
    port: Number(newForm.port),
    type: 'UNKOWN',
    id: oldTarget?.id,
  };
  sentForms.push(form);
  await changeAtCloud(
    network,
    () => addCustomTunnel(network, record),
    async () => isSaved(await readTargets(network)),
  );
};
