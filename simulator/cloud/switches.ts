import { rateOf } from '../cables';
import { speaksChinese } from '../chinese';
import { deviceOf, networkOf, onlineDevice, onlineStatus, paged, writable } from '../cloudWorld';
import { boardsOf, portsOf as socketsOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import {
  addVlan,
  cableOf,
  cablesAreTested,
  cyclePower,
  enablePort,
  groupOf,
  groupPort,
  groupPorts,
  hasTwoMedia,
  isLooped,
  isSwitch,
  isUplink,
  joinPorts,
  MAX_GROUPS,
  macsBehind,
  mediumOf,
  nameOf,
  numbersOf,
  placeOf,
  portAt,
  powerOf,
  removeVlan,
  setMedium,
  setSpeed,
  setVlans,
  supply,
  switching,
  testCables,
  textOf,
  trafficOf,
  vlansOf,
} from '../site/switches';
import type { Device, Doc, Port } from '../world';

// The cloud shows the ports of switches as they were when it last collected them.

const COLLECTION_MS = 3000;
const POWER_COLLECTION_MS = 2000;

const yes = (is: boolean) => (is ? 'true' : 'false');
const FIBRE = 2;
const speed = (value: string | number) => (value === 'auto' || !value ? 'Auto' : `${value}M`);
const duplex = (value: string) => (value === 'half' ? 'Half' : 'Full');
const megabits = (speed: string) => Number.parseInt(speed, 10) * (speed.endsWith('G') ? 1000 : 1);

const cloudPort = (request: SimulatedCloudRequest, device: Device, place: number): Doc => {
  const port = portAt(device, place);
  const { notes, interfaces } = switching(device);
  const group = groupOf(device, place);
  const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(request.world, device, port);
  const vlans = vlansOf(port);
  const slot = /^Gi(\d+)\//.exec(port.name)?.[1];
  return {
    sn: device.serialNumber,
    port: place,
    order: slot ? Number(/\/(\d+)/.exec(port.name)?.[1]) : place + 1,
    slotOrder: slot ?? '1',
    name: port.name,
    alias: port.name,
    portName: port.name,
    portType: mediumOf(device, place) === FIBRE ? 'portG' : 'port',
    mediumType: mediumOf(device, place) === FIBRE ? 'Fiber' : 'Copper',
    supportMedium: yes(hasTwoMedia(device, place)),
    enable: yes(port.enabled),
    status: port.up && port.enabled ? 'Up' : 'Down',
    loopState: yes(isLooped(device, place)),
    speed: port.up ? speed(rateOf(port)) : '',
    speedConf: speed(port.setSpeed),
    duplexMode: port.setSpeed === 'auto' ? 'Auto' : duplex(port.duplex),
    duplexModeCurrent: duplex(port.duplex),
    isUplink: yes(isUplink(device, port)),
    switchPortEnable: yes(!interfaces.some((entry) => entry.iftype === 'route' && Number(entry.lpid) === place)),
    poeAdminStatus: port.poeEnabled ? 'On' : 'Off',
    poeStatus: !port.poe ? 'Unsupport' : port.power ? 'On' : 'Off',
    powerUsed: port.power,
    type: vlans.length > 1 ? 'Trunk' : 'Access',
    vlan: port.vlan,
    vlanList: textOf(vlans),
    description: port.alias,
    ...(group > 0 && { portGroupId: group }),
    upRate: tx,
    downRate: rx,
    totalInputBytes: rxBytes,
    totalOutputBytes: txBytes,
    totalInputPkts: rxGood,
    totalOutputPkts: txGood,
    mtu: notes[place]?.mtu ?? 1500,
    loadInterval: 10,
  };
};

const switchOf = (request: SimulatedCloudRequest) => {
  const device = deviceOf(request, request.params.sn);
  if (!isSwitch(device)) throw new Refusal(4004, 'not a switch');
  return device;
};

const onlineSwitch = (request: SimulatedCloudRequest) => onlineDevice(request, switchOf(request).serialNumber);

/** For `POST`: `deviceOf` checks `PUT` and `DELETE` itself. */
const writableSwitch = (request: SimulatedCloudRequest) => writable(request, onlineSwitch(request));

/** Returns the ports as they were last collected. Finishes a collection whose time is over. */
const portsOf = (request: SimulatedCloudRequest, device: Device): Doc[] => {
  const look = () => device.ports.map((_, place) => cloudPort(request, device, place));
  const { documents } = device;
  if (documents.portsAsked && request.world.clock.now() - documents.portsAsked >= COLLECTION_MS) {
    documents.portsAsked = undefined;
    if (onlineStatus(request.world, device) === 'ON') documents.cloudPorts = look();
  }
  documents.cloudPorts ??= look();
  return documents.cloudPorts;
};

/** The ports without `speedConf` and `description`, which only the settings have. */
const shownPorts = (request: SimulatedCloudRequest) =>
  portsOf(request, switchOf(request)).map(({ speedConf, description, ...port }): Doc => port);

const at = '/service/api/switch/:sn';

route('POST', `${at}/ports/trigger`, (request) => {
  onlineSwitch(request).documents.portsAsked = request.world.clock.now();
  return {};
});
route('GET', `${at}/ports/trigger/running`, (request) => {
  const device = switchOf(request);
  portsOf(request, device);
  return { data: !!device.documents.portsAsked };
});
route('POST', `${at}/poe/trigger`, (request) => {
  onlineSwitch(request).documents.powerAsked = request.world.clock.now();
  return {};
});
route('GET', `${at}/poe/trigger/running`, (request) => ({
  data: request.world.clock.now() - (switchOf(request).documents.powerAsked ?? 0) < POWER_COLLECTION_MS,
}));

route('GET', `${at}/slots`, (request) => {
  const { productClass } = switchOf(request);
  return { data: [{ devId: request.params.sn, slotId: '1', onlineModule: productClass }] };
});
route('GET', `${at}/slots/panel`, (request) => {
  const { productClass, productType, serialNumber, software } = switchOf(request);
  const boards = boardsOf(productClass);
  if (!boards.length) return { slotNum: 1 };
  const rows = (model: string) => {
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
    ports: rows(model),
  }));
  return { slotNum: 3, switchSlot: [...switchSlot, { slotId: '3', softwareStatus: 'NEVER_ONLINE' }] };
});
route('GET', `${at}/ports`, (request) => ({ portList: paged(shownPorts(request), request.query, 1000) }));

/** The front panel: odd ports above even ones, on small switches all in one row. */
route('GET', '/switches/:sn/panel', (request) => {
  const ports = shownPorts(request);
  const row = (odd: number) => ports.filter(({ order }) => order % 2 === odd);
  return { ports: ports.length > 10 ? [row(1), row(0)] : [ports] };
});

route('GET', `${at}/uplink`, (request) => {
  const device = switchOf(request);
  const port = device.ports.find((otherPort) => isUplink(device, otherPort));
  const { rx, tx } = port ? trafficOf(request.world, device, port) : { rx: 0, tx: 0 };
  return { outputRateBits: tx, inputRateBits: rx };
});
route('GET', `${at}/ports/detail`, (request) => {
  const wanted = `${request.query.ports}`.split(',');
  const info = shownPorts(request).find(({ alias }) => wanted.includes(alias));
  if (!info) throw new Refusal(7003, 'no such port');
  return { info };
});
/** Returns a port's traffic. `up` is towards the Internet: out of the uplink, into all other ports. */
const wayOf = (request: SimulatedCloudRequest, device: Device, port: Port) => {
  const { rx, tx, rxBytes, txBytes } = trafficOf(request.world, device, port);
  return isUplink(device, port)
    ? { up: tx, down: rx, upBytes: txBytes, downBytes: rxBytes }
    : { up: rx, down: tx, upBytes: rxBytes, downBytes: txBytes };
};
route('POST', '/logbiz/api/switch/ports/flow', (request) => {
  const device = deviceOf(request, request.body.sn);
  const wanted: string[] = request.body.interfaceShorts ?? [];
  const long = (name: string) => name.replace(/^Gi/, 'GigabitEthernet ').replace(/^Fa/, 'FastEthernet ');
  return {
    interfaceFlow: device.ports
      .filter(({ name }) => wanted.includes(name))
      .map((port) => {
        const { up, down, upBytes, downBytes } = wayOf(request, device, port);
        const kilobytes = (bits: number) => bits / 8000;
        return {
          interfaceName: long(port.name),
          upRate: kilobytes(up),
          downRate: kilobytes(down),
          output: upBytes,
          input: downBytes,
        };
      }),
  };
});
route('POST', '/logbiz/api/switch/:sn/ports/flow/history', (request) => {
  const device = switchOf(request);
  const port = device.ports.find(({ name }) => name === request.body.interfaceShort);
  const { up, down } = port ? wayOf(request, device, port) : { up: 0, down: 0 };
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
route('GET', `${at}/ports/conf`, (request) => {
  const { speedConf: speed, ...port } = cloudPort(request, switchOf(request), Number(request.query.port));
  return { portConf: { ...port, speed } };
});
route('POST', `${at}/ports/conf/list`, (request) => {
  const wanted: number[] = (request.body.ports ?? []).map(Number);
  return {
    portConfList: portsOf(request, switchOf(request))
      .filter(({ port }) => wanted.includes(port))
      .map(({ port, duplexMode, speedConf, description }) => ({ port, duplexMode, speed: speedConf, description })),
  };
});

const given = (value: unknown) => value !== undefined && value !== null && value !== '';

const configure = (request: SimulatedCloudRequest, device: Device, places: number[]) => {
  const { enable, poeAdminStatus, speed: wanted, duplexMode, description, mtu, type, vlan, vlanList } = request.body;
  const { mediumType } = request.body;
  if (!places.length) throw new Refusal(7003, 'the ports are missing');
  for (const place of places) {
    const port = portAt(device, place);
    if (given(mediumType)) setMedium(device, place, mediumType === 'Fiber' ? FIBRE : 1);
    if (given(wanted) || given(duplexMode)) {
      const next = !given(wanted) ? port.setSpeed : wanted === 'Auto' ? 'auto' : `${megabits(wanted)}`;
      setSpeed(device, place, next, given(duplexMode) ? (duplexMode === 'Half' ? 'half' : 'full') : undefined);
    }
    if (description !== undefined) port.alias = description ?? '';
    if (given(mtu)) switching(device).notes[place] = { ...switching(device).notes[place], mtu };
    if (given(poeAdminStatus) && port.poe) supply(request.world, port, poeAdminStatus === 'On');
    if (typeof enable === 'boolean') enablePort(request.world, port, enable);
    if (given(vlan) || given(vlanList)) {
      const native = Number(given(vlan) ? vlan : port.vlan);
      const permitted = type === 'Access' ? [] : numbersOf(given(vlanList) ? [vlanList].flat().join(',') : '');
      setVlans(device, [place], native, permitted);
    }
  }
  return {};
};

route('PUT', `${at}/ports/settings`, (request) =>
  configure(request, onlineSwitch(request), (request.body.ports ?? []).map(Number)),
);
route('PUT', `${at}/ports/conf`, (request) => configure(request, onlineSwitch(request), [Number(request.query.port)]));
route('PUT', `${at}/aggregate/:group/settings`, (request) => {
  const device = onlineSwitch(request);
  return configure(request, device, switching(device).groups[Number(request.params.group)] ?? []);
});

route('GET', `${at}/poe`, (request) => ({
  data: switchOf(request)
    .ports.filter(({ poe }) => poe)
    .map(({ name, power }) => ({ alias: name, powerUsed: power, pdClass: power ? 'Class 3' : '' })),
}));
route('GET', `${at}/poe/power`, (request) => {
  const { most, used } = powerOf(switchOf(request));
  return { data: { maxPower: most, curPower: used, updateTime: request.world.clock.now() } };
});
route('POST', '/service/api/switch/poe/restart', (request) => {
  const device = writableSwitch({ ...request, params: { sn: request.body.sn } });
  cyclePower(request.world, portAt(device, request.body.portId));
  return {};
});
route('POST', `${at}/poe/restart`, (request) => {
  const device = writableSwitch(request);
  const wanted: string[] = request.body.aliasList ?? [];
  const ports = device.ports.filter(({ name }) => wanted.includes(name));
  if (!ports.length) throw new Refusal(7003, 'no such port');
  for (const port of ports) cyclePower(request.world, port);
  return {};
});

route('GET', `${at}/vlan`, (request) => {
  const device = switchOf(request);
  const members = (vlan: number) => device.ports.filter((port) => vlansOf(port).includes(vlan)).map(({ name }) => name);
  return { vlanList: switching(device).vlans.map((vlanId) => ({ vlanId, ports: members(vlanId).join(',') })) };
});
/** Refuses accounts that may only read; the application uses that to find out. */
route('GET', `${at}/vlan/mode`, (request) => ({ vlanMode: switching(writableSwitch(request)).vlanMode }));
route('PUT', '/service/api/switch/vlan/mode', (request) => {
  const device = writableSwitch({ ...request, params: { sn: request.body.sn } });
  switching(device).vlanMode = request.body.vlanMode;
  return {};
});
route('POST', `${at}/vlan/:vlan`, (request) => {
  addVlan(writableSwitch(request), Number(request.params.vlan), 7251);
  return {};
});
route('DELETE', `${at}/vlan/:vlan`, (request) => {
  removeVlan(onlineSwitch(request), Number(request.params.vlan));
  return {};
});

/** What can be connected to a port, in English and Chinese. */
const kinds = {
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
  typeList: Object.entries(kinds).map(([deviceType, [english, chinese]]) => ({
    deviceType,
    deviceClass: deviceType,
    remark: speaksChinese(request) ? chinese : english,
  })),
}));
const kindOf = (request: SimulatedCloudRequest, { linkedTo }: Port) => {
  const linked = request.world.devices.find(({ serialNumber }) => serialNumber === linkedTo);
  if (!linked) return undefined;
  return /^(KIV|HUX|AP)$/.test(linked.productType) ? 'AP' : isSwitch(linked) ? 'SWITCH' : 'EXIT_ROUTER';
};
route('GET', `${at}/port_marks`, (request) => {
  const device = switchOf(request);
  const { marks, notes } = switching(device);
  const portMarkList = device.ports.flatMap((port, place) => {
    // The user is asked to confirm a guess.
    const guess = notes[place]?.guess;
    const typeAuto = guess ?? kindOf(request, port);
    const typeManual = marks[place]?.deviceType;
    const deviceType = typeManual ?? typeAuto;
    const needToCheck = !!guess && !typeManual;
    return deviceType ? [{ alias: port.name, deviceType, typeManual, typeAuto, needToCheck }] : [];
  });
  return { portMarkList };
});
route('POST', `${at}/port_marks`, (request) => {
  const device = writableSwitch(request);
  const rows: Doc[] = [request.body.portMarkList ?? request.body].flat();
  for (const { alias, deviceType } of rows) {
    const place = device.ports.findIndex(({ name }) => name === alias);
    if (place >= 0) switching(device).marks[place] = { deviceType };
  }
  return {};
});

const MAC_COLLECTION_MS = 2000;
route('POST', `${at}/mac/trigger`, (request) => {
  onlineSwitch(request).documents.macsAsked = request.world.clock.now();
  return {};
});
route('GET', `${at}/mac/trigger/status`, (request) => {
  const isDone = request.world.clock.now() - (switchOf(request).documents.macsAsked ?? 0) >= MAC_COLLECTION_MS;
  return { data: { state: isDone ? 'FINISH' : 'EXECUTING' } };
});
const dotted = (mac: string) =>
  mac
    .replaceAll(':', '')
    .toLowerCase()
    .replace(/(....)(....)/, '$1.$2.');
route('GET', `${at}/mac`, (request) => {
  const device = switchOf(request);
  return {
    data: macsBehind(request.world, device).map(({ mac, port, product }) => {
      const group = groupOf(device, port);
      return {
        dstMac: dotted(mac),
        dstInterface: group > 0 ? `lag${group}` : device.ports[port]?.name,
        productType: product,
      };
    }),
  };
});

const isManaged = (request: SimulatedCloudRequest) => switchOf(request).productType !== 'LOQ';
route('GET', `${at}/loop`, (request) => ({ data: switching(switchOf(request)).guard.enable }));
route('PUT', `${at}/loop`, (request) => {
  switching(onlineSwitch(request)).guard.enable = `${request.body.enable}` === 'true';
  return {};
});
route('GET', `${at}/loop_guard/support`, (request) => ({ support: isManaged(request) }));
route('GET', `${at}/loop_guard`, (request) => {
  const device = switchOf(request);
  const { guard } = switching(device);
  const all = [...device.ports.map((_, place) => place), ...groupPorts(device)];
  const confList = all.map((place) => ({
    alias: nameOf(device, place),
    errorHandleType: guard.off.includes(place) ? 'disable' : 'shutdown-port',
    detectType: 'loop-detect',
  }));
  return { data: { switch: guard.enable, confList } };
});
route('POST', `${at}/loop_guard`, (request) => {
  const device = writableSwitch(request);
  const { guard } = switching(device);
  guard.enable = request.query.enable === 'true';
  for (const { alias, errorHandleType } of [request.body].flat() as Doc[]) {
    const place = placeOf(device, alias);
    guard.off = guard.off.filter((one) => one !== place);
    if (errorHandleType === 'disable') guard.off.push(place);
  }
  return {};
});

route('GET', `${at}/dhcp_snooping`, (request) => {
  const device = switchOf(request);
  const { enable, option82, ports } = switching(device).snooping;
  return { enable, option82, trustPorts: ports.map((place) => ({ alias: nameOf(device, place) })) };
});
route('PUT', `${at}/dhcp_snooping`, (request) => {
  const device = onlineSwitch(request);
  const wanted: string[] = request.body.trustPorts ?? [];
  const ports = wanted.map((alias) => placeOf(device, alias));
  switching(device).snooping = { enable: !!request.body.enable, option82: !!request.body.option82, ports };
  return {};
});

route('POST', `${at}/cable/trigger`, (request) => {
  const device = onlineSwitch(request);
  const wanted = `${request.query.ports}`.split(',');
  testCables(
    request.world,
    device,
    device.ports.flatMap(({ name }, place) => (wanted.includes(name) ? [place] : [])),
  );
  return {};
});
route('GET', `${at}/cable/status`, (request) => ({
  data: { diagnosisStatus: cablesAreTested(request.world, switchOf(request)) ? 'COMPLETE' : 'EXECUTING' },
}));
route('GET', `${at}/cable`, (request) => {
  const device = switchOf(request);
  return {
    data: switching(device).cables.ports.map((place) => ({
      alias: device.ports[place]?.name,
      status: cableOf(device, place),
      statusDesc: '',
    })),
  };
});

route('GET', `${at}/aggregate`, (request) => {
  const device = switchOf(request);
  const agPorts = Object.entries(switching(device).groups).flatMap(([aggregateId, members]) =>
    members.map((portId) => ({
      portId,
      alias: device.ports[portId]?.name,
      aggregateId: Number(aggregateId),
      sn: device.serialNumber,
    })),
  );
  return { agPorts };
});
route('PUT', `${at}/aggregate`, (request) => {
  const device = onlineSwitch(request);
  const groups: Record<number, number[]> = {};
  for (const { portId, aggregateId } of (request.body.agPorts ?? []) as Doc[]) {
    groups[aggregateId] = [...(groups[aggregateId] ?? []), Number(portId)];
  }
  joinPorts(request.world, device, groups);
  return {};
});
route('GET', `${at}/aggregate/list`, (request) => {
  const device = switchOf(request);
  if (device.productType === 'LOQ') return { portList: [] };
  const portList = Array.from({ length: MAX_GROUPS }, (_, i) => {
    const firstPort = device.ports[switching(device).groups[i + 1]?.[0] ?? -1];
    const vlans = firstPort ? vlansOf(firstPort) : [1];
    return {
      portGroupId: groupPort(device, i + 1),
      agId: i + 1,
      alias: `Ag${i + 1}`,
      portName: `Ag${i + 1}`,
      type: vlans.length > 1 ? 'Trunk' : 'Access',
      vlan: firstPort?.vlan ?? 1,
      vlanList: textOf(vlans),
    };
  });
  return { portList: paged(portList, request.query) };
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
  Object.fromEntries(Object.entries(words).flatMap(([name, own]) => (name in row ? [[own, row[name]]] : [])));
const toCloud = (words: Record<string, string>, row: Doc): Doc =>
  Object.fromEntries(Object.entries(words).flatMap(([name, own]) => (own in row ? [[name, row[own]]] : [])));

route('GET', `${at}/l3/interfaces`, (request) => ({
  data: switching(switchOf(request)).interfaces.map((row) => ({
    ...toCloud(interfaceWords, row),
    dhcpEnable: `${row.ignore}` === '0' ? '1' : '0',
  })),
}));
route('POST', `${at}/l3/interfaces`, (request) => {
  const state = switching(writableSwitch(request));
  const ignore = `${request.body.dhcpEnable}` === '1' ? '0' : '1';
  const entry = { ...toSwitch(interfaceWords, request.body), ignore, id: request.body.id || request.world.nextId() };
  state.interfaces = [...state.interfaces.filter(({ id }) => `${id}` !== `${entry.id}`), entry];
  return {};
});
route('DELETE', `${at}/l3/interfaces/:id`, (request) => {
  const state = switching(onlineSwitch(request));
  state.interfaces = state.interfaces.filter(({ id }) => `${id}` !== request.params.id);
  return {};
});
route('GET', `${at}/l3/routes`, (request) => ({
  routeList: paged(
    switching(switchOf(request)).routes.map((row) => toCloud(routeWords, row)),
    request.query,
    2000,
  ),
}));
route('POST', `${at}/l3/routes`, (request) => {
  const row = toSwitch(routeWords, request.body);
  switching(writableSwitch(request)).routes.push({ ...row, id: request.world.nextId(), effective: '1' });
  return {};
});
route('PUT', `${at}/l3/routes/:id`, (request) => {
  const knownEntry = switching(onlineSwitch(request)).routes.find(({ id }) => `${id}` === request.params.id);
  if (!knownEntry) throw new Refusal(7601, 'no such route');
  Object.assign(knownEntry, toSwitch(routeWords, request.body), { id: knownEntry.id });
  return {};
});
route('DELETE', `${at}/l3/routes`, (request) => {
  const state = switching(onlineSwitch(request));
  const gone = `${request.query.ids}`.split(',');
  state.routes = state.routes.filter(({ id }) => !gone.includes(`${id}`));
  return {};
});
route('GET', '/service/api/conf/switch/dhcp/staus/:sn', (request) => ({
  supportSecondaryIp: deviceOf(request, request.params.sn).productType !== 'LOQ',
}));

route('GET', '/service/api/maint/device/:sn/detail', (request) => {
  const { serialNumber, productClass, productType, hostName, software, ip, mac } = deviceOf(request, request.params.sn);
  const onlineStatusText = onlineStatus(request.world, deviceOf(request, request.params.sn));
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
