import { as, deviceCommand, type Host, type ModuleFields, type Sid } from './deviceCommand';

export const getKestroZoMesh = deviceCommand({
  method: 'devConfig.get',
  module: 'mesh',
  form: 'record',
  result: as<{ rlink_enable: 'true' | 'false' } | undefined>,
});

export const setKestroZoMesh = deviceCommand((host: Host, sid: Sid, isOn: boolean) => ({
  host,
  sid,
  method: 'devConfig.set',
  module: 'mesh',
  data: { rlink_enable: isOn ? 'true' : 'false' } satisfies ModuleFields,
  form: 'record',
}));

const pairing = { timeout: 15000, module: 'meshpair', form: 'record' } as const;

/** The routers near by that can be paired. */
export const getMeshDevices = deviceCommand({
  ...pairing,
  method: 'devSta.get',
  data: { routelist: '' } satisfies ModuleFields,
});

export const getMeshStatus = deviceCommand({
  ...pairing,
  method: 'devSta.get',
  data: { pairstatus: '' } satisfies ModuleFields,
});

export const setMeshDevice = deviceCommand((host: Host, sid: Sid, choicepair: string[]) => ({
  ...pairing,
  host,
  sid,
  method: 'devSta.set',
  data: { choicepair },
  once: true,
}));
