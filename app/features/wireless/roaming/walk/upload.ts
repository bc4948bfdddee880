import { Urls } from '#/core/constants/Urls';
import { getUUID } from '#/core/helpers/ids';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { commonPost } from '#/services/cloud/transport';
import type { RoamingEvent } from './RoamingEvent';

/** The service's own message, in every language. */
const FAILED = { code: -1, msg: '统计漫游数据错误' };

export const DATA_INTERVAL_SECONDS = 2;

/** What is told of the access point that the phone has left, and of the one that it has joined. */
type OfEach<Name extends string, Value> = { [Key in `${'pre' | 'next'}${Name}`]?: Value };

type RoamingFigures = OfEach<
  'Sn' | 'Bssid' | 'Frequency' | 'ProductClass' | 'DevCoverage' | 'DevRespRssi' | 'DevPwr',
  string
> &
  OfEach<'Rssi' | 'Channel', number> &
  OfEach<'RssiList' | 'PingList', number[]> & {
    dataInterval: number;
    lossPackage: number;
    timeDelay: string;
    ssidName: string;
  };

type RoamingRecord = Partial<RoamingFigures> & {
  userId?: string;
  /** The network in the cloud. */
  buildId?: number;
  measureId?: string;
  occurTime: number | string;
  scanRoamingData?: RoamingEvent['scanRoamingData'] | '';
  /** The kind of place. */
  sceneType?: string;
  roamComment?: string;
};

const send = async (eventList: RoamingRecord[]): Promise<{ code: number; msg: string }> => {
  if (!store.getState().app.phoneMac) store.dispatch(appActions.setPhoneMac(getUUID()));
  const path = '/nimbolog/api/upload/measure/roam/test';
  const { code, msg } = await commonPost(Urls.perfHost, path, { eventList }, {}, 30000, true);
  return { code, msg };
};

/** Uploads what `build` returns. Returns the service's error instead of throwing. */
const sendBuilt = async (build: () => RoamingRecord[]) => {
  try {
    return await send(build());
  } catch (error) {
    console.log('roaming data not sent', `${error}`);
    return FAILED;
  }
};

const ownerFieldsOf = ({ nimboUserId, nimboGroupId }: NetworkRecord): Pick<RoamingRecord, 'userId' | 'buildId'> => ({
  userId: store.getState().app.nimboAuth?.userFlag?.split('_')[1] || nimboUserId,
  buildId: nimboGroupId,
});

const changeFieldsOf = ({ measureId, nextMoment }: RoamingEvent): Pick<RoamingRecord, 'measureId' | 'occurTime'> => ({
  measureId,
  occurTime: nextMoment ?? '',
});

const commentOf = ({ roamingTips = [] }: RoamingEvent) =>
  roamingTips
    .filter(({ isChecked }) => isChecked)
    .map(({ value }) => value)
    .join(',');

/** The service knows two bands. */
const bandOf = (frequency?: number) => {
  if (!frequency) return '';
  return `${frequency}`.startsWith('2') ? '2.4G' : '5G';
};

const meanOf = (delays: number[]) => {
  const mean = delays.reduce((sum, delay) => sum + delay, 0) / delays.length;
  return mean ? mean.toFixed(2) : '';
};

/**
 * Returns what was measured at a change of access point, as the service stores it. `pre…` is the access point that the
 * phone has left, `next…` the one that it has joined.
 */
const figuresOf = (event: RoamingEvent, mainSsid = ''): RoamingFigures => {
  const { preDirectAP, directAP, rssi_xDataIndex: index } = event;
  const { rssi_yData: signal } = event.roamingDataItem;
  const { ping_yData: pings } = event.roamingPingItem;
  // The last sample isn't sent.
  const lastIndex = Math.max((signal.length || pings.length) - 1, 0);
  return {
    preSn: preDirectAP?.serial_num ?? '',
    preRssi: signal[index - 1],
    preBssid: event.prevBssid,
    preChannel: event.prevChannel,
    preFrequency: bandOf(event.prevFrequency),
    preProductClass: preDirectAP?.product_class ?? '',
    nextSn: directAP.serial_num,
    nextRssi: signal[index + 1],
    nextBssid: event.nextBssid,
    nextChannel: event.nextChannel,
    nextFrequency: bandOf(event.nextFrequency),
    nextProductClass: directAP.product_class,
    preRssiList: signal.slice(0, index + 1),
    prePingList: pings.slice(0, index + 1),
    nextRssiList: signal.slice(index + 1, lastIndex),
    nextPingList: pings.slice(index + 1, lastIndex),
    dataInterval: DATA_INTERVAL_SECONDS,
    lossPackage: event.packetLoss,
    timeDelay: meanOf(pings),
    ssidName: mainSsid,
    preDevCoverage: event.preDevCoverage,
    preDevRespRssi: event.preDevRespRssi,
    preDevPwr: event.preDevPwr,
    nextDevCoverage: event.nextDevCoverage,
    nextDevRespRssi: event.nextDevRespRssi,
    nextDevPwr: event.nextDevPwr,
  };
};

/** A record has only one kind of content. */
const contentOf = (event: RoamingEvent, scene: string | undefined, mainSsid?: string): Partial<RoamingRecord> => {
  const { type, scanRoamingData } = event;
  if (type !== 'roaming') return { scanRoamingData: scanRoamingData ?? '' };
  if (scene) return { sceneType: scene };
  if (scanRoamingData) return { scanRoamingData };
  const roamComment = commentOf(event);
  return roamComment ? { roamComment } : figuresOf(event, mainSsid);
};

/** Uploads changes of access point. `choice`: the kind of place that the user named at the end. */
export const _collectData = (
  network: NetworkRecord,
  events: RoamingEvent[],
  choice: { selectChannel: string } | null = null,
) =>
  sendBuilt(() => {
    const ownerFields = ownerFieldsOf(network);
    return events.map(
      (event): RoamingRecord => ({
        ...ownerFields,
        ...changeFieldsOf(event),
        ...contentOf(event, choice?.selectChannel, network.mainSsid),
      }),
    );
  });

/** Uploads the user's comment on each change. */
export const _collectDataRoamingCommon = (network: NetworkRecord, events: RoamingEvent[]) =>
  sendBuilt(() => {
    const ownerFields = ownerFieldsOf(network);
    return events
      .filter(({ type }) => type === 'roaming')
      .map(
        (event): RoamingRecord => ({
          ...ownerFields,
          ...changeFieldsOf(event),
          measureId: event.measureId || `${event.directAP.serial_num}_${Date.now()}`,
          roamComment: commentOf(event),
        }),
      );
  });
