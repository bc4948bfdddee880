import { messageOf } from './DeviceError';
import { as, deviceCommand } from './deviceCommand';

/** A wireless bridge, as the bridges of its place list it. */
export type BridgeEntry = {
  sn: string;
  mac: string;
  dev_type: string;
  hostname?: string;
  /** "0": it belongs to no network. */
  networkId: string;
  networkName: string;
};

/** The same with more about its link. `dch`: the channel that it had to leave for a radar, at `dtm`. */
export type BridgeDetail = BridgeEntry & { dch?: string | number; dtm?: string; [field: string]: unknown };

type Links<T> = { code: 0; wdsList: T[]; msg?: undefined } | { code: -1; wdsList?: undefined; msg: string };

const links = { method: 'devSta.get', noParse: true, form: 'guarded', needsData: true } as const;

type Short = { sn: string; mac: string; dt: string; hn: string; nid: string; nn: string };
const readLite = deviceCommand({
  ...links,
  module: 'wds_list_lite',
  result: ({ list_all }: { list_all: { list_pair: Short[] }[] }) =>
    list_all.map(({ list_pair }) => ({
      list_pair: {
        deviceList: list_pair.map(
          ({ sn, mac, dt, hn, nid, nn }): BridgeEntry => ({
            ...{ sn, mac, dev_type: dt, hostname: hn, networkId: nid, networkName: nn },
          }),
        ),
      },
    })),
});
const readAll = deviceCommand({
  ...links,
  module: 'wds_list_all',
  result: as<{ list_all: { list_pair: BridgeDetail[] }[] }>,
});

const told = async <T>(read: () => Promise<T[]>): Promise<Links<T>> => {
  try {
    return { code: 0, wdsList: await read() };
  } catch (error) {
    return { code: -1, msg: messageOf(error) };
  }
};

/** The pairs of bridges that a bridge knows, at its own place. */
export const getWdsListInfoLite = (weburl: string, sid: string) => told(() => readLite(weburl, sid, true));

/** The same with all that it knows of their links. */
export const getWdsListInfo = (weburl: string, sid: string) =>
  told(async () => (await readAll(weburl, sid, true)).list_all);
