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

type Client = Record<string, unknown>;

const numberOf = (value: unknown): number => Number(value) || 0;

const isKnownName = (name: string) => !!name && !/unknown/i.test(name);

/** Returns what the cloud's record of a client has under other names than a device's. */
const cloudFieldsOf = (client: Client) => {
  const rateFactor = Constant.isIntlVersion() ? 1 : 1024;
  const name = textOf(client.name);
  return {
    staType: textOf(client.clientType),
    ipT: textOf(client.userIp) || textOf(client.ip),
    uplinkRateT: formatUnit(numberOf(client.uplinkRate) * rateFactor),
    downlinkRateT: formatUnit(numberOf(client.downlinkRate) * rateFactor),
    activeTimeT: numberOf(client.activeTime),
    aliasNameShow: textOf(client.alias) || (isKnownName(name) ? name : macText(textOf(client.mac))),
  };
};

/** The same for a record that came from a device. */
const deviceFieldsOf = (client: Client) => {
  const name = textOf(client.hostName);
  const hasName = !!name && name !== '-' && name !== '*';
  return {
    staType: textOf(client.connectType),
    ipT: textOf(client.userIp),
    uplinkRateT: formatUnit(numberOf(client.flowUp)),
    downlinkRateT: formatUnit(numberOf(client.flowDown)),
    activeTimeT: numberOf(client.activeTime) * 1000,
    aliasNameShow: hasName ? name : macText(textOf(client.mac)),
  };
};

/** Returns what lists show of a client. `fromNimbo`: its record came from the cloud. */
export const transformStaInfo = (record: object, fromNimbo?: boolean): StaDisplayInfo => {
  const client = record as Client;
  return {
    band: client.band as string | undefined,
    rssi: (client.rssi ?? '') as number | string,
    mac: textOf(client.mac),
    channel: (client.channel ?? '') as number | string,
    onlineTime: client.onlineTime as number | string | undefined,
    sn: client.sn as string | undefined,
    ...(fromNimbo ? cloudFieldsOf(client) : deviceFieldsOf(client)),
  };
};

/** Returns the name under which a client is shown. */
export const clientName = (client: object, fromNimbo = true): string =>
  transformStaInfo(client, fromNimbo).aliasNameShow;
