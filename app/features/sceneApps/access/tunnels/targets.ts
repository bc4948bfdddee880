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

/** The cloud may omit the list if the network has never had any. */
export const readTargets = async (network: NetworkRecord): Promise<ListedTunnel[]> =>
  (await atCloud(network, () => getCustomTunnelList(network))).list ?? [];

const sameAs =
  ({ id }: ListedTunnel) =>
  (tunnel: ListedTunnel) =>
    `${tunnel.id}` === `${id}`;

/** Returns the present device: another user may have changed it, or opened its tunnel. Throws if the cloud omits the list. */
const find = async (network: NetworkRecord, target: ListedTunnel) =>
  demandList((await atCloud(network, () => getCustomTunnelList(network))).list).find(sameAs(target));

export const openTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const gateway = gatewaySnOf(network);
  if (!gateway) throw new Error(words('nonGateway'));
  const currentTunnel = await find(network, target);
  if (!currentTunnel) throw new Error(words('targetGone'));
  if (isTunnelOpen(currentTunnel)) return;
  const open = () =>
    ensureSuccess(
      createTunnelService(
        gateway,
        currentTunnel.ip,
        'UNKOWN',
        currentTunnel.port,
        OPEN_HOURS,
        OPENING_TIMEOUT_MS,
        network,
      ),
    );
  const isOpen = async () => {
    const { tunnelStatus } = (await find(network, target)) ?? {};
    // While it is being opened, the result isn't known.
    if (tunnelStatus === 'CREATING') throw new Error(tunnelStatus);
    return tunnelStatus === 'ESTABLISHED';
  };
  await writeAndVerify(open, isOpen);
};

const close = (network: NetworkRecord, target: ListedTunnel) =>
  changeAtCloud(
    network,
    () => destroyTunnel(target.tunnelId ?? ''),
    async () => !(await readTargets(network)).some((tunnel) => sameAs(target)(tunnel) && isTunnelOpen(tunnel)),
  );

export const closeTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const currentTunnel = await find(network, target);
  if (currentTunnel && isTunnelOpen(currentTunnel)) await close(network, currentTunnel);
};

/** Closes the tunnel first, because that isn't possible afterwards. */
export const deleteTarget = async (network: NetworkRecord, target: ListedTunnel) => {
  await demandWriting(network);
  const currentTunnel = await find(network, target);
  if (!currentTunnel) return;
  if (currentTunnel.tunnelId) {
    await close(network, currentTunnel).catch((error) => {
      throw error instanceof Unanswered ? error : new Error(words('deleteNatFailed'));
    });
  }
  await changeAtCloud(
    network,
    () => deleteCustomTunnel(network, currentTunnel.id),
    async () => !(await readTargets(network)).some(sameAs(currentTunnel)),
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

export const faultsOf = ({ name, ip, port }: TargetForm) => {
  const letters = name.trim().length;
  return {
    name: letters && letters <= MAX_NAME_LENGTH ? undefined : words('remarkError'),
    ip: isValidIpAddress(ip) ? undefined : I18n.t('IpManager.errorIpTips'),
    port: portFault(port),
  };
};

const isSame = (form: TargetForm, otherForm: TargetForm) =>
  Object.entries(form).every(([name, value]) => value === otherForm[name as keyof TargetForm]);

/**
 * Adds a device, or changes those fields of `opened` that the user has changed. `tried` collects what the form has sent, because
 * that may have arrived without an answer.
 */
export const saveTarget = async (
  network: NetworkRecord,
  form: TargetForm,
  opened?: ListedTunnel,
  tried: TargetForm[] = [],
) => {
  const list = await readTargets(network);
  const before = opened ?? list.find((tunnel) => tried.some((sentForm) => isSame(formOf(tunnel), sentForm)));
  const currentTunnel = before && list.find(sameAs(before));
  if (before && !currentTunnel) throw new Error(words('targetGone'));
  const isThere = (currentTunnels: ListedTunnel[]) =>
    currentTunnels.some((tunnel) => isSame(formOf(tunnel), nextForm) && (!before || sameAs(before)(tunnel)));
  const edited = before && changedIn(form, formBaseline(form, formOf(before), tried));
  const nextForm: TargetForm = { ...(currentTunnel ? formOf(currentTunnel) : form), ...edited };
  if (isThere(list)) return;
  if (!before && list.length >= MAX_TARGETS) throw new Error(words('devSupportNum'));

  const { nimboGroupId: groupId } = network;
  const record = {
    ...nextForm,
    groupId,
    port: Number(nextForm.port),
    type: 'UNKOWN' as const,
    ...(before && { id: before.id }),
  };
  tried.push(form);
  await changeAtCloud(
    network,
    () => addCustomTunnel(network, record),
    async () => isThere(await readTargets(network)),
  );
};
