/*
 * Works out alarms anew for each request, from the devices' present state, the community's alarms
 * and the stored `warnings`. `alarmsOf` does this for one network, and both the list and the
 * deletion rely on it. Deleting stores only the alarm's id, which later runs leave out. The alarm
 * switches are a separate list per network, filled with defaults when first asked for.
 */
import { demandWriting, devicesOf, networkOf, networksOf, onlineStatusOf, pageOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Device, Doc, Network, World } from '../world';
import { communityAlarms } from './community';

const OFFLINE = 1001;
const LOOP = 7010;
const CAMERA_PORT = 7012;

const texts: Record<number, { warnTypeDesc: string; solution: string }> = {
  [OFFLINE]: { warnTypeDesc: 'Device offline', solution: 'Check its power supply and its network cable.' },
  [LOOP]: { warnTypeDesc: 'Loop', solution: 'Unplug one end of the cable that closes the loop.' },
  [CAMERA_PORT]: { warnTypeDesc: 'Camera without a picture', solution: 'Restart the power of its port.' },
};

/** Returns when an offline device went off: eight days after its start, or at once if that is still to come. */
const offlineSinceOf = ({ clock }: World, { startTime }: Device) => {
  // A device that started ten days ago counts as offline for two days; one that started three days
  // ago, since its start.
  const eightDaysLater = startTime + 8 * 24 * 3600000;
  return eightDaysLater < clock.now() ? eightDaysLater : startTime;
};

/**
 * Returns a network's alarms: about offline devices, about the doors, cameras and gates of a residential area, and
 * those in its document `warnings`. Leaves out the alarms that the user has deleted.
 */
const alarmsOf = (
  request: SimulatedCloudRequest,
  network: Network,
  devices = devicesOf(request.world, network),
): Doc[] => {
  const { world } = request;
  const deletedIds: number[] = network.documents.goneWarnings ?? [];
  // A restart is too short for an alarm.
  const offline = devices
    .filter((device) => onlineStatusOf(world, device) === 'OFF' && device.awayUntil <= world.clock.now())
    .map((device) => ({
      id: Number(device.serialNumber.slice(-8)),
      warnType: OFFLINE,
      warnLog: `${device.hostName} (${device.productClass}) has been offline for a while.`,
      createTime: offlineSinceOf(world, device),
      sn: device.serialNumber,
      deviceName: device.hostName,
      productClass: device.productClass,
    }));
  // An offline alarm's id comes from the serial number alone, so it is the same in every request
  // and a deletion can refer to it. The alarm is spread last, so its own fields, such as
  // `isEliminate`, win over the texts and defaults. A `warnType` without an entry in `texts` just
  // gets no text.
  return [...offline, ...communityAlarms(network), ...((network.documents.warnings ?? []) as Doc[])]
    .filter(({ id }) => !deletedIds.includes(id))
    .map((alarm) => ({
      ...texts[alarm.warnType],
      isEliminate: false,
      groupId: network.groupId,
      buildName: network.name,
      ...alarm,
    }));
};

/** Groups the devices by network once, as there may be thousands of networks. */
const groupByNetwork = ({ devices }: World) => {
  const devicesById = new Map<string, Device[]>();
  for (const device of devices) {
    const otherDevices = devicesById.get(device.networkId);
    if (otherDevices) otherDevices.push(device);
    else devicesById.set(device.networkId, [device]);
  }
  return devicesById;
};

route('POST', '/networks/warnings', (request) => {
  const {
    groupId,
    sn,
    warningTypes,
    startTime = 0,
    endTime = Number.POSITIVE_INFINITY,
    isEliminate = false,
  } = request.body;
  const networks = groupId ? [networkOf(request, groupId)] : networksOf(request);
  const devices = groupByNetwork(request.world);
  // The prepared devices spare `alarmsOf` a scan of the whole world for each network. The empty
  // list matters for a network without devices: `undefined` would trigger the parameter's default,
  // and with it that scan.
  const alarms = networks
    .flatMap((network) => alarmsOf(request, network, devices.get(network.lnid) ?? []))
    .filter((row) => (!warningTypes || warningTypes.includes(row.warnType)) && row.isEliminate === isEliminate)
    .filter((row) => !sn || row.sn === sn)
    .filter(({ createTime }) => createTime >= startTime && createTime <= endTime)
    .sort((a, b) => b.createTime - a.createTime);
  // The total counts the alarms before paging: with 45 alarms and the default size of 20, page 3
  // holds 5 and the total stays 45.
  return { logList: pageOf(alarms, request.body), totalCount: alarms.length };
});

route('DELETE', '/service/api/warn/warnlog/:id/del', (request) => {
  const id = Number(request.params.id);
  const network = networksOf(request).find((otherNetwork) =>
    alarmsOf(request, otherNetwork).some((row) => row.id === id),
  );
  if (!network) throw new Refusal(2, '参数id错误');
  // `networksOf` also returns networks that are shared for reading only, and it doesn't look at
  // the method as `networkOf` does, so the right to write must be checked here.
  demandWriting(request, network);
  network.documents.goneWarnings = [...(network.documents.goneWarnings ?? []), id];
  return {};
});

const types = [1001, 7003, 7004, 7006, 7012, 8003, 9003, 9004, 12040, 12042, 12122, 16001];
const alarmSwitchesOf = (request: SimulatedCloudRequest): Doc[] => {
  const { documents } = networkOf(request, request.params.groupId);
  documents.warnSwitches ??= types.map((warnType) => ({
    warnType,
    // Bandwidth alarms are off until the user has set the rate.
    warnEnable: !/^900[34]$/.test(`${warnType}`),
    warnWxEnable: false,
    warnEmailEnable: false,
  }));
  return documents.warnSwitches;
};
route('GET', '/service/api/warn/:groupId/config', (request) => ({ data: alarmSwitchesOf(request) }));
route('POST', '/service/api/warn/:groupId/config', (request) => {
  // `networkOf` lets a POST through without asking for the right to write. The check comes first,
  // so a refused request doesn't even create the default switches.
  demandWriting(request, networkOf(request, request.params.groupId));
  const list = alarmSwitchesOf(request);
  for (const row of (request.body.cfgList ?? []) as Doc[]) {
    // The comparison is strict, so a type sent as text doesn't match a number and is added as a
    // row of its own.
    const knownSwitch = list.find(({ warnType }) => warnType === row.warnType);
    if (knownSwitch) Object.assign(knownSwitch, row);
    else list.push(row);
  }
  return {};
});
