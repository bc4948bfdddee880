import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { networkOf, onSite } from '#/model/signIn.fixture';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { ssidsOf } from '../../../simulator/cloud/smartScene';
import type { Device, Doc, World } from '../../../simulator/world';
import type { Sim } from './Change';

export const HOTEL = 'harborview0001';
export const OFFICE = 'maplestreet001';
export const LIBRARY = 'citylibrary001';

/** Returns the documents that the devices of a place share. */
export const sharedAt = (world: World, lanId: string): Doc => {
  const lan = world.lans.find(({ id }) => id === lanId);
  if (!lan) throw new Error(`There is no place ${lanId}.`);
  return lan.documents;
};

export const deviceOf = ({ world }: Sim, lnid: string, productType: string): Device => {
  const foundDevice = world.devices.find((device) => device.networkId === lnid && device.productType === productType);
  if (!foundDevice) throw new Error(`${lnid} has no ${productType}.`);
  return foundDevice;
};

/** Removes the library's gateway, and makes an access point its main device. */
export const leadLibrary = ({ devices, lans }: World) => {
  const ownDevices = devices.filter(({ networkId }) => networkId === LIBRARY);
  const main = ownDevices.find(({ productType }) => productType === 'AP');
  for (const device of ownDevices) {
    if (device.productType === 'VUX') device.networkId = '';
    device.role = device === main ? 'master' : 'slave';
  }
  const site = lans.find(({ id }) => id === LIBRARY);
  if (site && main) site.mainSn = main.serialNumber;
};

/** Returns the library's devices as its setup finds them. */
export const libraryDevices = ({ devices }: World): DeviceRecord[] =>
  devices
    .filter(({ networkId }) => networkId === LIBRARY)
    .map(({ serialNumber, productType, productClass }) => ({
      ...{ serialNumber, productType, productClass, devMode: '', onlineStatus: 'ON' },
      commonType: productType === 'AP' ? 'AP' : 'SWITCH',
    }));

/** Gives each Wi-Fi a poster, and a login page if access points can show one. Deleted Wi-Fis have left theirs, too. */
export const welcomeGuests = (world: World, lnid: string): void => {
  const site = world.networks.find((network) => network.lnid === lnid);
  const types = world.devices.filter(({ networkId }) => networkId === lnid).map(({ productType }) => productType);
  // A home's Wi-Fis have fixed numbers, so none can inherit a poster.
  if (!site || types.includes('WIM')) return;
  const ssids = ssidsOf(world, site);
  const numbers = Array.from({ length: 16 }, (_, index) => index + 1);
  site.documents.posters = numbers.map((wlanId) => ({ wlanId, confTemplate: 'simple' }));
  if (!types.includes('AP')) return;
  const pages = numbers.map((number) => {
    const ssid = ssids.find(({ wlanId }) => Number(wlanId) === number)?.ssidName ?? 'Former';
    return [number, { ssid, seamless: 2, portalId: '7', zoneId: '' }];
  });
  site.documents.portal = Object.fromEntries(pages);
};

export const tenantOf = ({ world }: Sim, lnid: string): string | undefined => {
  const tenantId = world.networks.find((network) => network.lnid === lnid)?.tenantId;
  return world.tenants.find(({ id }) => id === tenantId)?.name;
};

/**
 * Returns a network with its devices, as its page passes it to other screens. Reads them through the cloud or on site.
 */
export const openNetwork = async (sim: Sim, lnid: string, fromNimbo = true): Promise<NetworkRecord> => {
  const network = fromNimbo ? networkOf(sim, lnid) : await onSite(sim, lnid);
  const { deviceList } = await getDevicesList(network, true);
  const gateways = deviceList.filter(({ productType }) => /^(VUX|GATEWAY)$/.test(productType ?? ''));
  return { ...network, deviceList, gwLayerDevices: gateways, mainDeviceSn: gateways[0]?.serialNumber };
};
