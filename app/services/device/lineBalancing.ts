import { as, deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

export type LineName = 'wan' | 'wan1' | 'wan2' | 'wan3';

/**
 * How a gateway shares its traffic among its WAN lines. Older ones have no lists, but a field with the share of each
 * line.
 */
export type LineBalancing = Partial<Stamps & Record<LineName, number | string>> & {
  version?: string;
  enable?: '1' | '0';
  mode?: 'weight' | 'master';
  policy?: 'session' | 'sip';
  intf_cnt?: number;
  weight_list?: { ifname: string; w: number | string }[];
  /** `m`: "1" for a main line, "0" for a backup line. */
  master_list?: { ifname: string; m: number | string; w: number | string }[];
};

/** Which provider's addresses go over which line. Older gateways have no list, but a field for each line. */
export type ProviderRoutes = Partial<Record<LineName, string>> & {
  enable?: '1' | '0';
  isp_list?: { isp: string }[];
};

export const kestroGetWanRouteDbConfig = deviceCommand({
  method: 'devSta.get',
  module: 'route_db',
  data: { func: 'state' } satisfies ModuleFields,
  form: 'record',
  result: as<ProviderRoutes>,
});

export const kestroSetWanRouteDbConfig = deviceCommand(
  (host: Host, sid: Sid, settings: ProviderRoutes, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devConfig.set',
    module: 'route_db',
    data: { func: 'set', ...settings } satisfies ModuleFields & ProviderRoutes,
    form: 'record',
  }),
);

export const kestroGetWanMllbConfig = deviceCommand((host: Host, sid: Sid, _unused?: unknown, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devSta.get',
  module: 'mllb',
  form: 'record',
  result: as<LineBalancing>,
}));

export const kestroSetWanMllbConfig = deviceCommand(
  (host: Host, sid: Sid, document: LineBalancing, slow?: boolean) => ({
    host,
    sid,
    slow,
    method: 'devConfig.set',
    module: 'mllb',
    data: document,
    form: 'record',
  }),
);
