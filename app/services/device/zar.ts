import { as, deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';

/** Starts the one-key optimisation of the network's Wi-Fi. */
export const startKestroZar = deviceCommand((sid: Sid, host?: Host) => ({
  sid,
  host,
  method: 'devConfig.set',
  module: 'zar',
  data: { start: '1' } satisfies ModuleFields,
  form: 'record',
}));

/** "status": how far it is; "aplist": what it did; "is_need_zar": whether it may start. */
export type ZarQuery = { mode: 'status' | 'aplist' | 'is_need_zar' };

export const getKestroZarStatus = deviceCommand((sid: Sid, query: ZarQuery = { mode: 'status' }, host?: Host) => ({
  sid,
  host,
  method: 'devSta.get',
  module: 'zar',
  data: query,
  form: 'record',
}));

/** When it runs automatically. */
export type ZarTime = { enable: '1' | '0'; week: string; time: string };

export const getKestroZarTime = deviceCommand((sid: Sid, host?: Host) => ({
  sid,
  host,
  method: 'devConfig.get',
  module: 'zar_time',
  form: 'record',
  result: as<ZarTime | undefined>,
}));

export const setKestroZarTime = deviceCommand((sid: Sid, schedule: ZarTime, host?: Host) => ({
  sid,
  host,
  method: 'devConfig.set',
  module: 'zar_time',
  data: schedule,
  form: 'record',
}));
