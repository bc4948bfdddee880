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

const stateTextOf = (isInUse?: boolean) => I18n.t(isInUse ? 'common.configured' : 'NetSceneSmart.notInUse');

const rowOf = (business: CloudBusiness, isChecked: boolean, scene: string): SmartSceneBusiness => ({
  name: programName(business.businessId, business.businessName),
  type: stateTextOf(business.hasConfigured),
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

/** Returns the row for a network without programmes. */
const networkRowOf = (scene: Scene): SmartSceneBusiness => ({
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

/** Returns the row that changes the scene. */
const settingsRowOf = (scene: Scene): SmartSceneBusiness => {
  const businesses = scene.businessList ?? [];
  return {
    name: I18n.t('common.setting'),
    type: I18n.t('common.configed'),
    isChecked: false,
    isOpen: false,
    key: set.key,
    scene: scene.sceneType,
    params: businesses.length === 1 ? (businesses[0]?.params ?? null) : null,
  };
};

/**
 * Returns the tabs at the top of a project's page: one for each programme that the cloud offers for it, and last the
 * one for the settings. Without programmes, there is one for the network in their place. `fromNimbo`: the phone reaches
 * the project through the cloud.
 */
export const rowsOf = (scene: Scene, fromNimbo: boolean): SmartSceneBusiness[] => {
  const { sceneType = 'COMMON', sceneTypeName } = scene;
  const businesses = scene.businessList ?? [];
  if (!businesses.length) return [networkRowOf(scene), settingsRowOf(scene)];

  // Tunnels work only through the cloud.
  const offeredBusinesses = businesses.filter(({ businessId }) => fromNimbo || businessId !== customTunnel.key);
  const alias = aliasOf(scene);
  const rows = offeredBusinesses.map((business, index): SmartSceneBusiness => {
    const { scVersion } = _initSmartProgram(business.businessId);
    const row = rowOf(business, index === 0, sceneType);
    const subList = (business.subList ?? []).map((subBusiness, subIndex) => ({
      ...rowOf(subBusiness, subIndex === 0, sceneType),
      paraName: row.name,
      scVersion,
    }));
    return { ...row, isOpen: row.isOpen || row.key === base.key, alias, sceneTypeName, subList, scVersion };
  });
  return [...rows, settingsRowOf(scene)];
};

const currentRows = () => store.getState().internet.smartSceneArray as SmartSceneBusiness[];

type NetworkId = Pick<NetworkRecord, 'lnid'>;

/** Networks that have been changed since their programmes were read. */
const outdatedNetworks = new Set<string>();

/** Call it after a change that may start or end a programme: the network's programmes are then read again. */
export const markProgramsOutdated = ({ lnid }: NetworkId) => void outdatedNetworks.add(lnid);

/** Whether the store has programmes of this network, read for the same way of access. */
const isListed = ({ lnid }: NetworkId, fromNimbo: boolean): boolean => {
  const [firstRow] = currentRows();
  return firstRow?.lnid === lnid && firstRow.fromNimbo === fromNimbo && !firstRow.isUnread;
};

/** The same, unless they may have changed since. */
export const hasProgramsOf = (network: NetworkId, fromNimbo: boolean): boolean =>
  isListed(network, fromNimbo) && !outdatedNetworks.has(network.lnid);

/** The cloud's last answer that told of a network's programmes. */
let lastScene: { lnid: string; scene: Scene } | undefined;

/** Whether an answer tells the network's programmes, even if there are none. */
const hasProgramList = ({ success, businessList, supportSmartScene }: Scene) =>
  success && (!!businessList || supportSmartScene !== undefined);

/** Keeps the user's selection when the list is read again, also within groups. */
const withOldSelection = (rows: SmartSceneBusiness[], oldRows: SmartSceneBusiness[]): SmartSceneBusiness[] => {
  const selectedKey = oldRows.find(({ isChecked }) => isChecked)?.key;
  if (!rows.some(({ key }) => key === selectedKey)) return rows;
  return rows.map((row) => {
    const selectedRow = { ...row, isChecked: row.key === selectedKey };
    if (!row.subList?.length) return selectedRow;
    const oldSubList = oldRows.find(({ key }) => key === row.key)?.subList ?? [];
    return { ...selectedRow, subList: withOldSelection(row.subList, oldSubList) };
  });
};

/** Reads the network's scene and programmes. */
export const askForScene = (network: NetworkRecord) => callInTenant(network, () => getSmartScene(network));

const ANSWER_LIFETIME_MS = 8000;

let recentAnswer: { lnid: string; until: number; answer: Promise<Scene> } | undefined;

/**
 * Returns the answer that the network's page has just asked for, so that the plan needn't ask again. Works only once:
 * when the plan is read again, it asks the cloud.
 */
export const takeScene = async (network: NetworkRecord): Promise<Scene> => {
  const { lnid, until = 0, answer } = recentAnswer ?? {};
  recentAnswer = undefined;
  const isRecent = lnid === network.lnid && Date.now() < until;
  const scene = isRecent ? await answer : undefined;
  return scene?.success ? scene : askForScene(network);
};

/** The network whose programmes were asked for last. */
let lastLnid: string | undefined;

/**
 * Reads the programmes that the cloud offers for a project, and puts the tabs for them into the store. If the answer
 * doesn't list them, the tabs stay as they were read before. A project that isn't in the cloud has no tabs. `answer`:
 * the cloud's answer, if it has been asked already.
 */
export const initSmartScene = async (
  network: NetworkRecord,
  fromNimbo: boolean,
  answer = network.nimboGroupId ? askForScene(network) : undefined,
): Promise<void> => {
  const { lnid } = network;
  lastLnid = lnid;
  if (!answer) {
    if (currentRows().length) store.dispatch(appActions.setSmartSceneArray([]));
    return;
  }
  recentAnswer = { lnid, until: Date.now() + ANSWER_LIFETIME_MS, answer };
  const scene = await answer;
  // The user has opened another project.
  if (lnid !== lastLnid) return;
  if (hasProgramList(scene)) {
    lastScene = { lnid, scene };
    outdatedNetworks.delete(lnid);
  } else if (isListed(network, fromNimbo)) return;

  const knownScene = lastScene?.lnid === lnid ? lastScene.scene : undefined;
  const networkFields = { lnid, fromNimbo, isUnread: !knownScene };
  const rows = rowsOf(knownScene ?? scene, fromNimbo).map((row) => ({ ...row, ...networkFields }));
  const oldRows = currentRows();
  const isSameNetwork = oldRows[0]?.lnid === lnid;
  store.dispatch(appActions.setSmartSceneArray(isSameNetwork ? withOldSelection(rows, oldRows) : rows));
};
