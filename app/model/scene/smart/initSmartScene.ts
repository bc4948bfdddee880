import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { isStoredText } from '#/core/text/storedTexts';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type SmartSceneBusiness as CloudBusiness, getSmartScene } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { sceneProgramKeyList } from '../sceneTables';
import { programName } from './programName';
import { _initSmartProgram } from './smartPrograms';

const { base, customTunnel, set } = sceneProgramKeyList;

/** A row of the store's `smartSceneArray`: a programme of the network, or a group of them. */
export type SmartSceneBusiness = {
  name: string;
  /** The scene's own name for the network; rows within a group have none. */
  alias?: string;
  /** Whether it is in use, in words. */
  type: string;
  /** Selected by the user. Exactly one row is, and one within each group. */
  isChecked: boolean;
  /** In use. */
  isOpen: boolean;
  hasConfigured?: boolean;
  key: string;
  scene?: string;
  sceneTypeName?: string;
  params: Record<string, unknown> | null;
  isSupport?: boolean;
  subList?: SmartSceneBusiness[] | null;
  /** Within a group: the group's name. */
  paraName?: string;
  scVersion?: number;
  /** The network that it belongs to. */
  lnid?: string;
  /** How the network was reached: not everything works on site. */
  fromNimbo?: boolean;
  /** The cloud hasn't told the programmes, so there may be more. */
  isUnread?: boolean;
};

type Scene = Awaited<ReturnType<typeof getSmartScene>>;

const stateOf = (isInUse?: boolean) => I18n.t(isInUse ? 'common.configured' : 'NetSceneSmart.notInUse');

const rowOf = (business: CloudBusiness, isChecked: boolean, scene: string): SmartSceneBusiness => ({
  name: programName(business.businessId, business.businessName),
  type: stateOf(business.hasConfigured),
  isChecked,
  isOpen: !!business.hasConfigured,
  hasConfigured: !!business.hasConfigured,
  key: business.businessId,
  scene,
  params: business.params ?? {},
  isSupport: business.isSupport,
});

/** Another user's phone may have stored "General" in another language. */
const aliasOf = ({ alias = '' }: Scene) =>
  isStoredText('domain.commonScence', alias) ? I18n.t('domain.commonScence') : alias;

const onlyNetwork = (scene: Scene): SmartSceneBusiness => ({
  name: base.name,
  alias: aliasOf(scene),
  type: I18n.t('common.configured'),
  isChecked: true,
  isOpen: true,
  key: base.key,
  scene: scene.sceneType || 'COMMON',
  sceneTypeName: scene.sceneTypeName,
  params: null,
  subList: null,
  scVersion: base.scVersion,
});

/** Returns the rows of the network's page: its programmes, and last the row that changes the scene. */
export const rowsOf = (scene: Scene, fromNimbo: boolean): SmartSceneBusiness[] => {
  const { sceneType = 'COMMON', sceneTypeName } = scene;
  const alias = aliasOf(scene);
  const allBusinesses = scene.businessList ?? [];
  // Tunnels work only through the cloud.
  const offered = allBusinesses.filter(({ businessId }) => fromNimbo || businessId !== customTunnel.key);
  const rows = offered.map((business, i): SmartSceneBusiness => {
    const { scVersion } = _initSmartProgram(business.businessId);
    const row = rowOf(business, i === 0, sceneType);
    const within = (business.subList ?? []).map((sub, index) => ({
      ...rowOf(sub, index === 0, sceneType),
      paraName: row.name,
      scVersion,
    }));
    return { ...row, isOpen: row.isOpen || row.key === base.key, alias, sceneTypeName, subList: within, scVersion };
  });
  const settings: SmartSceneBusiness = {
    name: I18n.t('common.setting'),
    type: I18n.t('common.configed'),
    isChecked: false,
    isOpen: false,
    key: set.key,
    scene: scene.sceneType,
    params: allBusinesses.length === 1 ? (allBusinesses[0]?.params ?? null) : null,
  };
  return [...(allBusinesses.length ? rows : [onlyNetwork(scene)]), settings];
};

const current = () => store.getState().internet.smartSceneArray as SmartSceneBusiness[];

type Known = Pick<NetworkRecord, 'lnid'>;

/** Networks that have been changed since their programmes were read. */
const outdatedNetworks = new Set<string>();

/** Call it after a change that may start or end a programme: the network's programmes are then read again. */
export const expectPrograms = ({ lnid }: Known) => void outdatedNetworks.add(lnid);

const isListed = ({ lnid }: Known, fromNimbo: boolean): boolean => {
  const [firstBusiness] = current();
  return firstBusiness?.lnid === lnid && firstBusiness.fromNimbo === fromNimbo && !firstBusiness.isUnread;
};

/** Whether the store has the present programmes of this network, for the same way of access. */
export const hasProgramsOf = (network: Known, fromNimbo: boolean): boolean =>
  isListed(network, fromNimbo) && !outdatedNetworks.has(network.lnid);

/** The cloud's last answer that told of a network's programmes. */
let lastScene: { lnid: string; scene: Scene } | undefined;

const tells = ({ success, businessList, supportSmartScene }: Scene) =>
  success && (!!businessList || supportSmartScene !== undefined);

/** Keeps the user's selection when the list is read again. */
const keepChoice = (rows: SmartSceneBusiness[], before: SmartSceneBusiness[]): SmartSceneBusiness[] => {
  const chosen = before.find(({ isChecked }) => isChecked)?.key;
  if (!rows.some(({ key }) => key === chosen)) return rows;
  return rows.map((row) => {
    const within = before.find(({ key }) => key === row.key)?.subList ?? [];
    return {
      ...row,
      isChecked: row.key === chosen,
      ...(row.subList?.length && { subList: keepChoice(row.subList, within) }),
    };
  });
};

/** Reads the network's scene and programmes. */
export const askForScene = (network: NetworkRecord) => callInTenant(network, () => getSmartScene(network));

const ANSWER_LIFETIME_MS = 8000;

let recentAnswer: { lnid: string; until: number; answer: Promise<Scene> } | undefined;

/**
 * Returns the answer that the network's page has just asked for, so that the plan needn't ask again. Works only once: when the
 * plan is read again, it asks the cloud.
 */
export const takeScene = async (network: NetworkRecord): Promise<Scene> => {
  const { lnid, until = 0, answer } = recentAnswer ?? {};
  recentAnswer = undefined;
  const given = lnid === network.lnid && Date.now() < until ? await answer : undefined;
  return given?.success ? given : askForScene(network);
};

let lastReadId = 0;

/**
 * Reads the network's programmes into the store. If several reads run at the same time, the one that began last counts. `answer`:
 * a request that has been sent already.
 */
export const initSmartScene = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  answer = network.nimboGroupId ? askForScene(network) : undefined,
): Promise<void> => {
  const readId = ++lastReadId;
  if (!answer) {
    if (current().length) store.dispatch(appActions.setSmartSceneArray([]));
    return;
  }
  const { lnid } = network;
  const isDue = outdatedNetworks.delete(lnid);
  recentAnswer = { lnid, until: Date.now() + ANSWER_LIFETIME_MS, answer };
  const reply = await answer;
  const isTold = tells(reply);
  if (!isTold && isDue) expectPrograms(network);
  if (readId !== lastReadId || (!isTold && isListed(network, fromNimbo))) return;
  if (isTold) lastScene = { lnid, scene: reply };
  const known = lastScene?.lnid === lnid ? lastScene.scene : undefined;
  const sceneFields = { lnid, fromNimbo, isUnread: !known };
  const rows = rowsOf(known ?? reply, fromNimbo).map((row) => ({ ...row, ...sceneFields }));
  const before = current();
  store.dispatch(appActions.setSmartSceneArray(before[0]?.lnid === lnid ? keepChoice(rows, before) : rows));
};
