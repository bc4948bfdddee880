/*
 * Lists a network's devices, changes them and tells what models can do. Several list routes share
 * one path: devices become rows, `findRows` applies the conditions, and some of them then cut out
 * a page. Membership is just the `networkId` on the device, so adding a known device or removing
 * one rewrites that field and the network's name, and the device itself stays in the world.
 * Whether a password is still to be verified is kept in `documents.verify`, where any text means
 * that it is.
 */
import { lanOf, mainDeviceOf } from '../air';
import {
  countClientsByDevice,
  demandOnlineDevice,
  demandWritableDevice,
  demandWriting,
  deviceOf,
  deviceRowOf,
  devicesOf,
  networkOf,
  pageOf,
} from '../cloudWorld';
import { restart } from '../device/life';
import { commonTypeOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { addDevice, addLan } from '../site/make';
import type { Device, Doc, Network, World } from '../world';

const rowsOf = (world: World, network: Network) =>
  devicesOf(world, network).map((device) => deviceRowOf(world, device, network));

/** Returns a test for values, by a list or a text with commas. "ALL" and an empty one accept everything. */
const makeFilter = (acceptedValues: unknown) => {
  // "KIV,SWITCH" and ["KIV", "SWITCH"] give the same list. "ALL" is merely dropped: alone it
  // leaves an empty list, which accepts everything, but "ON,ALL" still accepts only "ON".
  const list = [acceptedValues ?? []]
    .flat()
    .flatMap((value) => `${value}`.split(','))
    .filter((value) => value && value !== 'ALL');
  // Several values may be tested at once; one that is in the list is enough.
  return (...values: unknown[]) => !list.length || list.some((value) => values.includes(value));
};

/**
 * Returns the devices' rows that fit a request's conditions. `search` is part of a serial number, name, MAC or IP
 * address.
 */
const findRows = (rows: Doc[], { status, productType, productClass, commonType, search = '' }: Doc) => {
  // The tests are built once and then applied to each row, which must pass all of them.
  // `productType` is held against both the row's own type and its common type, so "AP" also finds
  // rows that are access points only by common type.
  const hasStatus = makeFilter(status);
  const hasType = makeFilter(productType);
  const hasClass = makeFilter(productClass);
  const hasCommonType = makeFilter(commonType);
  const hasText = ({ serialNumber, aliasName, mac, localIp }: Doc) =>
    [serialNumber, aliasName, mac, localIp].some((text) => `${text}`.toLowerCase().includes(`${search}`.toLowerCase()));
  return rows.filter(
    (row) =>
      hasStatus(row.onlineStatus) &&
      hasType(row.productType, row.commonType) &&
      hasClass(row.productClass) &&
      hasCommonType(row.commonType) &&
      (!search || hasText(row)),
  );
};

const answerList = (rows: Doc[], query: Doc) => ({ deviceList: pageOf(rows, query), totalCount: rows.length });

route('GET', '/service/api/maint/network/device/list', (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.group_id);
  const list = findRows(rowsOf(world, network), { search: query.search_key });
  if (query.require_sta) {
    // Counted once for all devices rather than for each row. A device that isn't in the result has
    // no clients and gets 0.
    const clients = countClientsByDevice(world);
    for (const row of list) row.staNums = clients.get(row.serialNumber) ?? 0;
  }
  if (query.require_channel) {
    // The channels become one text: radios on 1 and 36 give "1,36", and a device without radios
    // gives an empty text.
    const channels = new Map(
      world.devices.map(({ serialNumber, radios }) => [serialNumber, radios.map(({ channel }) => channel).join()]),
    );
    for (const row of list) row.channels = channels.get(row.serialNumber);
  }
  // This list isn't paged, so the total is simply its length.
  return { list, totalCount: list.length };
});

/**
 * Two addresses share this handler. It translates the query's names into those that `findRows`
 * expects.
 */
const listByQuery = (request: SimulatedCloudRequest) => {
  const { group_id, status, product_type, product_class, common_type } = request.query;
  const rows = rowsOf(request.world, networkOf(request, group_id));
  return answerList(
    findRows(rows, { status, productType: product_type, productClass: product_class, commonType: common_type }),
    request.query,
  );
};
route('GET', '/service/api/maint/ovraapp/devices', listByQuery);
route('GET', '/service/api/maint/devices', listByQuery);
// The conditions come from the body, but the page comes from the query.
route('POST', '/service/api/maint/devices/list', (request) =>
  answerList(findRows(rowsOf(request.world, networkOf(request, request.body.groupId)), request.body), request.query),
);

/**
 * Compares the objects themselves, so `device` must be the one from `world.devices` and not a
 * copy.
 */
const isMaster = (world: World, device: Device) => mainDeviceOf(world, lanOf(world, device)) === device;

/** Returns the rows of those devices that are the main device of their place. */
const masterRowsOf = (world: World, network: Network) =>
  devicesOf(world, network)
    .filter((device) => isMaster(world, device))
    .map((device) => deviceRowOf(world, device, network));

route('GET', '/service/api/ovra/device/masters', (request) => {
  const deviceList = masterRowsOf(request.world, networkOf(request, request.query.group_id));
  return { deviceList, masterCount: deviceList.length };
});

route('GET', '/service/api/maint/device/:sn', (request) => {
  const { world } = request;
  const device = deviceOf(request, request.params.sn);
  const network = world.networks.find(({ lnid }) => lnid === device.networkId);
  // A device may belong to no known network. It is still described, with no masters and an empty
  // `currentDeviceMaster`.
  const ovraMasters = network ? masterRowsOf(world, network) : [];
  // The row is spread first, so the fields after it win where names coincide. Network names are
  // taken from the wireless settings of the device's LAN, and only if the device has radios.
  return {
    ...deviceRowOf(world, device, network),
    product: device.productType,
    deviceType: device.productClass,
    hostName: device.hostName,
    cpeIp: '198.51.100.27',
    confSyncTypeDesc: device.documents.confSync ?? 'SYNCED',
    ssidList: device.radios.length
      ? lanOf(world, device).documents.wireless.ssidList.map(({ ssidName }: Doc) => ({ ssid: ssidName }))
      : [],
    ovraMasters,
    currentDeviceMaster: ovraMasters[0]?.serialNumber ?? '',
  };
});

route('GET', '/service/api/maint/productclass/onlineinfo', (request) => {
  const counts = new Map<string, Doc>();
  for (const { productClass, productType, onlineStatus: status } of rowsOf(
    request.world,
    networkOf(request, request.query.group_id),
  )) {
    // The first device of a model creates the row and gives its type. Two KIV24, one of them "ON",
    // end as `onlineCount` 1 and `totalCount` 2; any other status adds to the total only.
    const row = counts.get(productClass) ?? { productClass, productType, onlineCount: 0, totalCount: 0 };
    row.totalCount += 1;
    if (status === 'ON') row.onlineCount += 1;
    counts.set(productClass, row);
  }
  return { list: [...counts.values()] };
});

// Changing devices.
/** Gives devices new names, by serial number. */
const renameDevices = (request: SimulatedCloudRequest, rows: Doc[]) => {
  // Rows take effect one after the other, so names given before a refusal remain.
  for (const row of rows) {
    if (!row.hostname) throw new Refusal(3, 'hostname is missing');
    demandWritableDevice(request, deviceOf(request, row.sn)).hostName = `${row.hostname}`;
  }
  return {};
};
route('POST', '/devices/name', (request) => renameDevices(request, [request.body]));
route('POST', '/service/api/maint/:groupId/devices_info', (request) => {
  demandWriting(request, networkOf(request, request.params.groupId));
  // Three shapes are accepted: a list under `deviceList` or `list`, or the body itself, which
  // `flat` turns into a list if it is a single row.
  return renameDevices(request, request.body.deviceList ?? request.body.list ?? [request.body].flat());
});

route('POST', '/service/api/maint/device/reboot', (request) => {
  // All devices are looked up and checked before the first one restarts, so one refused serial
  // number leaves the others running.
  const devices = ((request.body.snList ?? []) as string[]).map((sn) =>
    demandWritableDevice(request, demandOnlineDevice(request, sn)),
  );
  for (const device of devices) restart(request.world, device);
  return {};
});
/**
 * Adds a device to a network and returns its serial number. Throws if it belongs to a network already, or if its
 * password is wrong. An unknown device is created; it has never been online.
 */
const addToNetwork = (request: SimulatedCloudRequest, groupId: unknown, newDevice: Doc) => {
  const { world } = request;
  const network = demandWriting(request, networkOf(request, groupId));
  // The serial number may come under three names. Blanks at the ends are removed and letters
  // raised, so that the strict comparison below finds a known device however the number was typed.
  const sn = `${newDevice.sn ?? newDevice.serialNumber ?? newDevice.deviceSn ?? ''}`.trim().toUpperCase();
  if (sn.length < 13 || sn.length > 15) throw new Refusal(4001, 'The serial number is wrong');
  const name = newDevice.hostname ?? newDevice.name ?? newDevice.deviceName;
  const knownDevice = world.devices.find(({ serialNumber }) => serialNumber === sn);
  // Must come before the next check: this network is among `world.networks` too, so the device
  // would otherwise be refused with 4018. The import relies on getting 4002 here.
  if (knownDevice && knownDevice.networkId === network.lnid)
    throw new Refusal(4002, 'The device is in this network already');
  // A device whose `networkId` fits no network counts as free and may be added.
  if (knownDevice && world.networks.some(({ lnid }) => lnid === knownDevice.networkId)) {
    // The cloud doesn't fill in the other account's name.
    throw new Refusal(4018, 'The device is bound to {1}');
  }
  // The password is compared only if one was sent and the device is known; a new device has none
  // to compare with.
  if (newDevice.userPassword !== undefined && knownDevice && knownDevice.password !== newDevice.userPassword) {
    throw new Refusal(4019, 'The device refuses this password');
  }
  // Kept as a function because it may create a LAN, which must happen only for an unknown device.
  // The LAN of the network's first device is preferred, and a new one is made only for a network
  // without devices.
  const findPlace = () =>
    devicesOf(world, network).map((otherDevice) => lanOf(world, otherDevice))[0] ??
    addLan(world, { id: network.lnid, name: network.name });
  // A known device is used as it is, and `??` then skips both the search for a place and the
  // creation. For a new one, "QK-KIV24" is stored as "KIV24".
  const device =
    knownDevice ??
    addDevice(world, findPlace(), {
      serialNumber: sn,
      productType: newDevice.type || newDevice.productType || 'KIV',
      productClass: `${newDevice.productClass || 'KIV24'}`.replace('QK-', ''),
      status: 'NEVER_ON',
      ...(newDevice.mac ? { mac: newDevice.mac } : {}),
    });
  // This is what puts the device into the network, whether known or new. Without a name in the
  // request its present one stays.
  Object.assign(device, { networkId: network.lnid, networkName: network.name }, name ? { hostName: name } : {});
  return sn;
};

route('POST', '/devices/add/:source', (request) => ({ sn: addToNetwork(request, request.body.groupId, request.body) }));
route('POST', '/service/api/maint/device/add/:source', (request) => ({
  sn: addToNetwork(request, request.body.groupId, request.body),
}));
route('POST', '/service/api/maint/devices/import', (request) => {
  const snList: string[] = [];
  for (const device of (request.body.deviceList ?? []) as Doc[]) {
    try {
      // Each device goes through the same checks as a single addition. Any error except 4002 ends
      // the import, and the devices added until then stay in the network.
      snList.push(addToNetwork(request, request.body.groupId, device));
    } catch (error) {
      // Devices that are in the network already are no failure.
      if (!(error instanceof Refusal) || error.code !== 4002) throw error;
      // Listed and counted like a newly added one, so repeating an import doesn't fail on devices
      // that it has added before.
      snList.push(device.serialNumber);
    }
  }
  return { snList, count: snList.length };
});

route('DELETE', '/service/api/plan/building/devices', (request) => {
  // Splitting an empty text gives one empty entry; `filter(Boolean)` removes it, so a request
  // without numbers changes nothing.
  for (const sn of `${request.query.sn_list ?? ''}`.split(',').filter(Boolean)) {
    // The device remains in the world. As long as no network has the `lnid` "0", `addToNetwork`
    // treats it as free again.
    Object.assign(deviceOf(request, sn), { networkId: '0', networkName: 'default' });
  }
  return {};
});

route('POST', '/service/api/sceneconfv2/:groupId/persistentconnect/config', (request) => {
  networkOf(request, request.params.groupId);
  return {};
});

// What the cloud knows about models.
const typeRowOf = ({ productType, productClass }: Device) => ({
  deviceModel: productClass,
  deviceClass: productType,
  commonType: commonTypeOf(productType),
});
// The Map keeps one row for each model, although many devices may share it.
route('GET', '/devices/types', ({ world }) => ({
  list: [...new Map(world.devices.map((device) => [device.productClass, typeRowOf(device)])).values()],
}));
route(
  'GET',
  '/devices/class/:model',
  ({ params }) => ({ deviceModel: params.model, deviceClass: 'KIV', commonType: 'AP' }),
  { open: true },
);
route('GET', '/service/api/deviceclass/outdoor', () => ({ data: ['HUX50', 'HUX70'] }));
const layer3 = { l3_support: '1', l3_intf_num: '8', static_dhcp_num: '1000', ipv4_route_num: '16' };
/** Abilities of a model that are not simply "true". */
const abilitiesOf = (model: string): Record<string, string> => ({
  max_user: '300',
  ...(/^(FEP|TAZ)/.test(model) ? layer3 : { l3_support: '0' }),
});
route(
  'POST',
  '/service/api/deviceclass/ability',
  ({ body }) => {
    // A name that isn't in the table is answered with "true". For a model that starts with "FEP",
    // `l3_support` gives "1", `max_user` gives "300" and an unlisted name gives "true".
    const abilities = abilitiesOf(`${body.productClass ?? ''}`);
    return {
      ability: Object.fromEntries(
        ((body.abilityTypeList ?? []) as string[]).map((name) => [name, abilities[name] ?? 'true']),
      ),
    };
  },
  { open: true },
);

/** Devices whose password the cloud has to learn before it can manage them. */
const unverifiedDevicesOf = ({ world }: SimulatedCloudRequest, network: Network) =>
  devicesOf(world, network)
    .filter((device) => device.documents.verify)
    .map(({ serialNumber, productClass, productType, documents }) => ({
      sn: serialNumber,
      productClass,
      productType,
      status: documents.verify,
    }));
route('GET', '/service/api/device_verify/list', (request) => {
  const list = unverifiedDevicesOf(request, networkOf(request, request.query.group_id));
  // The total counts all waiting devices, not just those on the page.
  return { list: pageOf(list, request.query, 100), totalCount: list.length };
});
route('PUT', '/service/api/device_verify', (request) => {
  const device = deviceOf(request, request.body.sn);
  // The right password clears the mark, and the device leaves the list. A wrong one is recorded
  // before the refusal is thrown, so the list shows the failed attempt although the request itself
  // failed.
  device.documents.verify = request.body.userPassword === device.password ? undefined : 'VERIFIED_PWD_ERR';
  if (device.documents.verify) throw new Refusal(4019, 'The device refuses this password');
  return {};
});
route('DELETE', '/service/api/device_verify', (request) => {
  // Only the mark goes; the device stays in its network.
  deviceOf(request, request.query.sn).documents.verify = undefined;
  return {};
});
