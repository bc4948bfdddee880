import { appEvents } from '#/core/events';
import { kvStorage } from '#/core/storage/kvStorage';
import { keepOnRecord } from '#/model/onSite/keepOnRecord';
import { updateLocalSceneSelectedList } from '#/model/scene/config/sceneRecords';
import { sceneKeyOf } from '#/model/scene/sceneTables';
import { askForScene } from '#/model/scene/smart/initSmartScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  fetchNetworkKvFromNimbo,
  type KeyValue,
  type KeyValues,
  updateNetworkKvFromNimbo,
} from '#/services/cloud/networkSettings';
import { callInTenant } from '#/services/cloud/tenants';

const NORMAL = 'normal';
const SCENE_KEY = 'networkScene';

type SceneAnswer = ReturnType<typeof askForScene>;

type SelectedScene = { lnid: string; scene: string };

/** Returns the scene that was chosen for the network on this phone. */
const readSceneOnPhone = async ({ lnid }: NetworkRecord) => {
  const scenes = await kvStorage.readData<SelectedScene[]>('sceneSelectedList').catch((): SelectedScene[] => []);
  return scenes.findLast((selectedScene) => selectedScene.lnid === lnid)?.scene;
};

/** Returns the scene for which the cloud sets the network up. */
const readSetUpScene = async (network: NetworkRecord, answer?: SceneAnswer) => {
  if (!network.nimboGroupId) return { isAnswered: true };
  const reply = await (answer ?? askForScene(network));
  return { isAnswered: reply.success, scene: reply.success ? sceneKeyOf(reply.sceneType) : undefined };
};

/** Returns the scene that the application on any phone has stored in the cloud. */
const readStoredScene = async (network: NetworkRecord) => {
  if (!network.nimboGroupId) return { isAnswered: true, isEmpty: false };
  const reply = await callInTenant(network, () => fetchNetworkKvFromNimbo(network, { key: SCENE_KEY }));
  const list = reply.success ? reply.list : undefined;
  const isOfNetwork = (entry: KeyValue & { networkId?: number }) =>
    entry.networkId === network.nimboGroupId && entry.key === SCENE_KEY;
  return { isAnswered: reply.success, isEmpty: !list?.length, scene: list?.findLast(isOfNetwork)?.value };
};

const storeScene = (network: NetworkRecord, scene: string) => {
  const data: KeyValues = { groupId: network.nimboGroupId, list: [{ key: SCENE_KEY, value: scene }] };
  return callInTenant(network, () => updateNetworkKvFromNimbo(network, data));
};

/** Finds the scene in the cloud, and stores it there if no phone has. Returns undefined if the cloud doesn't tell. */
const findInCloud = async (network: NetworkRecord, answer?: SceneAnswer): Promise<string | undefined> => {
  const [setUp, stored] = await Promise.all([readSetUpScene(network, answer), readStoredScene(network)]);
  let { scene } = stored;
  if (stored.isEmpty) {
    scene = setUp.scene ?? (await readSceneOnPhone(network));
    // What another phone has chosen must not be replaced because it could not be read.
    if (scene && stored.isAnswered) void storeScene(network, scene);
  }
  const hasNone = setUp.isAnswered && stored.isAnswered;
  return setUp.scene ?? scene ?? (hasNone ? NORMAL : undefined);
};

const findOnSite = async (network: NetworkRecord, answer?: SceneAnswer) =>
  (await readSceneOnPhone(network)) ?? (await findInCloud(network, answer));

/** Sets the network's scene: on its record, on its open page, and on this phone for visits on site. */
export const setNetworkScene = async (network: NetworkRecord, scene: string): Promise<void> => {
  const { lnid } = network;
  const recordPromise = keepOnRecord(network, { networkScene: scene }, network.networkScene !== scene);
  appEvents.emit('networkScene', lnid);
  await recordPromise;
  if (scene !== NORMAL) await updateLocalSceneSelectedList(lnid, scene);
};

/** Keeps the scene type that the user has chosen. The cloud has it already. */
export const keepChosenScene = async (network: NetworkRecord, sceneType: string): Promise<void> => {
  // An earlier choice may still wait for the cloud: it no longer counts.
  await keepOnRecord(network, { sceneType, placeDue: undefined }, true);
  const scene = sceneKeyOf(sceneType);
  if (scene) await setNetworkScene(network, scene);
};

/**
 * Looks up the network's scene and sets it. A failure leaves the record as it is. `answer`: the cloud's answer, if it
 * has been asked already.
 */
export const findNetworkScene = async (
  network: NetworkRecord,
  remote: boolean,
  answer?: SceneAnswer,
): Promise<void> => {
  try {
    const scene = await (remote ? findInCloud : findOnSite)(network, answer);
    await setNetworkScene(network, scene ?? network.networkScene ?? NORMAL);
  } catch (error) {
    console.log('the scene could not be looked up', error);
  }
};
