import { type CloudRequest, cloudCall, failText, type GroupId, moveToData, route } from '#/services/cloud/cloudCall';

// What the cloud learns about a network's cables before it configures a scene, and the run that this belongs to.

const slow = { timeout: 30000, wait: 30000 };

/** A port of the gateway, numbered from 1. `type` is "LAN" or "WAN", in upper or lower case. */
export type GatewayPort = { type: string; port: string; alias: string };

export const getGwPortStatus = cloudCall(
  (sn: string): CloudRequest<{ data: GatewayPort[] }> => ({
    method: 'GET',
    route: route`/service/api/gateway/intf/info/${sn}?access_token=`,
    failure: failText('utils.getDevConfigPortFail'),
  }),
  moveToData,
);

/** The serial numbers of the switches to which users' devices connect. */
export const getEdgeSwitch = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: string[] }> => ({
    method: 'GET',
    route: route`/service/api/topology/info/${groupId}/accesssws?access_token=`,
    failure: failText('utils.getSwitchSnFail'),
  }),
  moveToData,
);

/** MACs in the dotted form. */
export type GatewayTables = {
  arpList: { address: string; hardware: string; intf: string }[];
  dhcpList: { address: string; hardware: string }[];
};

/** Sends the gateway's address tables to the cloud. */
export const triggerTaz = cloudCall(
  (sn: string, tables: GatewayTables) => ({
    method: 'POST',
    route: route`/service/api/sceneconfv2/probe/${sn}?access_token=`,
    data: tables,
    timeout: 15000,
    wait: 15000,
    failure: failText('utils.manualUploadArpFail'),
  }),
  (reply) => reply,
);

/** A device that the main device sees. Smart switches spell the last field as `devSn`. */
type SeenDevice = { devMac?: string } & ({ devSN: string } | { devSn: string });

/** Sends the devices that the main device sees to the cloud. */
export const sendNeighborInfo = cloudCall((sn: string, productType: string, neighbours: SeenDevice[]) => ({
  method: 'POST',
  route: route`/service/api/sceneconfv2/neibor/${sn}/${productType}/${sn}?access_token=`,
  data: neighbours,
  quiet: true,
  ...slow,
}));

/** The operation id (`opsid`) while no run measures how the network is set up. */
export const NO_RUN = -1;

/** Opens a run; `data` is its operation id. */
export const getMeasureId = cloudCall(
  (lnid: string | undefined, mainDeviceSn: string, mainProductType: string): CloudRequest<{ data: string }> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/measure/opsid?ln_id=${lnid}&up_sn=${mainDeviceSn}&dev_type=${mainProductType}&ops_type=sceneapp&access_token=`,
    data: {},
    quiet: true,
    ...slow,
  }),
);

/** Tells the run that the configuration has ended. */
export const endMeasure = cloudCall((opsid: string) => ({
  method: 'POST',
  route: route`/service/api/sceneconfv2/measure/ops/finishconf/${opsid}?access_token=`,
  data: {},
  quiet: true,
  ...slow,
}));
