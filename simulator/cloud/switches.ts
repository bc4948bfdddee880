import { rateOf } from '../cables';
import { speaksChinese } from '../chinese';
import { demandOnlineDevice, demandWritableDevice, deviceOf, networkOf, onlineStatusOf, pageOf } from '../cloudWorld';
import { boardsOf, portsOf as socketsOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import {
  addVlan,
  cableStatusOf,
  cyclePower,
  enablePort,
  groupOf,
  hasTwoMedia,
  isCableTestDone,
  isLooped,
  isSwitch,
  isUplink,
  MAX_GROUPS,
  macsBehind,
  mediumOf,
  parseNumbers,
  portAt,
  portNameOf,
  positionOf,
  positionOfGroup,
  positionsOfGroups,
  powerOf,
  removeVlan,
  setMedium,
  setPortGroups,
  setPower,
  setSpeed,
  setVlans,
  switchSettingsOf,
  testCables,
  trafficOf,
  vlanFieldsOf,
  vlansOf,
} from '../site/switches';
import type { Device, Doc, Port } from '../world';

// The cloud shows the ports of switches as they were when it last collected them.

const COLLECTION_MS = 3000;
const POWER_COLLECTION_MS = 2000;

const flagText = (isOn: boolean) => (isOn ? 'true' : 'false');
const FIBRE = 2;
const speedText = (value: string | number) => (value === 'auto' || !value ? 'Auto' : `${value}M`);
const duplexText = (value: string) => (value === 'half' ? 'Half' : 'Full');
const megabitsOf = (speed: string) => Number.parseInt(speed, 10) * (speed.endsWith('G') ? 1000 : 1);

/** Returns the state and settings of a switch's port in the fields of the cloud. */
const portRowOf = (request: SimulatedCloudRequest, device: Device, position: number): Doc => {
  const port = portAt(device, position);
  const { notes, interfaces } = switchSettingsOf(device);
  const group = groupOf(device, position);
  const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(request.world, device, port);
  const slot = /^Gi(\d+)\//.exec(port.name)?.[1];
  return {
    sn: device.serialNumber,
    port: position,
    order: slot ? Number(/\/(\d+)/.exec(port.name)?.[1]) : position + 1,
    slotOrder: slot ?? '1',
    name: port.name,
    alias: port.name,
    portName: port.name,
    portType: mediumOf(device, position) === FIBRE ? 'portG' : 'port',
    mediumType: mediumOf(device, position) === FIBRE ? 'Fiber' : 'Copper',
    supportMedium: flagText(hasTwoMedia(device, position)),
    enable: flagText(port.enabled),
    status: port.up && port.enabled ? 'Up' : 'Down',
    loopState: flagText(isLooped(device, position)),
    speed: port.up ? speedText(rateOf(port)) : '',
    speedConf: speedText(port.setSpeed),
    duplexMode: port.setSpeed === 'auto' ? 'Auto' : duplexText(port.duplex),
    duplexModeCurrent: duplexText(port.duplex),
    isUplink: flagText(isUplink(device, port)),
    switchPortEnable: flagText(
      !interfaces.some((entry) => entry.iftype === 'route' && Number(entry.lpid) === position),
    ),
    poeAdminStatus: port.poeEnabled ? 'On' : 'Off',
    poeStatus: !port.poe ? 'Unsupport' : port.power ? 'On' : 'Off',
    powerUsed: port.power,
    ...vlanFieldsOf(port),
    description: port.alias,
    ...(group > 0 && { portGroupId: group }),
    upRate: tx,
    downRate: rx,
    totalInputBytes: rxBytes,
    totalOutputBytes: txBytes,
    totalInputPkts: rxGood,
    totalOutputPkts: txGood,
    mtu: notes[position]?.mtu ?? 1500,
    loadInterval: 10,
  };
};

/** Returns the switch in the request's path. Throws if it is another device. */
const demandSwitch = (request: SimulatedCloudRequest) => {
  const device = deviceOf(request, request.params.sn);
  if (!isSwitch(device)) throw new Refusal(4004, 'not a switch');
  return device;
};

const demandOnlineSwitch = (request: SimulatedCloudRequest) =>
  demandOnlineDevice(request, demandSwitch(request).serialNumber);

/**
 * Returns the switch in the request's path. Throws if it is offline or the account may only read. `deviceOf` checks
 * that only for `PUT` and `DELETE`.
 */
const demandWritableSwitch = (request: SimulatedCloudRequest) =>
  demandWritableDevice(request, demandOnlineSwitch(request));

/** Returns the ports as they were last collected. Finishes a collection whose time is over. */
const collectedPortsOf = (request: SimulatedCloudRequest, device: Device): Doc[] => {
  const collect = () => device.ports.map((_, position) => portRowOf(request, device, position));
  const { documents } = device;
  if (documents.portsAsked && request.world.clock.now() - documents.portsAsked >= COLLECTION_MS) {
    documents.portsAsked = undefined;
    if (onlineStatusOf(request.world, device) === 'ON') documents.cloudPorts = collect();
  }
  documents.cloudPorts ??= collect();
  return documents.cloudPorts;
};

/** The ports without `speedConf`, which only the settings have. */
const portStatesOf = (request: SimulatedCloudRequest) =>
  collectedPortsOf(request, demandSwitch(request)).map(({ speedConf, ...port }): Doc => port);

const SWITCH = '/service/api/switch/:sn';

route('POST', `${SWITCH}/ports/trigger`, (request) => {
  demandOnlineSwitch(request).documents.portsAsked = request.world.clock.now();
  return {};
});
route('GET', `${SWITCH}/ports/trigger/running`, (request) => {
  const device = demandSwitch(request);
  collectedPortsOf(request, device);
  return { data: !!device.documents.portsAsked };
});
route('POST', `${SWITCH}/poe/trigger`, (request) => {
  demandOnlineSwitch(request).documents.powerAsked = request.world.clock.now();
  return {};
});
route('GET', `${SWITCH}/poe/trigger/running`, (request) => ({
  data: request.world.clock.now() - (demandSwitch(request).documents.powerAsked ?? 0) < POWER_COLLECTION_MS,
}));

route('GET', `${SWITCH}/slots`, (request) => {
  const { productClass } = demandSwitch(request);
  return { data: [{ devId: request.params.sn, slotId: '1', onlineModule: productClass }] };
});
route('GET', `${SWITCH}/slots/panel`, (request) => {
  const { productClass, productType, serialNumber, software } = demandSwitch(request);
  const boards = boardsOf(productClass);
  if (!boards.length) return { slotNum: 1 };
  const panelRowsOf = (model: string) => {
    const names = socketsOf(productType, model).map(({ name }) => name);
    return names.length > 10 ? [names.filter((_, i) => i % 2 === 0), names.filter((_, i) => i % 2)] : [names];
  };
  const switchSlot = boards.map(({ slot, model }) => ({
    slotId: slot,
    softwareStatus: 'ON',
    productClass: model,
    hardwareVersion: '1.00',
    softwareVersion: software,
    lineCardSn: `${serialNumber}-${slot}`,
    ports: panelRowsOf(model),
  }));
  return { slotNum: 3, switchSlot: [...switchSlot, { slotId: '3', softwareStatus: 'NEVER_ONLINE' }] };
});
route('GET', `${SWITCH}/ports`, (request) => ({ portList: pageOf(portStatesOf(request), request.query, 1000) }));

/** The front panel: odd ports above even ones, on small switches all in one row. */
route('GET', '/switches/:sn/panel', (request) => {
  const ports = portStatesOf(request);
  const row = (odd: number) => ports.filter(({ order }) => order % 2 === odd);
  return { ports: ports.length > 10 ? [row(1), row(0)] : [ports] };
});

route('GET', `${SWITCH}/uplink`, (request) => {
  const device = demandSwitch(request);
  const port = device.ports.find((otherPort) => isUplink(device, otherPort));
  const { rx, tx } = port ? trafficOf(request.world, device, port) : { rx: 0, tx: 0 };
  return { outputRateBits: tx, inputRateBits: rx };
});
route('GET', `${SWITCH}/ports/detail`, (request) => {
  const wantedPorts = `${request.query.ports}`.split(',');
  const info = portStatesOf(request).find(({ alias }) => wantedPorts.includes(alias));
  if (!info) throw new Refusal(7003, 'no such port');
  return { info };
});
/** Returns a port's traffic. `up` is towards the Internet: out of the uplink, into all other ports. */
const internetTrafficOf = (request: SimulatedCloudRequest, device: Device, port: Port) => {
  const { rx, tx, rxBytes, txBytes } = trafficOf(request.world, device, port);
  return isUplink(device, port)
    ? { up: tx, down: rx, upBytes: txBytes, downBytes: rxBytes }
    : { up: rx, down: tx, upBytes: rxBytes, downBytes: txBytes };
};
route('POST', '/logbiz/api/switch/ports/flow', (request) => {
  const device = deviceOf(request, request.body.sn);
  const wantedPorts: string[] = request.body.interfaceShorts ?? [];
  const longNameOf = (name: string) => name.replace(/^Gi/, 'GigabitEthernet ').replace(/^Fa/, 'FastEthernet ');
  return {
    interfaceFlow: device.ports
      .filter(({ name }) => wantedPorts.includes(name))
      .map((port) => {
        const { up, down, upBytes, downBytes } = internetTrafficOf(request, device, port);
        const toKilobytes = (bits: number) => bits / 8000;
        return {
          interfaceName: longNameOf(port.name),
          upRate: toKilobytes(up),
          downRate: toKilobytes(down),
          output: upBytes,
          input: downBytes,
        };
      }),
  };
});
route('POST', '/logbiz/api/switch/:sn/ports/flow/history', (request) => {
  const device = demandSwitch(request);
  const port = device.ports.find(({ name }) => name === request.body.interfaceShort);
  const { up, down } = port ? internetTrafficOf(request, device, port) : { up: 0, down: 0 };
  const { start, end } = request.body;
  const dataList = Array.from({ length: 24 }, (_, i) => {
    const wave = 1 + Math.sin(i / 3) / 2;
    return {
      gatherTime: start + ((end - start) * i) / 24,
      upRate: (up / 1e6) * wave,
      downRate: (down / 1e6) * wave,
    };
  });
  return { dataList };
});

/** The settings of one port. Unlike the state of ports, they are always up to date. */
route('GET', `${SWITCH}/ports/conf`, (request) => {
  const { speedConf: speed, ...port } = portRowOf(request, demandSwitch(request), Number(request.query.port));
  return { portConf: { ...port, speed } };
});
route('POST', `${SWITCH}/ports/conf/list`, (request) => {
  const wantedPorts: number[] = (request.body.ports ?? []).map(Number);
  return {
    portConfList: collectedPortsOf(request, demandSwitch(request))
      .filter(({ port }) => wantedPorts.includes(port))
      .map(({ port, duplexMode, speedConf, description }) => ({ port, duplexMode, speed: speedConf, description })),
  };
});

/** Tells whether a request has a value for a setting. */
const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Changes those settings of ports that are in the request's body. */
const configurePorts = (request: SimulatedCloudRequest, device: Device, positions: number[]) => {
  const { enable, poeAdminStatus, speed, duplexMode, description, mtu, type, vlan, vlanList } = request.body;
  const { mediumType } = request.body;
  if (!positions.length) throw new Refusal(7003, 'the ports are missing');
  for (const position of positions) {
    const port = portAt(device, position);
    if (isGiven(mediumType)) setMedium(device, position, mediumType === 'Fiber' ? FIBRE : 1);
    if (isGiven(speed) || isGiven(duplexMode)) {
      const sentSpeed = speed === 'Auto' ? 'auto' : `${megabitsOf(`${speed}`)}`;
      const sentDuplex = duplexMode === 'Half' ? 'half' : 'full';
      const newSpeed = isGiven(speed) ? sentSpeed : port.setSpeed;
      setSpeed(device, position, newSpeed, isGiven(duplexMode) ? sentDuplex : undefined);
    }
    if (description !== undefined) port.alias = description ?? '';
    if (isGiven(mtu)) switchSettingsOf(device).notes[position] = { ...switchSettingsOf(device).notes[position], mtu };
    if (isGiven(poeAdminStatus) && port.poe) setPower(request.world, port, poeAdminStatus === 'On');
    if (typeof enable === 'boolean') enablePort(request.world, port, enable);
    if (isGiven(vlan) || isGiven(vlanList)) {
      const nativeVlan = Number(isGiven(vlan) ? vlan : port.vlan);
      const sentVlans = isGiven(vlanList) ? parseNumbers([vlanList].flat().join(',')) : [];
      setVlans(device, [position], nativeVlan, type === 'Access' ? [] : sentVlans);
    }
  }
  return {};
};

route('PUT', `${SWITCH}/ports/settings`, (request) =>
  configurePorts(request, demandOnlineSwitch(request), (request.body.ports ?? []).map(Number)),
);
route('PUT', `${SWITCH}/ports/conf`, (request) =>
  configurePorts(request, demandOnlineSwitch(request), [Number(request.query.port)]),
);
route('PUT', `${SWITCH}/aggregate/:group/settings`, (request) => {
  const device = demandOnlineSwitch(request);
  return configurePorts(request, device, switchSettingsOf(device).groups[Number(request.params.group)] ?? []);
});

route('GET', `${SWITCH}/poe`, (request) => ({
  data: demandSwitch(request)
    .ports.filter(({ poe }) => poe)
    .map(({ name, power }) => ({ alias: name, powerUsed: power, pdClass: power ? 'Class 3' : '' })),
}));
route('GET', `${SWITCH}/poe/power`, (request) => {
  const { most, used } = powerOf(demandSwitch(request));
  return { data: { maxPower: most, curPower: used, updateTime: request.world.clock.now() } };
});
route('POST', '/service/api/switch/poe/restart', (request) => {
  const device = demandWritableSwitch({ ...request, params: { sn: request.body.sn } });
  cyclePower(request.world, portAt(device, request.body.portId));
  return {};
});
route('POST', `${SWITCH}/poe/restart`, (request) => {
  const device = demandWritableSwitch(request);
  const wantedPorts: string[] = request.body.aliasList ?? [];
  const ports = device.ports.filter(({ name }) => wantedPorts.includes(name));
  if (!ports.length) throw new Refusal(7003, 'no such port');
  for (const port of ports) cyclePower(request.world, port);
  return {};
});

route('GET', `${SWITCH}/vlan`, (request) => {
  const device = demandSwitch(request);
  const portNamesIn = (vlan: number) =>
    device.ports.filter((port) => vlansOf(port).includes(vlan)).map(({ name }) => name);
  return {
    vlanList: switchSettingsOf(device).vlans.map((vlanId) => ({ vlanId, ports: portNamesIn(vlanId).join(',') })),
  };
});
/** Refuses accounts that may only read; the application uses that to find out. */
route('GET', `${SWITCH}/vlan/mode`, (request) => ({
  vlanMode: switchSettingsOf(demandWritableSwitch(request)).vlanMode,
}));
route('PUT', '/service/api/switch/vlan/mode', (request) => {
  const device = demandWritableSwitch({ ...request, params: { sn: request.body.sn } });
  switchSettingsOf(device).vlanMode = request.body.vlanMode;
  return {};
});
route('POST', `${SWITCH}/vlan/:vlan`, (request) => {
  addVlan(demandWritableSwitch(request), Number(request.params.vlan), 7251);
  return {};
});
route('DELETE', `${SWITCH}/vlan/:vlan`, (request) => {
  removeVlan(demandOnlineSwitch(request), Number(request.params.vlan));
  return {};
});

/** What can be connected to a port, in English and Chinese. */
const deviceTypes = {
  AP: ['Access point', 'AP'],
  CAMERA: ['Camera', '摄像头'],
  NVR: ['Recorder', '录像机'],
  PC: ['PC', 'PC'],
  PRINTER: ['Printer', '打印机'],
  SERVER: ['Server', '服务器'],
  SWITCH: ['Switch', '交换机'],
  BRIDGE: ['Bridge', '网桥'],
  EXIT_ROUTER: ['Internet router', '出口路由器'],
  OTHER: ['Other', '其他'],
};
route('GET', '/service/api/device/port_link_type/types_enum', (request) => ({
  typeList: Object.entries(deviceTypes).map(([deviceType, [english, chinese]]) => ({
    deviceType,
    deviceClass: deviceType,
    remark: speaksChinese(request) ? chinese : english,
  })),
}));
/** Returns what the cloud takes the device at a port for, or undefined if nothing is connected. */
const guessDeviceType = (request: SimulatedCloudRequest, { linkedTo }: Port) => {
  const linkedDevice = request.world.devices.find(({ serialNumber }) => serialNumber === linkedTo);
  if (!linkedDevice) return undefined;
  return /^(KIV|HUX|AP)$/.test(linkedDevice.productType) ? 'AP' : isSwitch(linkedDevice) ? 'SWITCH' : 'EXIT_ROUTER';
};
route('GET', `${SWITCH}/port_marks`, (request) => {
  const device = demandSwitch(request);
  const { marks, notes } = switchSettingsOf(device);
  const portMarkList = device.ports.flatMap((port, position) => {
    // The user is asked to confirm a guess.
    const guess = notes[position]?.guess;
    const typeAuto = guess ?? guessDeviceType(request, port);
    const typeManual = marks[position]?.deviceType;
    const deviceType = typeManual ?? typeAuto;
    const needToCheck = !!guess && !typeManual;
    return deviceType ? [{ alias: port.name, deviceType, typeManual, typeAuto, needToCheck }] : [];
  });
  return { portMarkList };
});
route('POST', `${SWITCH}/port_marks`, (request) => {
  const device = demandWritableSwitch(request);
  const rows: Doc[] = [request.body.portMarkList ?? request.body].flat();
  for (const { alias, deviceType } of rows) {
    const position = device.ports.findIndex(({ name }) => name === alias);
    if (position >= 0) switchSettingsOf(device).marks[position] = { deviceType };
  }
  return {};
});

const MAC_COLLECTION_MS = 2000;
route('POST', `${SWITCH}/mac/trigger`, (request) => {
  demandOnlineSwitch(request).documents.macsAsked = request.world.clock.now();
  return {};
});
route('GET', `${SWITCH}/mac/trigger/status`, (request) => {
  const isDone = request.world.clock.now() - (demandSwitch(request).documents.macsAsked ?? 0) >= MAC_COLLECTION_MS;
  return { data: { state: isDone ? 'FINISH' : 'EXECUTING' } };
});
const dottedMacOf = (mac: string) =>
  mac
    .replaceAll(':', '')
    .toLowerCase()
    .replace(/(....)(....)/, '$1.$2.');
route('GET', `${SWITCH}/mac`, (request) => {
  const device = demandSwitch(request);
  return {
    data: macsBehind(request.world, device).map(({ mac, port, product }) => {
      const group = groupOf(device, port);
      return {
        dstMac: dottedMacOf(mac),
        dstInterface: group > 0 ? `lag${group}` : device.ports[port]?.name,
        productType: product,
      };
    }),
  };
});

const isManaged = (request: SimulatedCloudRequest) => demandSwitch(request).productType !== 'LOQ';
route('GET', `${SWITCH}/loop`, (request) => ({ data: switchSettingsOf(demandSwitch(request)).guard.enable }));
route('PUT', `${SWITCH}/loop`, (request) => {
  switchSettingsOf(demandOnlineSwitch(request)).guard.enable = `${request.body.enable}` === 'true';
  return {};
});
route('GET', `${SWITCH}/loop_guard/support`, (request) => ({ support: isManaged(request) }));
route('GET', `${SWITCH}/loop_guard`, (request) => {
  const device = demandSwitch(request);
  const { guard } = switchSettingsOf(device);
  const positions = [...device.ports.map((_, position) => position), ...positionsOfGroups(device)];
  const confList = positions.map((position) => ({
    alias: portNameOf(device, position),
    errorHandleType: guard.off.includes(position) ? 'disable' : 'shutdown-port',
    detectType: 'loop-detect',
  }));
  return { data: { switch: guard.enable, confList } };
});
route('POST', `${SWITCH}/loop_guard`, (request) => {
  const device = demandWritableSwitch(request);
  const { guard } = switchSettingsOf(device);
  guard.enable = request.query.enable === 'true';
  for (const { alias, errorHandleType } of [request.body].flat() as Doc[]) {
    const position = positionOf(device, alias);
    guard.off = guard.off.filter((otherPosition) => otherPosition !== position);
    if (errorHandleType === 'disable') guard.off.push(position);
  }
  return {};
});

route('GET', `${SWITCH}/dhcp_snooping`, (request) => {
  const device = demandSwitch(request);
  const { enable, option82, ports } = switchSettingsOf(device).snooping;
  return { enable, option82, trustPorts: ports.map((position) => ({ alias: portNameOf(device, position) })) };
});
route('PUT', `${SWITCH}/dhcp_snooping`, (request) => {
  const device = demandOnlineSwitch(request);
  const wantedPorts: string[] = request.body.trustPorts ?? [];
  const ports = wantedPorts.map((alias) => positionOf(device, alias));
  switchSettingsOf(device).snooping = { enable: !!request.body.enable, option82: !!request.body.option82, ports };
  return {};
});

route('POST', `${SWITCH}/cable/trigger`, (request) => {
  const device = demandOnlineSwitch(request);
  const wantedPorts = `${request.query.ports}`.split(',');
  testCables(
    request.world,
    device,
    device.ports.flatMap(({ name }, position) => (wantedPorts.includes(name) ? [position] : [])),
  );
  return {};
});
route('GET', `${SWITCH}/cable/status`, (request) => ({
  data: { diagnosisStatus: isCableTestDone(request.world, demandSwitch(request)) ? 'COMPLETE' : 'EXECUTING' },
}));
route('GET', `${SWITCH}/cable`, (request) => {
  const device = demandSwitch(request);
  return {
    data: switchSettingsOf(device).cables.ports.map((position) => ({
      alias: device.ports[position]?.name,
      status: cableStatusOf(device, position),
      statusDesc: '',
    })),
  };
});

route('GET', `${SWITCH}/aggregate`, (request) => {
  const device = demandSwitch(request);
  const agPorts = Object.entries(switchSettingsOf(device).groups).flatMap(([aggregateId, members]) =>
    members.map((portId) => ({
      portId,
      alias: device.ports[portId]?.name,
      aggregateId: Number(aggregateId),
      sn: device.serialNumber,
    })),
  );
  return { agPorts };
});
route('PUT', `${SWITCH}/aggregate`, (request) => {
  const device = demandOnlineSwitch(request);
  const groups: Record<number, number[]> = {};
  for (const { portId, aggregateId } of (request.body.agPorts ?? []) as Doc[]) {
    groups[aggregateId] = [...(groups[aggregateId] ?? []), Number(portId)];
  }
  setPortGroups(request.world, device, groups);
  return {};
});
route('GET', `${SWITCH}/aggregate/list`, (request) => {
  const device = demandSwitch(request);
  if (device.productType === 'LOQ') return { portList: [] };
  const portList = Array.from({ length: MAX_GROUPS }, (_, i) => {
    const firstPort = device.ports[switchSettingsOf(device).groups[i + 1]?.[0] ?? -1];
    return {
      portGroupId: positionOfGroup(device, i + 1),
      agId: i + 1,
      alias: `Ag${i + 1}`,
      portName: `Ag${i + 1}`,
      ...(firstPort ? vlanFieldsOf(firstPort) : { type: 'Access', vlan: 1, vlanList: '1' }),
    };
  });
  return { portList: pageOf(portList, request.query) };
});

// Layer 3. The cloud's field names, with those of the switch.
const interfaceWords = {
  id: 'id',
  iftype: 'iftype',
  lpid: 'lpid',
  vlan: 'vlanid',
  proto: 'proto',
  ipaddr: 'ipaddr',
  netmask: 'netmask',
  ipStart: 'ipstart',
  ipNum: 'limit',
  leaseTime: 'leasetime',
  secondaryIpList: 'secondary_ip',
};
const routeWords = {
  id: 'id',
  network: 'target',
  networkmask: 'netmask',
  nextIntf: 'interface',
  nextHop: 'gateway',
  effective: 'effective',
};
const toSwitch = (words: Record<string, string>, row: Doc): Doc =>
  Object.fromEntries(
    Object.entries(words).flatMap(([name, switchName]) => (name in row ? [[switchName, row[name]]] : [])),
  );
const toCloud = (words: Record<string, string>, row: Doc): Doc =>
  Object.fromEntries(
    Object.entries(words).flatMap(([name, switchName]) => (switchName in row ? [[name, row[switchName]]] : [])),
  );

route('GET', `${SWITCH}/l3/interfaces`, (request) => ({
  data: switchSettingsOf(demandSwitch(request)).interfaces.map((row) => ({
    ...toCloud(interfaceWords, row),
    dhcpEnable: `${row.ignore}` === '0' ? '1' : '0',
  })),
}));
route('POST', `${SWITCH}/l3/interfaces`, (request) => {
  const state = switchSettingsOf(demandWritableSwitch(request));
  const ignore = `${request.body.dhcpEnable}` === '1' ? '0' : '1';
  const entry = { ...toSwitch(interfaceWords, request.body), ignore, id: request.body.id || request.world.nextId() };
  state.interfaces = [...state.interfaces.filter(({ id }) => `${id}` !== `${entry.id}`), entry];
  return {};
});
route('DELETE', `${SWITCH}/l3/interfaces/:id`, (request) => {
  const state = switchSettingsOf(demandOnlineSwitch(request));
  state.interfaces = state.interfaces.filter(({ id }) => `${id}` !== request.params.id);
  return {};
});
route('GET', `${SWITCH}/l3/routes`, (request) => ({
  routeList: pageOf(
    switchSettingsOf(demandSwitch(request)).routes.map((row) => toCloud(routeWords, row)),
    request.query,
    2000,
  ),
}));
route('POST', `${SWITCH}/l3/routes`, (request) => {
  const row = toSwitch(routeWords, request.body);
  switchSettingsOf(demandWritableSwitch(request)).routes.push({ ...row, id: request.world.nextId(), effective: '1' });
  return {};
});
route('PUT', `${SWITCH}/l3/routes/:id`, (request) => {
  const knownRoute = switchSettingsOf(demandOnlineSwitch(request)).routes.find(
    ({ id }) => `${id}` === request.params.id,
  );
  if (!knownRoute) throw new Refusal(7601, 'no such route');
  Object.assign(knownRoute, toSwitch(routeWords, request.body), { id: knownRoute.id });
  return {};
});
route('DELETE', `${SWITCH}/l3/routes`, (request) => {
  const state = switchSettingsOf(demandOnlineSwitch(request));
  const deletedIds = `${request.query.ids}`.split(',');
  state.routes = state.routes.filter(({ id }) => !deletedIds.includes(`${id}`));
  return {};
});
route('GET', '/service/api/conf/switch/dhcp/staus/:sn', (request) => ({
  supportSecondaryIp: deviceOf(request, request.params.sn).productType !== 'LOQ',
}));

route('GET', '/service/api/maint/device/:sn/detail', (request) => {
  const { serialNumber, productClass, productType, hostName, software, ip, mac } = deviceOf(request, request.params.sn);
  const onlineStatusText = onlineStatusOf(request.world, deviceOf(request, request.params.sn));
  return {
    serialNumber,
    productClass,
    productType,
    aliasName: hostName,
    softwareVersion: software,
    localIp: ip,
    mac,
    onlineStatus: onlineStatusText,
  };
});

// The ports with unusual traffic are in the network's document `exceptions`.
route('POST', '/networks/exceptions', (request) => ({
  expList: networkOf(request, request.body.groupId).documents.exceptions ?? [],
}));
