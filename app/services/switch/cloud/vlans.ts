import { Urls } from '#/core/constants/Urls';
import type { CloudRequest } from '#/services/cloud/cloudCall';
import { switchRead, switchWrite } from './calls';

const { nimboPath } = Urls;

/** `ports`: the members' aliases, joined by commas. */
type CloudVlan = { vlanId: number; ports: string };

export const getVlanList = switchRead(
  'utils.getVlanListFail',
  (sn: string): CloudRequest<{ vlanList: CloudVlan[] }> => ({
    method: 'GET',
    route: nimboPath.getVlanList(sn),
    quiet: true,
    mayLack: ['vlanList'],
  }),
  ({ vlanList }) => vlanList,
);

export const addVlanRequest = switchWrite('utils.newAddVlanFail', (sn: string, vlan: number | string) => ({
  method: 'POST',
  route: nimboPath.addVlan(sn, vlan),
  data: {},
  quiet: true,
}));

export const delVlanRequest = switchWrite('utils.delVlanFail', (sn: string, vlan: number | string) => ({
  method: 'DELETE',
  route: nimboPath.delVlan(sn, vlan),
  data: {},
  quiet: true,
}));

/** Managed, or plug and play. */
export type VlanMode = 'MANAGE' | 'FOOL';

/** `code` 5: the user may only read. */
export const getVlanMode = switchRead(
  'utils.vlanModeFail',
  (sn: string): CloudRequest<{ vlanMode: VlanMode }> => ({
    method: 'GET',
    route: nimboPath.getVlanMode(sn),
    quiet: true,
    mayLack: ['vlanMode'],
  }),
  ({ vlanMode }) => vlanMode,
);

export const setVlanModeRequest = switchWrite(
  'utils.updateVlanModeFail',
  (data: { sn: string; vlanMode: VlanMode }) => ({ method: 'PUT', route: nimboPath.setVlanMode, data, quiet: true }),
);
