import { ensureSuccess, Refused } from '#/core/changes/ensureSuccess';
import { isConfirmed } from '#/core/changes/writeAndVerify';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { labelled, listed } from '#/core/text/phrases';
import { tryLater } from '#/core/text/tryLater';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { route } from '#/services/cloud/cloudCall';
import { type DeviceQuery, fetchOvraappDeviceList } from '#/services/cloud/devices';
import { withTenant } from '#/services/cloud/tenants';
import { type ConflictCheckResult, type ConflictDevice, checkResultOf, type ResolveResult } from './ConflictDevice';
import {
  askInTenant,
  ConflictError,
  catchFailure,
  ignoreRefusal,
  isWrongPassword,
  RESOLUTION_PACE,
  readInTenant,
  waitForJob,
} from './cloudJob';

// Does the same as networkConflict.ts through one smart switch, which knows other networks by a short id.

/** Answers of the cloud. */
const NO_CONFLICT_LEFT = 31016;
const UNKNOWN_NETWORK = '未知网络';

const REFRESH_PACE = { tries: 10, every: 1500, unfinished: 'domain.businessBusy' };

type Detail = {
  /** "PASS": nothing more to do. */
  status: string;
  sn: string;
  neighborSn: string;
  productClass: string;
  simpleLnid: string | number;
  result?: string;
};

/** What the switch sees of one other network. */
type Overview = {
  status?: string;
  /** "EXECUTING" while a resolution runs. */
  resolveState?: string;
  networkName?: string;
  simpleLnid: string | number;
  detailList?: Detail[];
};

/** Returns an online smart switch of the network, the one of last time if possible. Throws if there is none. */
export const pickLoqSwitch = async (network: NetworkRecord): Promise<string> => {
  const query: DeviceQuery = { status: 'ON', productType: 'LOQ', productClass: '', page: 1, perPage: 32 };
  const { deviceList = [] } = await withTenant(network, () => ensureSuccess(fetchOvraappDeviceList(network, query)));
  const device = deviceList.find(({ serialNumber }) => serialNumber === network.lastLoqSn) ?? deviceList[0];
  if (!device) throw new ConflictError(I18n.t('domain.noSwitchInNet'));
  return device.serialNumber;
};

export type RefreshResult = { success: boolean; msg: string };

/** Has a smart switch look for its neighbours again, and waits until it has. */
export const refreshNeighborLoqBySn = async (
  network: NetworkRecord,
  sn: string,
  stopFlag?: StopFlag,
): Promise<RefreshResult> => {
  const refresh = '/service/api/loq/neighbor/refresh';
  // A refusal may mean that a refresh is already under way.
  const refusal = await readInTenant(network, refresh + route`?sn=${sn}&access_token=`).then(
    () => undefined,
    (error) => (error instanceof Refused ? error : Promise.reject(error)),
  );
  // `pickLoqSwitch` prefers this switch from now on.
  if (!refusal) await keepOnRecord(network, { lastLoqSn: sn }, true);
  await waitForJob(network, refresh + route`/status?sn=${sn}&access_token=`, REFRESH_PACE, stopFlag);
  return { success: !refusal, msg: refusal?.message ?? '' };
};

const _getLoqConflict = (network: NetworkRecord, sn: string) =>
  readInTenant<{ conflictOverview: Overview[] }>(
    network,
    route`/service/api/loq/conflict/overview?sn=${sn}&access_token=`,
    ['conflictOverview'],
  );

/** Returns the devices of another network that could join this one. */
const conflictDevicesOf = (
  { networkName = '', detailList = [] }: Overview,
  { nimboGroupId }: NetworkRecord,
): ConflictDevice[] =>
  detailList
    .filter(({ status }) => status !== 'PASS')
    .map(
      ({ productClass, neighborSn, sn, simpleLnid }): ConflictDevice => ({
        deviceType: productClass,
        sn: neighborSn,
        networkName: networkName === UNKNOWN_NETWORK ? I18n.t('domain.devOnNet', { sn }) : networkName,
        networkId: simpleLnid,
        toNetworkId: nimboGroupId,
      }),
    );

/** Has a smart switch look for devices that do not belong to the network. Never fails. */
export const checkLoqConfilct = (network: NetworkRecord, stopFlag?: StopFlag): Promise<ConflictCheckResult> =>
  catchFailure(async () => {
    const sn = await pickLoqSwitch(network);
    const { success, msg } = await refreshNeighborLoqBySn(network, sn, stopFlag);
    if (!success) throw new ConflictError(msg);
    const { conflictOverview = [] } = await _getLoqConflict(network, sn);
    const devices = conflictOverview
      .filter(({ status }) => status !== 'EXECUTING')
      .flatMap((overview) => conflictDevicesOf(overview, network));
    return checkResultOf(devices, I18n.t('domain.noConflictDev'));
  });

const refusalOf = ({ neighborSn, result = '' }: Detail) => {
  const reason = isWrongPassword(result) ? I18n.t('domain.passwordError') : result || tryLater();
  return labelled(I18n.t('domain.devSn', { sn: neighborSn }), reason);
};

/**
 * Throws unless all devices of the other network (`simpleLnid`) have joined this one. The error names those that
 * haven't, and why. `sn`: the smart switch that found them.
 */
const _isLoqConflictResolved = async (network: NetworkRecord, sn: string, simpleLnid: string) => {
  const conflicts = await ignoreRefusal(NO_CONFLICT_LEFT, _getLoqConflict(network, sn));
  const overview = conflicts?.conflictOverview?.find(
    (otherNetwork) => `${otherNetwork.simpleLnid}` === `${simpleLnid}`,
  );
  if (overview?.resolveState === 'EXECUTING') throw new ConflictError(I18n.t('domain.conflictStillSolve'));
  const devices = Array.isArray(overview?.detailList) ? overview.detailList : [];
  const remainingDevices = devices.filter(({ status }) => status !== 'PASS');
  if (!remainingDevices.length) return;
  const haveOthersJoined = remainingDevices.length < devices.length;
  const outcome = I18n.t(haveOthersJoined ? 'domain.otherDevSuccess' : 'domain.allFailed');
  const lockedSns = remainingDevices
    .filter(({ result }) => isWrongPassword(result))
    .map(({ neighborSn }) => neighborSn);
  throw new ConflictError(
    listed([...remainingDevices.map(refusalOf), outcome]),
    lockedSns.length > 0,
    lockedSns.join(', '),
    haveOthersJoined ? remainingDevices.map(({ neighborSn }) => neighborSn) : undefined,
  );
};

/**
 * Has the cloud move the devices of another network (`simpleLnid`), found by a smart switch, into this one, and waits
 * for the result. `passwordThere`: the device password of that network; without it, the factory password is tried.
 * Never throws: the result tells.
 */
export const resolveLoqConflict = (
  network: NetworkRecord,
  simpleLnid: string,
  passwordThere?: string,
  stopFlag?: StopFlag,
): Promise<ResolveResult> =>
  catchFailure(async () => {
    const password = passwordThere || DEVICE_FACTORY_PASSWORD;
    await demandWriting(network);
    const sn = await pickLoqSwitch(network);
    const resolve = askInTenant(network, {
      method: 'POST',
      route: '/service/api/loq/conflict/resolve?access_token=',
      data: { sn, simpleLnid, password },
    });
    // Throws if the cloud refuses. Without an answer, it may still have carried out the order.
    await isConfirmed(resolve);
    await waitForJob(
      network,
      route`/service/api/loq/conflict/resolve/status?simple_lnid=${simpleLnid}&sn=${sn}&access_token=`,
      RESOLUTION_PACE,
      stopFlag,
    );
    await _isLoqConflictResolved(network, sn, simpleLnid);
    return { status: 'SUCCESS', msg: '' };
  });
