import { I18n } from '#/core/text/I18n';
import {
  type CloudNetwork,
  type CloudRequest,
  type CloudResult,
  cloudCall,
  type GroupId,
  given,
  route,
} from './cloudCall';

// Doors, cameras and gates of a residential area. Callers enter the network's tenant first.

const slow = { timeout: 30000, wait: 30000 };
const COMMUNITY = '/service/api/smartcommunity/community';

export type CommunityDevice = {
  id?: string | number;
  deviceIp?: string;
  deviceName?: string;
  /** The flat of an indoor unit. */
  roomNum?: string;
  /** "ON", "NEVER_ONLINE", or any other value for offline. */
  onlineStatus?: string;
};

export type WarningStatus = 'UNTREATED' | 'PROCESSING' | 'RECOVERED' | 'FURTHER_PROCESS';

export type CommunityWarning = {
  id: string | number;
  /** The kind of its device, as `nimboType`. */
  deviceType: string;
  deviceIp?: string;
  handleStatus: WarningStatus;
  warnCreateTime: number | string;
  warnLog: string;
};

/** The kinds of devices, in the order in which they are shown. `nimboType`: what the cloud calls them. */
export const COMMUNITY_TAB = [
  {
    detailType: 'building',
    get detailTypeName() {
      return I18n.t('SmartCommunity.tab1');
    },
    nimboType: 'entranceGuard',
  },
  {
    detailType: 'monitor',
    get detailTypeName() {
      return I18n.t('SmartCommunity.tab2');
    },
    nimboType: 'camera',
  },
  {
    detailType: 'gate',
    get detailTypeName() {
      return I18n.t('SmartCommunity.tab3');
    },
    nimboType: 'barrierGate',
  },
] as const;

export type CommunityKind = (typeof COMMUNITY_TAB)[number]['detailType'];

type Kind = 'entranceguard' | 'camera' | 'barriergate';
type State = 'Num' | 'OnlineNum' | 'OfflineNum' | 'NeverOnlineNum';

/** How many devices there are of each kind, and in which state. An absent number is 0. */
export type CommunityCounts = { [name in `${Kind}${State}`]?: number };

export const getSmartCommunityInfo = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ data: CommunityCounts }> => ({
    method: 'GET',
    route: `${COMMUNITY}/info${route`?group_id=${nimboGroupId}&access_token=`}`,
    data: {},
    ...slow,
  }),
);

export const getSmartCommunityWarnList = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ data: CommunityWarning[] }> => ({
    method: 'GET',
    route: `${COMMUNITY}/warnlist${route`?group_id=${nimboGroupId}&access_token=`}`,
    data: {},
    ...slow,
  }),
);

/** `type`: what the cloud calls the device's kind. Pages count from 1. */
type HistoryOf = { groupId: GroupId; type: string; id: string | number; page?: number; size?: number };

/** When a device went online or offline; the latest comes first. */
export type CommunityEvent = { status: string; time: number };

export const getSmartCommunityItemHistory = cloudCall(
  ({ groupId, type, id, page, size }: HistoryOf): CloudRequest<{ data: CommunityEvent[] }> => ({
    method: 'GET',
    route:
      `${COMMUNITY}/onoff_history${route`?group_id=${groupId}&type=${type}&id=${id}`}` +
      `${given('&page=', page || undefined)}${given('&size=', size || undefined)}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A place, and what it contains. */
export type Area<T> = { area_name: string; list?: T[] | null };

/** All devices of a kind: in one list, and sorted by their places. */
type CommunityList<Place> = { data: CommunityDevice[]; classifyDataNew: Place[] };

const infoRoute = (kind: Kind, groupId: GroupId, fields = '') =>
  `${COMMUNITY}/${kind}/info${route`?group_id=${groupId}`}${fields}&access_token=`;

const listOf = <Place, More = object>(kind: Kind, fields?: string) =>
  cloudCall(
    ({ nimboGroupId }: CloudNetwork): CloudRequest<CommunityList<Place> & More> => ({
      method: 'GET',
      route: infoRoute(kind, nimboGroupId, fields),
      data: {},
      quiet: true,
      ...slow,
    }),
  );

const changeOf = (kind: Kind) =>
  cloudCall(({ nimboGroupId }: CloudNetwork, data: Pick<CommunityWarning, 'id' | 'handleStatus'>) => ({
    method: 'PUT',
    route: infoRoute(kind, nimboGroupId),
    data,
    ...slow,
  }));

/** The door devices of a building: in flats, by unit and floor; at entrances, by unit; and the controllers. */
export type GuardGroup =
  | (Area<Area<Area<CommunityDevice>>> & { area_type: 'innerMachine' })
  | (Area<Area<CommunityDevice>> & { area_type: 'doorMachine' })
  | (Area<CommunityDevice> & { area_type: 'controler' });

type Floors = { buildingInfo: { build: string; floors?: string[] | null }[] };

export const getSmartCommunityBuildingGuard = listOf<Area<GuardGroup>, Floors>(
  'entranceguard',
  '&dataTypes=data,classifyDataNew,buildingInfo',
);
export const getSmartCommunityMonitor = listOf<Area<Area<CommunityDevice>>>('camera');
export const getSmartCommunityGate = listOf<Area<CommunityDevice>>('barriergate');
export const updateSmartCommunityBuildingGuard = changeOf('entranceguard');
export const updateSmartCommunityMonitor = changeOf('camera');
export const updateSmartCommunityGate = changeOf('barriergate');

/** How devices of a kind are read and changed. */
type KindRequests = {
  read: (network: CloudNetwork) => Promise<CloudResult<{ data: CommunityDevice[] }>>;
  update: ReturnType<typeof changeOf>;
};

const requestsByType = new Map<string, KindRequests>([
  ['entranceGuard', { read: getSmartCommunityBuildingGuard, update: updateSmartCommunityBuildingGuard }],
  ['camera', { read: getSmartCommunityMonitor, update: updateSmartCommunityMonitor }],
  ['barrierGate', { read: getSmartCommunityGate, update: updateSmartCommunityGate }],
]);

/** Stores how far a warning has been dealt with. */
export const setSmartCommunityWarnStatus = async (
  network: CloudNetwork,
  { id, deviceType }: Pick<CommunityWarning, 'id' | 'deviceType'>,
  handleStatus: WarningStatus = 'PROCESSING',
): Promise<CloudResult> => {
  const requests = requestsByType.get(deviceType);
  if (requests) return requests.update(network, { id, handleStatus });
  return { success: false, code: -1, msg: I18n.t('SmartCommunity.unknownClassWarn') };
};

/** Finds a device by its kind (`nimboType`) and its id, or its address if there is no id. */
export const getSmartCommunityItemInfo = async (
  network: CloudNetwork,
  { deviceType = '', deviceIp = '' }: { deviceType?: string; deviceIp?: string },
  id?: CommunityDevice['id'],
): Promise<CloudResult<{ itemInfo: CommunityDevice }>> => {
  const answer = await requestsByType.get(deviceType)?.read(network);
  if (answer?.success === false) return answer;
  const itemInfo = answer?.data?.find((device) => (id ? device.id === id : device.deviceIp === deviceIp));
  if (itemInfo?.id) return { success: true, code: 0, msg: '', itemInfo };
  return { success: false, code: -1, msg: I18n.t('SmartCommunity.unknownDev', { deviceIp }), itemInfo };
};
