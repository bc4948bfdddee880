import { I18n } from '#/core/text/I18n';
import { kestroCmdArr } from './batch';
import { as, deviceCommand, type Host, type Sid, whole } from './deviceCommand';
import { type Stamps, stamp } from './stamp';

/** How a gateway shares its traffic among its WAN lines. */
export type LineBalancing = Partial<Stamps> & {
  enable?: '1' | '0';
  mode?: 'weight' | 'master';
  policy?: 'session' | 'sip';
  intf_cnt?: number;
  weight_list?: { ifname: string; w: number | string }[];
  /** `m`: "1" for a main line, "0" for one that waits until these fail. */
  master_list?: { ifname: string; m: number | string; w: number | string }[];
  [field: string]: unknown;
};

/** Whose addresses go over which line, one provider for each. Older gateways tell of two lines as `wan` and `wan1`. */
export type ProviderRoutes = {
  enable?: '1' | '0';
  isp_list?: { isp: string }[];
  wan?: string;
  wan1?: string;
  [field: string]: unknown;
};

/** The state of the route database and of the line balancing, as two replies in this order. */
export const kestroGetWanAdvancedConfig = (sid: Sid) =>
  kestroCmdArr(
    sid,
    [
      { method: 'devSta.get', params: { module: 'route_db', data: { func: 'state' } } },
      { method: 'devSta.get', params: { module: 'mllb' } },
    ],
    false,
    false,
  );

/** Which provider's addresses go over which line. */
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

const quick = {
  timeout: 5000,
  module: 'mllb',
  needsData: 'utils.netPoorTip5',
  form: 'tolerant',
  fallback: 'utils.invalidThisOperateNowTip3',
} as const;

/** These two give undefined when the gateway refused. */
export const kestroGetMllb = deviceCommand((sid: Sid, query?: object) => ({
  ...quick,
  sid,
  method: 'devConfig.get',
  data: query,
}));

export const kestroSetMllb = deviceCommand((sid: Sid, document: LineBalancing) => ({
  ...quick,
  sid,
  method: 'devConfig.set',
  data: stamp({ ...document, version: '1.0.0' }),
  result: whole,
}));

const readMllb = deviceCommand((host: Host, sid: Sid, query?: object) => ({
  host,
  sid,
  timeout: 5000,
  method: 'devConfig.get',
  module: 'mllb',
  data: query,
  form: 'record',
  result: as<LineBalancing>,
  failure: () => ({ code: -2001 }),
}));

/** `code` is -2001 when no answer came, and -1 for an answer that holds nothing. */
export const kestroGetMllbUrl = async (host: Host, sid: Sid, query?: object) => {
  const reply = await readMllb(host, sid, query);
  if (reply.code || reply.data) return reply;
  return { code: -1, success: false, msg: I18n.t('utils.netPoorTip5') };
};
