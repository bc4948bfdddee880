import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { printersKey, readPrinters, removePrinter } from '#/features/netServices';
import { changeWifis } from '#/features/netSettings';
import { type AclStaInfo, readGuarded } from '#/model/clients/aclClients';
import { removeBlack } from '#/model/clients/blackList';
import { aclKey, staFilterKey, wifiKey } from '#/model/readKeys';
import { demandWriting } from '#/model/share/demandWriting';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { endGuard } from '../guard/changeGuard';
import { isInGroup } from '../shared/homeGroups';
import { clearAllHealth, healthKey } from './health/healthTimes';
import { readBlockedClients } from './readBlockedClients';
import type { SceneKey } from './sceneItems';

/** Changes the same settings of all Wi-Fis in a group, through the cloud. */
const changeGroup = (network: NetworkRecord, group: Parameters<typeof isInGroup>[1], change: Partial<Ssid>) =>
  changeWifis(network, true, (currentSsids) =>
    currentSsids.map((ssid) => (isInGroup(network, group, ssid) ? { ...ssid, ...change } : ssid)),
  );

/** Returns an error handler that throws the error with `text` in front. */
const failWith = (text?: string) => (error: unknown) => {
  throw new Error([text, reasonOf(error)].filter(Boolean).join('\n'));
};

const endGuards = async (network: NetworkRecord, staList: AclStaInfo[]) => {
  const currentClients = await readGuarded(network, staList);
  for (const client of currentClients) if (client.isConfigAcl) await endGuard(network, client);
};

const removePrinters = async (network: NetworkRecord) => {
  for (const printer of await readPrinters(network)) {
    const { label } = printer;
    await removePrinter(network, printer).catch(failWith(I18n.t('scene.deletePrinterFailTips', { label })));
  }
};

const clearBlackList = async (network: NetworkRecord) => {
  const isListEmpty = async () => !(await readBlockedClients(network)).length;
  if (await isListEmpty()) return;
  // No clients in the request mean all of them.
  await makeChange(() => ensureSuccess(removeBlack(network, [])), isListEmpty);
};

/** How an item of the family tab is switched off. */
type Closing = {
  close: (network: NetworkRecord, staList: AclStaInfo[]) => Promise<unknown>;
  /** The key of what is read again afterwards. */
  keys: (network: NetworkRecord) => (string | number)[];
  failure?: string;
};

const closings: Record<SceneKey, Closing> = {
  smart_home: { close: (network) => changeGroup(network, 'smart', { enable: 'false' }), keys: wifiKey },
  guest_ssid: { close: (network) => changeGroup(network, 'guest', { enable: 'false' }), keys: wifiKey },
  game: { close: (network) => changeGroup(network, 'all', { xpressEnable: 'false' }), keys: wifiKey },
  online_guard: { close: endGuards, keys: aclKey, failure: 'scene.guardCloseFail' },
  cloud_print: { close: removePrinters, keys: printersKey },
  blacklist: {
    close: clearBlackList,
    keys: staFilterKey,
    failure: 'scene.closeBlackListFail',
  },
  health: { close: clearAllHealth, keys: healthKey },
};

export const readKeyOf = (network: NetworkRecord, key: SceneKey) => closings[key].keys(network);

/** Switches off an item of the family tab. `staList`: the clients that may have limits for children. */
export const closeScene = async (network: NetworkRecord, key: SceneKey, staList: AclStaInfo[] = []) => {
  await demandWriting(network);
  const { close, failure } = closings[key];
  await close(network, staList).catch(failWith(failure && I18n.t(failure)));
};
