import { getDevicesList } from '#/model/devices/getDevicesList';
import { networkOf, onSite } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Device, Doc, World } from '../../../simulator/world';
import type { Sim } from './Change';

export const HOTEL = 'harborview0001';
export const OFFICE = 'maplestreet001';

/** What the devices of a place share. */
export const sharedAt = (world: World, lanId: string): Doc => {
  const lan = world.lans.find(({ id }) => id === lanId);
  if (!lan) throw new Error(`There is no place ${lanId}.`);
  return lan.documents;
};

export const deviceOf = ({ world }: Sim, lnid: string, productType: string): Device => {
  const found = world.devices.find((one) => one.networkId === lnid && one.productType === productType);
  if (!found) throw new Error(`${lnid} has no ${productType}.`);
  return found;
};

/** A network with its devices, as its page hands it on: through the cloud, or on site with a session. */
export const openNetwork = async (sim: Sim, lnid: string, fromNimbo = true): Promise<NetworkRecord> => {
  const network = fromNimbo ? networkOf(sim, lnid) : await onSite(sim, lnid);
  const { deviceList } = await getDevicesList(network, true);
  const gateways = deviceList.filter(({ productType }) => /^(VUX|GATEWAY)$/.test(productType ?? ''));
  return { ...network, deviceList, gwLayerDevices: gateways, mainDeviceSn: gateways[0]?.serialNumber };
};
