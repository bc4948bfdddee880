import { atCloud } from '#/model/cloud/atCloud';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { cleanClients } from '#/services/cloud/clients';
import { demandList } from '#/services/cloud/cloudCall';
import { getDevCurrentStaCount, getDevCurrentStaList } from '#/services/cloud/deviceClients';
import { getApChnlutiHistory } from '#/services/cloud/optimisation';
import {
  getSmartSceneHdwDevInfo,
  getSmartSceneHdwOverview,
  type HighDensityPlan,
  type HighDensityRadio,
} from '#/services/cloud/smartScene';
import { DEFAULT_SLOW_LIMIT, type DensitySta } from './rates';

// A room with many clients has up to four access points, each at a numbered place. These functions throw with a text.

export type PlannedPoint = HighDensityPlan['devConfs'][number];

/** `places` are in the order of their numbers. */
export type Room = { isSquare: boolean; slowLimit: number; places: PlannedPoint[] };

/** `places` is empty if the room has not been planned yet. */
export const getHighDensityDetail = async (network: NetworkRecord): Promise<Room> => {
  const { data } = await atCloud(network, getSmartSceneHdwOverview);
  const { placeMode = 'SQUARE', badStaAvgRate, devConfs } = data ?? {};
  return {
    isSquare: placeMode === 'SQUARE',
    slowLimit: badStaAvgRate || DEFAULT_SLOW_LIMIT,
    places: [...(devConfs ?? [])].sort((a, b) => a.locationId - b.locationId),
  };
};

/** Unread counts are missing. */
export type CountedPoint = PlannedPoint & { normalRateCnt?: number; lowRateCnt?: number };

/** Reads the room, and how many clients at each place have a normal or a low rate. */
export const getHighDensityOverview = async (
  network: NetworkRecord,
): Promise<Omit<Room, 'places'> & { places: CountedPoint[] }> => {
  const room = await getHighDensityDetail(network);
  const replies = await inGroup(network, () =>
    Promise.all(room.places.map(({ sn }) => getDevCurrentStaCount(sn, room.slowLimit))),
  );
  const places = room.places.map((place, index) => {
    const counts = replies[index]?.data as { highRateCount: number; lowRateCount: number } | undefined;
    return { ...place, normalRateCnt: counts?.highRateCount, lowRateCnt: counts?.lowRateCount };
  });
  return { ...room, places };
};

export const getHdApStaList = async (network: NetworkRecord, sn: string): Promise<DensitySta[]> =>
  cleanClients(demandList((await atCloud(network, () => getDevCurrentStaList(sn))).list)) as DensitySta[];

/** How busy a channel was at a moment, in percent. */
export type Sample = { utilization: number; updateTime: number };

const getApChnlutiList = async (network: NetworkRecord, sn: string, radioId: number): Promise<Sample[] | undefined> => {
  const { success, data } = await inGroup(network, () => getApChnlutiHistory({ sn, radio_id: radioId }));
  return success ? ((data ?? []) as Sample[]) : undefined;
};

/** A radio with a day of its channel, newest last. `chnlutiList` is missing if it was not read. */
export type Radio = HighDensityRadio & { chnlutiList?: Sample[] };

export const readRadios = async (network: NetworkRecord, { sn, groupId }: PlannedPoint): Promise<Radio[]> => {
  const { data } = await atCloud(network, (group) => getSmartSceneHdwDevInfo(sn, group, groupId));
  const radioList: Radio[] = [];
  for (const radio of data ?? []) {
    radioList.push({ ...radio, chnlutiList: await getApChnlutiList(network, sn, radio.radioId) });
  }
  return radioList;
};
