import { Constant } from '#/core/constants/Constant';
import { formatUnit, textOf } from '#/core/helpers/data';
import { macText } from '#/core/helpers/mac';

/** How a client of the network shows in lists, whether its record came from the cloud or from a device. */
export type StaDisplayInfo = {
  ipT: string;
  uplinkRateT: string;
  downlinkRateT: string;
  band?: string;
  rssi: number | string;
  mac: string;
  channel: number | string;
  onlineTime?: number | string;
  sn?: string;
  /** Milliseconds. */
  activeTimeT: number;
  aliasNameShow: string;
  /** "wireless", "wire" or "unknow". */
  staType: string;
};

const number = (value: unknown): number => Number(value) || 0;

/** What to show of a client; `fromNimbo`: its record came from the cloud. */
export const transformStaInfo = (record: object, fromNimbo?: boolean): StaDisplayInfo => {
  const sta = record as Record<string, unknown>;
  const copied = {
    band: sta.band as string | undefined,
    rssi: (sta.rssi ?? '') as number | string,
    mac: textOf(sta.mac),
    channel: (sta.channel ?? '') as number | string,
    onlineTime: sta.onlineTime as number | string | undefined,
    sn: sta.sn as string | undefined,
  };
  if (fromNimbo) {
    const unit = Constant.isIntlVersion() ? 1 : 1024;
    const name = textOf(sta.name);
    return {
      ...copied,
      staType: textOf(sta.clientType),
      ipT: textOf(sta.userIp) || textOf(sta.ip),
      uplinkRateT: formatUnit(number(sta.uplinkRate) * unit),
      downlinkRateT: formatUnit(number(sta.downlinkRate) * unit),
      activeTimeT: number(sta.activeTime),
      aliasNameShow: textOf(sta.alias) || (/unknown/i.test(name) ? '' : name) || macText(copied.mac),
    };
  }
  const name = textOf(sta.hostName);
  return {
    ...copied,
    staType: textOf(sta.connectType),
    ipT: textOf(sta.userIp),
    uplinkRateT: formatUnit(number(sta.flowUp)),
    downlinkRateT: formatUnit(number(sta.flowDown)),
    activeTimeT: number(sta.activeTime) * 1000,
    aliasNameShow: name && name !== '-' && name !== '*' ? name : macText(copied.mac),
  };
};

/** Returns the name under which a client is shown. */
export const clientName = (client: object, fromNimbo = true): string =>
  transformStaInfo(client, fromNimbo).aliasNameShow;
