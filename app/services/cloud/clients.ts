import { Urls } from '#/core/constants/Urls';
import {
  type CloudNetwork,
  type CloudRequest,
  type CloudResult,
  cloudCall,
  demandList,
  failed,
  given,
  route,
  send,
} from '#/services/cloud/cloudCall';
import { weakestFirst } from '#/services/weakestFirst';

/** A client of a network. */
export type CloudSta = {
  mac: string;
  /** The device that it is connected to. */
  sn?: string;
  userName?: string;
  alias?: string;
  manufacture?: string;
  /** Signal strength, a number as text. */
  rssi?: string | number;
  /** How long it has been here. */
  activeTime?: number;
};

const OWN_MAKER_NAMES = ['朗拓', 'Tolvar'];
const PLACEHOLDER_NAMES = ['-', '*', 'unknown'];

/** Removes the maker's own devices. Clients without an alias get their user name as alias. */
export const cleanClients = <C extends CloudSta>(list: C[]): C[] =>
  list
    .filter(({ manufacture }) => !OWN_MAKER_NAMES.includes(manufacture ?? ''))
    .map((client) => {
      const userName = PLACEHOLDER_NAMES.includes(client.userName ?? '') ? '' : client.userName;
      return { ...client, userName, ...(!client.alias && userName && { alias: userName }) };
    });

const readClients = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ list: CloudSta[] }> => ({
    method: 'GET',
    route: route`/logbiz/api/network/current/user/detail/all?group_id=${nimboGroupId}&access_token=`,
  }),
);

/**
 * Returns all clients of a network, or only those of the device in `deviceFilter`. `sortByRssi`: weakest signal first.
 */
export const getAllCurrentUserListDetailFromNimbo = async (
  network: CloudNetwork,
  sortByRssi = false,
  deviceFilter?: { sn?: string } | null,
): Promise<CloudResult<{ list: CloudSta[] }>> => {
  const { list: allClients, ...reply } = await readClients(network);
  if (!reply.success) return reply;
  try {
    const list = cleanClients(demandList(allClients)).filter(({ sn }) => !deviceFilter?.sn || sn === deviceFilter.sn);
    if (sortByRssi) list.sort(weakestFirst);
    return { ...reply, list };
  } catch (error) {
    return failed(error);
  }
};

/** A client as an access controller lists it: rates in Kbps, traffic in bytes. */
export type AcSta = {
  mac: string;
  ip: string;
  ssid: string;
  apMac: string;
  uplinkRate: number;
  downlinkRate: number;
  wifiUp: number;
  wifiDown: number;
};

type AcStaQuery = { sn: string; page: number; pageSize?: number; staMac?: string; staIp?: string };

/** The clients behind an access controller. Throws if the request fails. */
export const getAcStaListPage = ({ sn, page, pageSize = 300, staMac, staIp }: AcStaQuery) =>
  send<{ list: AcSta[]; totalCount: number }>({
    method: 'GET',
    route:
      Urls.nimboPath.getACStaList +
      route`?sn=${sn}&page_index=${page}&page_size=${pageSize}` +
      given('&mac=', staMac) +
      given('&ip=', staIp) +
      '&access_token=',
    timeout: 8000,
  });

/** How many clients each of the devices has. */
export const getStaInfoByDeviceSn = cloudCall(
  (snList: string[]): CloudRequest<{ dataList: { total: number }[] }> => ({
    method: 'GET',
    route: route`/logbiz/api/sta/device/user/count?sn_list=${snList}&access_token=`,
  }),
  ({ dataList }) => ({ dataList: dataList ?? [] }),
);
