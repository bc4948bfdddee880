import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Colors } from '#/core/constants/Colors';
import { plainModel } from '#/core/productTypes';
import { VLAN_PIECE_MODELS } from '#/model/catalog/models';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { kestroGetVlanPort, type PortState } from '#/services/device/ports';
import type { DevicePage } from '../common/devicePage';

type Vlan = { vlanid: string; port: string[] };
type VlanPiece = { index: number; id: string; color: string };

const palette = ['#DCE7FD', '#DDF2E6', '#FBE9CF', '#FADDDE', '#E8E0FA', '#D8F0F2'];
const UNTAGGED = '-1';

/** Returns for each LAN port the VLAN that it carries untagged, "0" for none. Ports of one VLAN share a colour. */
export const vlanPieces = (ports: PortState[], vlans: Vlan[]): VlanPiece[] => {
  if (!vlans.length) return [];
  const colors = new Map([['0', Colors.line1]]);
  return ports
    .filter(({ name }) => name.includes('LAN'))
    .map(({ portId }) => {
      const index = Number(portId) - 1;
      const id = vlans.find(({ port }) => port[index] === UNTAGGED)?.vlanid ?? '0';
      const color = colors.get(id) ?? palette[colors.size - 1] ?? Colors.bg3;
      colors.set(id, color);
      return { index, id, color };
    });
};

const readVlans = async ({ network, fromNimbo }: DevicePage): Promise<Vlan[]> => {
  if (!fromNimbo) {
    const { data } = await atMainDevice(network, (_, sid) => ensureSuccess(kestroGetVlanPort(sid)));
    return data?.list ?? [];
  }
  const sn = gatewaySnOf(network);
  const { data = [] } = await ensureSuccess(callInTenant(network, () => getSmartSceneVuPortVlan(sn)));
  return data.map(({ vlan, port }) => ({ vlanid: `${vlan}`, port }));
};

/** Reads the VLANs of the ports. Returns [] for models without them, or if they can't be read. */
export const readGatewayVlans = async (page: DevicePage): Promise<Vlan[]> => {
  if (!VLAN_PIECE_MODELS.includes(plainModel(page.item.productClass))) return [];
  return readVlans(page).catch((error) => {
    console.log('the VLANs of the ports could not be read', error);
    return [];
  });
};
