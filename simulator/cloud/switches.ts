import { rateOf } from '../cables';
import { speaksChinese } from '../chinese';
import { deviceOf, onlineDevice, onlineStatus, paged, writable } from '../cloudWorld';
import { boardsOf, portsOf as socketsOf } from '../models';
import { type CloudAsk, Refusal, route } from '../routes';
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

const cloudPort = (ask: CloudAsk, device: Device, place: number): Doc => {
  const port = portAt(device, place);
  const { notes, interfaces } = switching(device);
  const group = groupOf(device, place);
  const { rx, tx, rxBytes, txBytes, rxGood, txGood } = trafficOf(ask.world, device, port);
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
    switchPortEnable: yes(!interfaces.some((one) => one.iftype === 'route' && Number(one.lpid) === place)),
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

const switchOf = (ask: CloudAsk) => {
  const device = deviceOf(ask, ask.params.sn);
  if (!isSwitch(device)) throw new Refusal(4004, 'not a switch');
  return device;
};

const onlineSwitch = (ask: CloudAsk) => onlineDevice(ask, switchOf(ask).serialNumber);

/** For `POST`: `deviceOf` checks `PUT` and `DELETE` itself. */
const writableSwitch = (ask: CloudAsk) => writable(ask, onlineSwitch(ask));

/** Returns the ports as they were last collected. Finishes a collection whose time is over. */
const portsOf = (ask: CloudAsk, device: Device): Doc[] => {
  const look = () => device.ports.map((_, place) => cloudPort(ask, device, place));
  const { documents } = device;
  if (documents.portsAsked && ask.world.clock.now() - documents.portsAsked >= COLLECTION_MS) {
    documents.portsAsked = undefined;
    if (onlineStatus(ask.world, device) === 'ON') documents.cloudPorts = look();
  }
  documents.cloudPorts ??= look();
  return documents.cloudPorts;
};

/** The ports without `speedConf` and `description`, which only the settings have. */
const shownPorts = (ask: CloudAsk) =>
  portsOf(ask, switchOf(ask)).map(({ speedConf, description, ...port }): Doc => port);

const at = '/service/api/switch/:sn';

route('POST', `${at}/ports/trigger`, (ask) => {
  onlineSwitch(ask).documents.portsAsked = ask.world.clock.now();
  return {};
});
route('GET', `${at}/ports/trigger/running`, (ask) => {
  const device = switchOf(ask);
  portsOf(ask, device);
  return { data: !!device.documents.portsAsked };
});
route('POST', `${at}/poe/trigger`, (ask) => {
  onlineSwitch(ask).documents.powerAsked = ask.world.clock.now();
  return {};
});
route('GET', `${at}/poe/trigger/running`, (ask) => ({
  data: ask.world.clock.now() - (switchOf(ask).documents.powerAsked ?? 0) < POWER_COLLECTION_MS,
}));

route('GET', `${at}/slots`, (ask) => {
  const { productClass } = switchOf(ask);
  return { data: [{ devId: ask.params.sn, slotId: '1', onlineModule: productClass }] };
});
route('GET', `${at}/slots/panel`, (ask) => {
  const { productClass, productType, serialNumber, software } = switchOf(ask);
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
route('GET', `${at}/ports`, (ask) => ({ portList: paged(shownPorts(ask), ask.query, 1000) }));

/** The front panel: odd ports above even ones, on small switches all in one row. */
route('GET', '/switches/:sn/panel', (ask) => {
  const ports = shownPorts(ask);
  const row = (odd: number) => ports.filter(({ order }) => order % 2 === odd);
  return { ports: ports.length > 10 ? [row(1), row(0)] : [ports] };
});

route('GET', `${at}/uplink`, (ask) => {
  const device = switchOf(ask);
  const port = device.ports.find((one) => isUplink(device, one));
  const { rx, tx } = port ? trafficOf(ask.world, device, port) : { rx: 0, tx: 0 };
  return { outputRateBits: tx, inputRateBits: rx };
});
route('GET', `${at}/ports/detail`, (ask) => {
  const wanted = `${ask.query.ports}`.split(',');
  const info = shownPorts(ask).find(({ alias }) => wanted.includes(alias));
  if (!info) throw new Refusal(7003, 'no such port');
  return { info };
});
/** Returns a port's traffic. `up` is towards the Internet: out of the uplink, into all other ports. */
const wayOf = (ask: CloudAsk, device: Device, port: Port) => {
  const { rx, tx, rxBytes, txBytes } = trafficOf(ask.world, device, port);
  return isUplink(device, port)
    ? { up: tx, down: rx, upBytes: txBytes, downBytes: rxBytes }
    : { up: rx, down: tx, upBytes: rxBytes, downBytes: txBytes };
};
route('POST', '/logbiz/api/switch/ports/flow', (ask) => {
  const device = deviceOf(ask, ask.body.sn);
  const wanted: string[] = ask.body.interfaceShorts ?? [];
  const long = (name: string) => name.replace(/^Gi/, 'GigabitEthernet ').replace(/^Fa/, 'FastEthernet ');
  return {
    interfaceFlow: device.ports
      .filter(({ name }) => wanted.includes(name))
      .map((port) => {
        const { up, down, upBytes, downBytes } = wayOf(ask, device, port);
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
route('POST', '/logbiz/api/switch/:sn/ports/flow/history', (ask) => {
  const device = switchOf(ask);
  const port = device.ports.find(({ name }) => name === ask.body.interfaceShort);
  const { up, down } = port ? wayOf(ask, device, port) : { up: 0, down: 0 };
  const { start, end } = ask.body;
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
route('GET', `${at}/ports/conf`, (ask) => {
  const { speedConf: speed, ...port } = cloudPort(ask, switchOf(ask), Number(ask.query.port));
  return { portConf: { ...port, speed } };
});
route('POST', `${at}/ports/conf/list`, (ask) => {
  const wanted: number[] = (ask.body.ports ?? []).map(Number);
  return {
    portConfList: portsOf(ask, switchOf(ask))
      .filter(({ port }) => wanted.includes(port))
      .map(({ port, duplexMode, speedConf, description }) => ({ port, duplexMode, speed: speedConf, description })),
  };
});

const given = (value: unknown) => value !== undefined && value !== null && value !== '';

const configure = (ask: CloudAsk, device: Device, places: number[]) => {
  const { enable, poeAdminStatus, speed: wanted, duplexMode, description, mtu, type, vlan, vlanList } = ask.body;
  const { mediumType } = ask.body;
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
    if (given(poeAdminStatus) && port.poe) supply(ask.world, port, poeAdminStatus === 'On');
    if (typeof enable === 'boolean') enablePort(ask.world, port, enable);
    if (given(vlan) || given(vlanList)) {
      const native = Number(given(vlan) ? vlan : port.vlan);
      const permitted = type === 'Access' ? [] : numbersOf(given(vlanList) ? [vlanList].flat().join(',') : '');
      setVlans(device, [place], native, permitted);
    }
  }
  return {};
};

route('PUT', `${at}/ports/settings`, (ask) => configure(ask, onlineSwitch(ask), (ask.body.ports ?? []).map(Number)));
route('PUT', `${at}/ports/conf`, (ask) => configure(ask, onlineSwitch(ask), [Number(ask.query.port)]));
route('PUT', `${at}/aggregate/:group/settings`, (ask) => {
  const device = onlineSwitch(ask);
  return configure(ask, device, switching(device).groups[Number(ask.params.group)] ?? []);
});

route('GET', `${at}/poe`, (ask) => ({
  data: switchOf(ask)
    .ports.filter(({ poe }) => poe)
    .map(({ name, power }) => ({ alias: name, powerUsed: power, pdClass: power ? 'Class 3' : '' })),
}));
route('GET', `${at}/poe/power`, (ask) => {
  const { most, used } = powerOf(switchOf(ask));
  return { data: { maxPower: most, curPower: used, updateTime: ask.world.clock.now() } };
});
route('POST', '/service/api/switch/poe/restart', (ask) => {
  const device = writableSwitch({ ...ask, params: { sn: ask.body.sn } });
  cyclePower(ask.world, portAt(device, ask.body.portId));
  return {};
});
route('POST', `${at}/poe/restart`, (ask) => {
  const device = writableSwitch(ask);
  const wanted: string[] = ask.body.aliasList ?? [];
  const ports = device.ports.filter(({ name }) => wanted.includes(name));
  if (!ports.length) throw new Refusal(7003, 'no such port');
  for (const port of ports) cyclePower(ask.world, port);
  return {};
});

route('GET', `${at}/vlan`, (ask) => {
  const device = switchOf(ask);
  const members = (vlan: number) => device.ports.filter((port) => vlansOf(port).includes(vlan)).map(({ name }) => name);
  return { vlanList: switching(device).vlans.map((vlanId) => ({ vlanId, ports: members(vlanId).join(',') })) };
});
/** Refuses accounts that may only read; the application uses that to find out. */
route('GET', `${at}/vlan/mode`, (ask) => ({ vlanMode: switching(writableSwitch(ask)).vlanMode }));
route('PUT', '/service/api/switch/vlan/mode', (ask) => {
  const device = writableSwitch({ ...ask, params: { sn: ask.body.sn } });
  switching(device).vlanMode = ask.body.vlanMode;
  return {};
});
route('POST', `${at}/vlan/:vlan`, (ask) => {
  addVlan(writableSwitch(ask), Number(ask.params.vlan), 7251);
  return {};
});
route('DELETE', `${at}/vlan/:vlan`, (ask) => {
  removeVlan(onlineSwitch(ask), Number(ask.params.vlan));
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
route('GET', '/service/api/device/port_link_type/types_enum', (ask) => ({
  typeList: Object.entries(kinds).map(([deviceType, [english, chinese]]) => ({
    deviceType,
    deviceClass: deviceType,
    remark: speaksChinese(ask) ? chinese : english,
  })),
}));
const kindOf = (ask: CloudAsk, { linkedTo }: Port) => {
  const linked = ask.world.devices.find(({ serialNumber }) => serialNumber === linkedTo);
  if (!linked) return undefined;
  return /^(KIV|HUX|AP)$/.test(linked.productType) ? 'AP' : isSwitch(linked) ? 'SWITCH' : 'EXIT_ROUTER';
};
route('GET', `${at}/port_marks`, (ask) => {
  const device = switchOf(ask);
  const { marks, notes } = switching(device);
  const portMarkList = device.ports.flatMap((port, place) => {
    // The user is asked to confirm a guess.
    const guess = notes[place]?.guess;
    const typeAuto = guess ?? kindOf(ask, port);
    const typeManual = marks[place]?.deviceType;
    const deviceType = typeManual ?? typeAuto;
    const needToCheck = !!guess && !typeManual;
    return deviceType ? [{ alias: port.name, deviceType, typeManual, typeAuto, needToCheck }] : [];
  });
  return { portMarkList };
});
route('POST', `${at}/port_marks`, (ask) => {
  const device = writableSwitch(ask);
  const rows: Doc[] = [ask.body.portMarkList ?? ask.body].flat();
  for (const { alias, deviceType } of rows) {
    const place = device.ports.findIndex(({ name }) => name === alias);
    if (place >= 0) switching(device).marks[place] = { deviceType };
  }
  return {};
});

const MAC_COLLECTION_MS = 2000;
route('POST', `${at}/mac/trigger`, (ask) => {
  onlineSwitch(ask).documents.macsAsked = ask.world.clock.now();
  return {};
});
route('GET', `${at}/mac/trigger/status`, (ask) => {
  const isDone = ask.world.clock.now() - (switchOf(ask).documents.macsAsked ?? 0) >= MAC_COLLECTION_MS;
  return { data: { state: isDone ? 'FINISH' : 'EXECUTING' } };
});
const dotted = (mac: string) =>
  mac
    .replaceAll(':', '')
    .toLowerCase()
    .replace(/(....)(....)/, '$1.$2.');
route('GET', `${at}/mac`, (ask) => {
  const device = switchOf(ask);
  return {
    data: macsBehind(ask.world, device).map(({ mac, port, product }) => {
      const group = groupOf(device, port);
      return {
        dstMac: dotted(mac),
        dstInterface: group > 0 ? `lag${group}` : device.ports[port]?.name,
        productType: product,
      };
    }),
  };
});

const isManaged = (ask: CloudAsk) => switchOf(ask).productType !== 'LOQ';
route('GET', `${at}/loop`, (ask) => ({ data: switching(switchOf(ask)).guard.enable }));
route('PUT', `${at}/loop`, (ask) => {
  switching(onlineSwitch(ask)).guard.enable = `${ask.body.enable}` === 'true';
  return {};
});
route('GET', `${at}/loop_guard/support`, (ask) => ({ support: isManaged(ask) }));
route('GET', `${at}/loop_guard`, (ask) => {
  const device = switchOf(ask);
  const { guard } = switching(device);
  const all = [...device.ports.map((_, place) => place), ...groupPorts(device)];
  const confList = all.map((place) => ({
    alias: nameOf(device, place),
    errorHandleType: guard.off.includes(place) ? 'disable' : 'shutdown-port',
    detectType: 'loop-detect',
  }));
  return { data: { switch: guard.enable, confList } };
});
route('POST', `${at}/loop_guard`, (ask) => {
  const device = writableSwitch(ask);
  const { guard } = switching(device);
  guard.enable = ask.query.enable === 'true';
  for (const { alias, errorHandleType } of [ask.body].flat() as Doc[]) {
    const place = placeOf(device, alias);
    guard.off = guard.off.filter((one) => one !== place);
    if (errorHandleType === 'disable') guard.off.push(place);
  }
  return {};
});

route('GET', `${at}/dhcp_snooping`, (ask) => {
  const device = switchOf(ask);
  const { enable, option82, ports } = switching(device).snooping;
  return { enable, option82, trustPorts: ports.map((place) => ({ alias: nameOf(device, place) })) };
});
route('PUT', `${at}/dhcp_snooping`, (ask) => {
  const device = onlineSwitch(ask);
  const wanted: string[] = ask.body.trustPorts ?? [];
  const ports = wanted.map((alias) => placeOf(device, alias));
  switching(device).snooping = { enable: !!ask.body.enable, option82: !!ask.body.option82, ports };
  return {};
});

route('POST', `${at}/cable/trigger`, (ask) => {
  const device = onlineSwitch(ask);
  const wanted = `${ask.query.ports}`.split(',');
  testCables(
    ask.world,
    device,
    device.ports.flatMap(({ name }, place) => (wanted.includes(name) ? [place] : [])),
  );
  return {};
});
route('GET', `${at}/cable/status`, (ask) => ({
  data: { diagnosisStatus: cablesAreTested(ask.world, switchOf(ask)) ? 'COMPLETE' : 'EXECUTING' },
}));
route('GET', `${at}/cable`, (ask) => {
  const device = switchOf(ask);
  return {
    data: switching(device).cables.ports.map((place) => ({
      alias: device.ports[place]?.name,
      status: cableOf(device, place),
      statusDesc: '',
    })),
  };
});

route('GET', `${at}/aggregate`, (ask) => {
  const device = switchOf(ask);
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
route('PUT', `${at}/aggregate`, (ask) => {
  const device = onlineSwitch(ask);
  const groups: Record<number, number[]> = {};
  for (const { portId, aggregateId } of (ask.body.agPorts ?? []) as Doc[]) {
    groups[aggregateId] = [...(groups[aggregateId] ?? []), Number(portId)];
  }
  joinPorts(ask.world, device, groups);
  return {};
});
route('GET', `${at}/aggregate/list`, (ask) => {
  const device = switchOf(ask);
  if (device.productType === 'LOQ') return { portList: [] };
  const portList = Array.from({ length: MAX_GROUPS }, (_, i) => {
    const first = device.ports[switching(device).groups[i + 1]?.[0] ?? -1];
    const vlans = first ? vlansOf(first) : [1];
    return {
      portGroupId: groupPort(device, i + 1),
      agId: i + 1,
      alias: `Ag${i + 1}`,
      portName: `Ag${i + 1}`,
      type: vlans.length > 1 ? 'Trunk' : 'Access',
      vlan: first?.vlan ?? 1,
      vlanList: textOf(vlans),
    };
  });
  return { portList: paged(portList, ask.query) };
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

route('GET', `${at}/l3/interfaces`, (ask) => ({
  data: switching(switchOf(ask)).interfaces.map((row) => ({
    ...toCloud(interfaceWords, row),
    dhcpEnable: `${row.ignore}` === '0' ? '1' : '0',
  })),
}));
route('POST', `${at}/l3/interfaces`, (ask) => {
  const state = switching(writableSwitch(ask));
  const ignore = `${ask.body.dhcpEnable}` === '1' ? '0' : '1';
  const entry = { ...toSwitch(interfaceWords, ask.body), ignore, id: ask.body.id || ask.world.nextId() };
  state.interfaces = [...state.interfaces.filter(({ id }) => `${id}` !== `${entry.id}`), entry];
  return {};
});
route('DELETE', `${at}/l3/interfaces/:id`, (ask) => {
  const state = switching(onlineSwitch(ask));
  state.interfaces = state.interfaces.filter(({ id }) => `${id}` !== ask.params.id);
  return {};
});
route('GET', `${at}/l3/routes`, (ask) => ({
  routeList: paged(
    switching(switchOf(ask)).routes.map((row) => toCloud(routeWords, row)),
    ask.query,
    2000,
  ),
}));
route('POST', `${at}/l3/routes`, (ask) => {
  const row = toSwitch(routeWords, ask.body);
  switching(writableSwitch(ask)).routes.push({ ...row, id: ask.world.nextId(), effective: '1' });
  return {};
});
route('PUT', `${at}/l3/routes/:id`, (ask) => {
  const known = switching(onlineSwitch(ask)).routes.find(({ id }) => `${id}` === ask.params.id);
  if (!known) throw new Refusal(7601, 'no such route');
  Object.assign(known, toSwitch(routeWords, ask.body), { id: known.id });
  return {};
});
route('DELETE', `${at}/l3/routes`, (ask) => {
  const state = switching(onlineSwitch(ask));
  const gone = `${ask.query.ids}`.split(',');
  state.routes = state.routes.filter(({ id }) => !gone.includes(`${id}`));
  return {};
});
route('GET', '/service/api/conf/switch/dhcp/staus/:sn', (ask) => ({
  supportSecondaryIp: deviceOf(ask, ask.params.sn).productType !== 'LOQ',
}));

route('GET', '/service/api/maint/device/:sn/detail', (ask) => {
  const { serialNumber, productClass, productType, hostName, software, ip, mac } = deviceOf(ask, ask.params.sn);
  const onlineStatusText = onlineStatus(ask.world, deviceOf(ask, ask.params.sn));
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
