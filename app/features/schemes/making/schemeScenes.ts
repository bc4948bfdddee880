import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import type { SceneRoomTemplate } from './schemeRecords';

type Room = Omit<SceneRoomTemplate, 'name'> & { key: string };

export type SchemeScene = {
  /** Its place in the table. */
  id: number;
  /** The cloud's name for it in every language: the `sceneType` of a quote, and the `scene` of a ready-made one. */
  type: string;
  name: string;
  /** The key of its text. */
  key: string;
  icon: string;
  /** The user can choose how the quote is made. Otherwise he only answers a few questions about the whole place. */
  isOpened: boolean;
  /** Ready-made quotes to choose from. Empty if there is only one. */
  grades: Grade[];
  /** The most people for whom a quote can be made. */
  staNmberMax: number;
  rooms: Room[];
  switchIs100M: boolean;
  /** Mbps of a switch's ports. */
  bandWidth: number;
  /** Asks whether layer 3 is needed. */
  switchIsLayerSelect: boolean;
  switchIs3Layer: boolean;
  switchIsManage: boolean;
  /** Mbps of the Internet line. */
  gatewayBandwidth: number;
};

/** The cloud's names for ready-made quotes in every language, by the keys of their texts. */
export const gradeTypes = {
  budget: '经济型酒店',
  business: '商务酒店',
  luxury: '豪华酒店',
  team: '小型团队',
  company: '中型企业',
  headquarters: '大型企业',
  flat: '大平层',
  villa: '别墅',
  estate: '庄园',
};

type Grade = keyof typeof gradeTypes;

export const VILLA = '别墅或大平层';

const onWall = { isApTypeWall: true, isApTypeCelling: true, apDefault: 'wall' } as const;
const onCeiling = { isApTypeCelling: true, apDefault: 'double' } as const;
const people = (peopleDefault: number) => ({ isPeopleType: true, peopleDefault, isCounted: true });

const simple = {
  switchIs100M: false,
  bandWidth: 1000,
  switchIsLayerSelect: false,
  switchIs3Layer: false,
  switchIsManage: false,
  gatewayBandwidth: 200,
};
const large = { ...simple, switchIsLayerSelect: true, switchIsManage: true, gatewayBandwidth: 500 };

/** The kinds of places, each with its usual rooms and network. */
const scenes: Omit<SchemeScene, 'id' | 'name'>[] = [
  {
    type: '酒店',
    key: 'hotel',
    icon: 'bed',
    isOpened: true,
    grades: ['budget', 'business', 'luxury'],
    staNmberMax: 1000,
    rooms: [
      { key: 'guestRoom', number: 30, portNumber: 1, ...onWall, ...people(2) },
      { key: 'meeting', number: 1, portNumber: 2, ...onCeiling, ...people(20) },
      { key: 'lobby', number: 1, portNumber: 2, ...onCeiling },
    ],
    ...large,
  },
  {
    type: '办公',
    key: 'office',
    icon: 'office-building',
    isOpened: true,
    grades: ['team', 'company', 'headquarters'],
    staNmberMax: 500,
    rooms: [
      { key: 'openOffice', number: 1, portNumber: 0, ...onCeiling, ...people(40) },
      { key: 'meeting', number: 2, portNumber: 1, ...onCeiling, ...people(10) },
      { key: 'singleOffice', number: 4, portNumber: 1, ...onWall, isCounted: true },
    ],
    ...large,
  },
  {
    type: VILLA,
    key: 'villa',
    icon: 'home',
    isOpened: true,
    grades: ['flat', 'villa', 'estate'],
    staNmberMax: 60,
    rooms: [
      { key: 'livingRoom', number: 1, portNumber: 2, ...onCeiling },
      { key: 'bedroom', number: 4, portNumber: 1, ...onWall },
      { key: 'study', number: 1, portNumber: 2, ...onWall },
    ],
    ...simple,
  },
  {
    type: '餐厅或门店',
    key: 'restaurant',
    icon: 'silverware-fork-knife',
    isOpened: true,
    grades: [],
    staNmberMax: 300,
    rooms: [
      { key: 'diningRoom', number: 1, portNumber: 1, ...onCeiling, ...people(60) },
      { key: 'privateRoom', number: 4, portNumber: 0, ...onWall, ...people(8) },
      { key: 'till', number: 1, portNumber: 4, ...onWall, isCounted: true },
    ],
    ...simple,
  },
  {
    type: '足浴或洗浴',
    key: 'footBath',
    icon: 'spa',
    isOpened: true,
    grades: [],
    staNmberMax: 300,
    rooms: [
      { key: 'treatmentRoom', number: 12, portNumber: 1, ...onWall, ...people(3) },
      { key: 'lobby', number: 1, portNumber: 2, ...onCeiling, ...people(20) },
    ],
    ...simple,
  },
  {
    type: '通用场所',
    key: 'general',
    icon: 'store',
    isOpened: false,
    grades: [],
    staNmberMax: 300,
    rooms: [{ key: 'place', number: 1, portNumber: 0, ...onCeiling }],
    ...simple,
  },
];

/** All kinds of places for which quotes are made. */
export const schemeScenes: SchemeScene[] = scenes.map((scene, id) => ({ ...scene, id, name: scene.type }));

/** Returns the place's name. The international edition has its own. */
export const sceneLabel = ({ id, key }: SchemeScene): string =>
  I18n.t(Constant.isIntlVersion() ? `MakeSchemesIntl.scenes.${id}.name` : `makeSchemes.${key}`);

/** Returns the name of a quote's kind of place. */
export const sceneName = (sceneType?: string): string => {
  const scene = schemeScenes.find(({ type }) => type === sceneType);
  return scene ? sceneLabel(scene) : (sceneType ?? '');
};

/** Returns the icon of a kind of place, also for unknown ones. */
export const sceneIcon = (sceneType?: string): string =>
  schemeScenes.find(({ type }) => type === sceneType)?.icon ?? 'clipboard-list';

/** Returns the kinds of rooms in a scene, named in the current language. */
export const roomsNameList = ({ rooms }: SchemeScene): SceneRoomTemplate[] =>
  rooms.map(({ key, ...room }) => ({ ...room, name: I18n.t(`makeSchemes.${key}`) }));
