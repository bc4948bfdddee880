import { kvStorage } from '#/core/storage/kvStorage';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fetchNetworkKvFromNimbo, type KeyValue, updateNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { callInTenant } from '#/services/cloud/tenants';

const NORMAL = 'normal';
const KEY = 'networkScene';

type Selected = { lnid: string; scene: string };

/** What the scene tools, which know the networks, are asked for in return. */
type SceneTools = {
  getSmartScene: (network: NetworkRecord) => Promise<{ code?: number; sceneType?: string }>;
  initSmartScene: (network: NetworkRecord, remote: boolean) => Promise<unknown>;
  allSceneList: { key: string; nimboKey?: string }[];
};

let tools: SceneTools | undefined;

export const connectScenes = (scenes: SceneTools) => {
  tools = scenes;
};

export const initSmartScene = async (network: NetworkRecord, remote: boolean) => {
  await tools?.initSmartScene(network, remote);
};

const readSelected = () => kvStorage.readData<Selected[]>('sceneSelectedList').catch((): Selected[] => []);

const selectedFor = (list: Selected[], { lnid }: NetworkRecord) => list.findLast((each) => each.lnid === lnid)?.scene;

/** The scene that the cloud remembers; `known` says whether it could be asked. */
const readCloud = async (network: NetworkRecord) => {
  const { success, list } = await callInTenant(network, () => fetchNetworkKvFromNimbo(network, { key: KEY }));
  const isOurs = (each: KeyValue & { networkId?: number }) =>
    each.networkId === network.nimboGroupId && each.key === KEY;
  return { known: success, isEmpty: !list?.length, scene: list?.findLast(isOurs)?.value };
};

const findRemote = async (network: NetworkRecord): Promise<string> => {
  let scene: string | undefined;
  if (network.nimboGroupId) {
    const cloud = await readCloud(network);
    scene = cloud.scene;
    if (cloud.isEmpty) {
      scene = selectedFor(await readSelected(), network);
      // What another phone has chosen must not be replaced because it could not be read.
      if (scene && cloud.known) {
        const data = { groupId: network.nimboGroupId, list: [{ key: KEY, value: scene }] };
        void callInTenant(network, () => updateNetworkKvFromNimbo(network, data));
      }
    }
  }
  const smart = await tools?.getSmartScene(network);
  const row = smart?.code === 0 ? tools?.allSceneList.find(({ nimboKey }) => nimboKey === smart.sceneType) : undefined;
  return row?.key ?? scene ?? NORMAL;
};

const findLocal = async (network: NetworkRecord): Promise<string> => {
  const selected = await readSelected();
  if (selected.length || !network.nimboGroupId) return selectedFor(selected, network) ?? NORMAL;
  const { known, scene = NORMAL } = await readCloud(network);
  const { lnid } = network;
  if (known) {
    await kvStorage.update<Selected[]>('sceneSelectedList', (list = []) =>
      selectedFor(list, network) ? list : [...list, { lnid, scene }],
    );
  }
  return scene;
};

/**
 * Looks up the network's scene and sets it on the record, unless another one has been chosen meanwhile. A failure leaves
 * the record as it is.
 */
export const findNetworkScene = async (network: NetworkRecord, remote: boolean): Promise<void> => {
  const before = network.networkScene;
  try {
    const scene = await (remote ? findRemote(network) : findLocal(network));
    if (network.networkScene === before) network.networkScene = scene;
  } catch (error) {
    console.log('the scene could not be looked up', error);
  }
};
