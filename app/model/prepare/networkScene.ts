import { appEvents } from '#/core/events';
import { kvStorage } from '#/core/storage/kvStorage';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { updateLocalSceneSelectedList } from '#/model/scene/config/sceneRecords';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import { askForScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fetchNetworkKvFromNimbo, type KeyValue, updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { callInTenant } from '#/services/cloud/tenants';

const NORMAL = 'normal';
const SCENE_KEY = 'networkScene';

type Answer = ReturnType<typeof askForScene>;

type Selected = { lnid: string; scene: string };

const readSelected = () => kvStorage.readData<Selected[]>('sceneSelectedList').catch((): Selected[] => []);

const selectedFor = (list: Selected[], { lnid }: NetworkRecord) => list.findLast((each) => each.lnid === lnid)?.scene;

/** Returns the scene for which the cloud sets the network up. `known`: whether the cloud answered. */
const readType = async (network: NetworkRecord, answer?: Answer) => {
  if (!network.nimboGroupId) return { known: true };
  const reply = await (answer ?? askForScene(network));
  return { known: reply.success, scene: reply.success ? sceneKeyOf(reply.sceneType) : undefined };
};

/** Returns the scene that the application on any phone has stored in the cloud. */
const readLeft = async (network: NetworkRecord) => {
  if (!network.nimboGroupId) return { known: true, isEmpty: false };
  const reply = await callInTenant(network, () => fetchNetworkKvFromNimbo(network, { key: SCENE_KEY }));
  const list = reply.success ? reply.list : undefined;
  const isOurs = (each: KeyValue & { networkId?: number }) =>
    each.networkId === network.nimboGroupId && each.key === SCENE_KEY;
  return { known: reply.success, isEmpty: !list?.length, scene: list?.findLast(isOurs)?.value };
};

/** Returns undefined if the cloud doesn't tell. */
const findRemote = async (network: NetworkRecord, answer?: Answer): Promise<string | undefined> => {
  const [type, left] = await Promise.all([readType(network, answer), readLeft(network)]);
  let { scene } = left;
  if (left.isEmpty) {
    scene = type.scene ?? selectedFor(await readSelected(), network);
    // What another phone has chosen must not be replaced because it could not be read.
    if (scene && left.known) {
      const data = { groupId: network.nimboGroupId, list: [{ key: SCENE_KEY, value: scene }] };
      void callInTenant(network, () => updateNetworkKvFromNimbo(network, data));
    }
  }
  return type.scene ?? scene ?? (type.known && left.known ? NORMAL : undefined);
};

const findLocal = async (network: NetworkRecord, answer?: Answer) =>
  selectedFor(await readSelected(), network) ?? (await findRemote(network, answer));

/** Sets the network's scene: on its record, on its open page, and on this phone for visits on site. */
export const setNetworkScene = async (network: NetworkRecord, scene: string): Promise<void> => {
  const { lnid } = network;
  const kept = keepOnRecord(network, { networkScene: scene }, network.networkScene !== scene);
  appEvents.emit('networkScene', lnid);
  await kept;
  // Another one may have been chosen meanwhile.
  if (scene !== NORMAL && network.networkScene === scene) await updateLocalSceneSelectedList(lnid, scene);
};

/** Keeps the scene type that the user has chosen. The cloud has it already. */
export const keepChosenScene = async (network: NetworkRecord, sceneType: string): Promise<void> => {
  // An earlier choice may still wait for the cloud: it no longer counts.
  await keepOnRecord(network, { sceneType, placeDue: undefined }, true);
  const scene = sceneKeyOf(sceneType);
  if (scene) await setNetworkScene(network, scene);
};

/**
 * Looks up the network's scene and sets it, unless another one has been chosen meanwhile. A failure leaves the record
 * as it is. `answer`: the cloud's answer, if it has been asked already.
 */
export const findNetworkScene = async (network: NetworkRecord, remote: boolean, answer?: Answer): Promise<void> => {
  const before = network.networkScene;
  try {
    const scene = (await (remote ? findRemote : findLocal)(network, answer)) ?? before ?? NORMAL;
    if (network.networkScene === before) await setNetworkScene(network, scene);
  } catch (error) {
    console.log('the scene could not be looked up', error);
  }
};
