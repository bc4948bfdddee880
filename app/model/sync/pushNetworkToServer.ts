import { Constant } from '#/core/constants/Constant';
import { Urls } from '#/core/constants/Urls';
import { getDefaultPgId } from '#/core/helpers/getDefaultPgId';
import { inTurn } from '#/core/helpers/inTurn';
import { store } from '#/core/store/store';
import type { NimboAuth } from '#/core/store/types';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { DEFAULT_GATEWAY_MODEL } from '#/model/catalog/models';
import { mainSsidOf } from '#/model/onSite/wireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRenamedByNimbo } from '#/model/store/names';
import { networkStore } from '#/model/store/networkStore';
import { type CloudRequest, type Reply, send } from '#/services/cloud/cloudCall';
import { ownTenant, withTenant } from '#/services/cloud/tenants';
import type { Ssid } from '#/services/device/wireless';
import { deleteRemoved } from './deleteRemoved';
import { newLnids } from './unlisted';

/** The network's id in the cloud, and its name there if its own was taken. */
type PushAnswer = { groupId: number; resetNetworkName: string };

const textOr = <Text extends string>(value: Text | undefined, otherwise: Text) =>
  typeof value === 'string' ? value : otherwise;
const numberOr = (value: unknown, otherwise: number) => (typeof value === 'number' ? value : otherwise);

/**
 * Fills in the fields that the home editions' cloud demands of every Wi-Fi, where they are missing or of the wrong
 * type. Changes `ssid` itself, so the network's record keeps them.
 */
const completeSsid = (ssid: Ssid): void => {
  const fowardType = textOr(ssid.fowardType, 'bridge');
  const password = textOr(ssid.password, '');
  Object.assign(ssid, {
    wlanId: numberOr(ssid.wlanId, 1),
    relatedRadio: textOr(ssid.relatedRadio, '1,2'),
    enable: textOr(ssid.enable, 'true'),
    ishidden: textOr(ssid.ishidden, 'false'),
    fowardType,
    ...(fowardType === 'bridge' ? ({ vlanId: ssid.vlanId ?? 1 } satisfies Partial<Ssid>) : {}),
    qosEnable: textOr(ssid.qosEnable, 'false'),
    wlanQosEnable: textOr(ssid.wlanQosEnable, 'false'),
    usersLimit: numberOr(ssid.usersLimit, 0),
    authEnable: textOr(ssid.authEnable, 'false'),
    bandSelectEnable: textOr(ssid.bandSelectEnable, 'false'),
    password,
    encryptionMode: textOr(ssid.encryptionMode, password ? 'wpa2-psk' : 'open'),
    authEntity: ssid.authEntity ?? {},
  } satisfies Partial<Ssid>);
};

const mainDeviceOf = ({ mainDeviceSn, mainProductClass, mainProductType }: NetworkRecord) => ({
  sn: mainDeviceSn,
  productClass: mainProductClass || DEFAULT_GATEWAY_MODEL,
  productType: (mainProductType || 'VUX').toUpperCase(),
});

type NewHome = Pick<NetworkRecord, 'lnid' | 'networkName' | 'ssidList' | 'wirelessConfigId'> & {
  parentGroupId: string | number;
  /** The same as `wirelessConfigId`. */
  configId?: string | number;
  masterSn?: string;
  masterProductClass: string;
  masterProductType: string;
};

type NewProject = Pick<
  NetworkRecord,
  'lnid' | 'lgid' | 'fowardType' | 'ssidList' | 'extraList' | 'timezone' | 'timezoneConfigId' | 'businessType'
> & {
  name?: string;
  ssid?: string;
  password: string;
  configId?: string | number;
  device: ReturnType<typeof mainDeviceOf>;
};

/**
 * Returns the request that adds a new network to the cloud, in the editions for homes. First fills in what the
 * network's record lacks of its Wi-Fis.
 */
const homeRequestFor = (network: NetworkRecord): CloudRequest<PushAnswer> => {
  network.ssidList?.forEach(completeSsid);
  const { sn, productClass, productType } = mainDeviceOf(network);
  const { lnid, networkName, wirelessConfigId, ssidList } = network;
  return {
    method: 'POST',
    route: '/service/api/ovra/app/network/sync?access_token=',
    data: {
      parentGroupId: getDefaultPgId(),
      configId: wirelessConfigId,
      wirelessConfigId,
      lnid,
      networkName,
      masterSn: sn,
      ssidList,
      masterProductClass: productClass,
      masterProductType: productType,
    } satisfies NewHome,
    timeout: 5000,
  };
};

/** Returns the request that adds a new network to the cloud, in the editions for installers. */
const installerRequestFor = (network: NetworkRecord): CloudRequest<PushAnswer> => ({
  via: 'direct',
  method: 'POST',
  route: Urls.nimboPath.pushOvra2,
  data: {
    lnid: network.lnid,
    lgid: network.lgid,
    name: network.networkName,
    ssid: network.mainSsid,
    password: network.ssidPassword || mainSsidOf(network.ssidList ?? []).ssidPassword || '',
    fowardType: network.fowardType || 'bridge',
    configId: network.wirelessConfigId,
    device: mainDeviceOf(network),
    ssidList: network.ssidList ?? [],
    extraList: network.extraList ?? [],
    timezone: network.timezone,
    timezoneConfigId: network.timezoneConfigId,
    businessType: network.businessType,
  } satisfies NewProject,
});

/** Returns the network's record, unless the user has removed the network or the cloud has it already. */
const unsentRecordOf = ({ lnid }: NetworkRecord): NetworkRecord | undefined =>
  networkStore.queryNetwork({
    filter: (record) => record.lnid === lnid && record.syncNimboStatus !== 'DELETE' && !record.nimboGroupId,
  })[0];

const isLoggedIn = ({ account }: NimboAuth) => store.getState().app.nimboAuth?.account === account;

/** Whether the network is to be sent now. It isn't without its Wi-Fi passwords. */
const isDue = (network: NetworkRecord, nimboAuth: NimboAuth) =>
  !!unsentRecordOf(network) && networkStore.isUnlocked(network) && isLoggedIn(nimboAuth);

/**
 * Returns what to change on a network's record once the cloud has answered the request to add it: its id and name
 * there, or why the cloud refused it. Undefined if nothing changes. The cloud may have given it another name than the
 * one that was sent (`nameBefore`).
 */
const changesAfterPush = (
  record: NetworkRecord,
  { code, msg, groupId, resetNetworkName }: Reply<PushAnswer>,
  nameBefore: string | undefined,
): Partial<NetworkRecord> | undefined => {
  if (code !== 0) return { syncNimboStatus: 'SYNCERR', syncErrorMsg: msg };
  // The answer is incomplete: the next synchronisation asks again.
  if (!groupId) return undefined;
  const cloudResetName = resetNetworkName || '';
  const networkName = cloudResetName || record.networkName;
  const isRenamed = isRenamedByNimbo({ ...record, cloudResetName, networkName }) && nameBefore !== cloudResetName;
  return {
    nimboGroupId: groupId,
    cloudResetName,
    networkName,
    syncNimboStatus: 'SYNCOK',
    syncNimboTime: Date.now(),
    syncErrorMsg: isRenamed ? I18n.t('sync.rename', { networkName: nameBefore, cloudResetName }) : '',
  };
};

/**
 * Adds a network to the cloud, and notes the answer on its record. `tenantId`: the organisation in the cloud that gets
 * it.
 */
const sendNetwork = async (network: NetworkRecord, nimboAuth: NimboAuth, tenantId?: number) => {
  const { lnid, networkName } = network;
  const reply = await send(Constant.isHomeApp() ? homeRequestFor(network) : installerRequestFor(network));
  // Nothing is noted if the user has removed the network meanwhile. A new one then comes back with the cloud's list.
  const record = unsentRecordOf(network);
  const changes = record && isLoggedIn(nimboAuth) && changesAfterPush(record, reply, networkName);
  if (!changes) return;
  if (changes.nimboGroupId) newLnids.add(lnid);
  await networkStore.updateNetwork({ lnid, tenantId, nimboUserId: nimboAuth.account, ...changes });
};

/**
 * Deletes a removed network with the same name in the cloud. Otherwise the cloud would rename this one, as after a
 * reset.
 */
const freeName = async ({ networkName }: NetworkRecord, nimboAuth: NimboAuth, tenantId?: number) => {
  const filter = (network: NetworkRecord) =>
    network.syncNimboStatus === 'DELETE' && network.networkName === networkName;
  if (!networkStore.queryNetwork({ filter }).length) return;
  await deleteRemoved({
    account: nimboAuth.account,
    tenantId: tenantId ?? (await ownTenant()),
    get over() {
      return !isLoggedIn(nimboAuth);
    },
  });
};

const push = async (network: NetworkRecord, nimboAuth: NimboAuth, tenantId?: number) => {
  const { lnid } = network;
  const refuse = (syncErrorMsg: string) =>
    networkStore.updateNetwork({ lnid, nimboUserId: nimboAuth.account, syncNimboStatus: 'SYNCERR', syncErrorMsg });
  if (unsentRecordOf(network) && networkStore.isWifiLost(network)) return refuse(I18n.t('sync.wifiLost'));
  if (!isDue(network, nimboAuth)) return;
  // `withTenant` fills in the user's own tenant.
  const tenant = { tenantId };
  try {
    await freeName(network, nimboAuth, tenantId);
    const sendIfDue = async () => {
      if (isDue(network, nimboAuth)) await sendNetwork(network, nimboAuth, tenant.tenantId);
    };
    await withTenant(tenant, sendIfDue, { anew: true });
  } catch (error) {
    console.log(`network ${lnid} not pushed`, error);
    // Until `withTenant` has filled in the tenant, nothing is sent.
    const isTenantUnknown = tenant.tenantId === undefined;
    if (isTenantUnknown && isDue(network, nimboAuth)) await refuse(tryLater());
  }
};

/**
 * Adds a network to the cloud unless it is there, and notes the cloud's answer on its record. If the user has removed a
 * network with the same name, deletes that in the cloud first. Doesn't send a network whose stored Wi-Fi passwords are
 * lost, and notes that. `tenantId`: the organisation in the cloud that gets it; without one it is the user's own. Never
 * throws.
 */
export const pushNetworkToServer = (network: NetworkRecord, nimboAuth: NimboAuth, tenantId?: number): Promise<void> =>
  inTurn(`push ${network.lnid}`, () => push(network, nimboAuth, tenantId));
