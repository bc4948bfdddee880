import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** How a gateway shares its traffic among its WAN lines. */
export type LineBalancing = Partial<Stamps> & {
  enable?: '1' | '0';
  mode?: 'weight' | 'master';
  policy?: 'session' | 'sip';
  intf_cnt?: number;
  weight_list?: { ifname: string; w: number | string }[];
  /** `m`: "1" for a main line, "0" for a backup line. */
  master_list?: { ifname: string; m: number | string; w: number | string }[];
  [field: string]: unknown;
};

/** Which provider's addresses go over which line. Older gateways report two lines as `wan` and `wan1`. */
export type ProviderRoutes = {
  enable?: '1' | '0';
  isp_list?: { isp: string }[];
  wan?: string;
  wan1?: string;
  [field: string]: unknown;
};

export const kestroGetWanRouteDbConfig = deviceCommand({
  method: 'devSta.get',
  module: 'route_db',
  data: { func: 'state' },
  form: 'record',
  result: as<ProviderRoutes>,
});

export const kestroSetWanRouteDbConfig = deviceCommand((host: Host, sid: Sid, settings: object, slow?: boolean) => ({
  host,
  sid,
  slow,
  method: 'devConfig.set',
  module: 'route_db',
  data: { func: 'set', ...settings },
  form: 'record',
}));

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
