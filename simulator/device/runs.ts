import { devicesAt, isUp } from '../air';
import { pathRate } from '../cables';
import { Refusal } from '../routes';
import type { Device, Doc } from '../world';
import { type Call, command, systemCall } from './webApi';

/** How far a run has come, 0 to 1; each device has one run of a kind. */
const begin = ({ world, device, module }: Call) => {
  device.documents[`run ${module}`] = world.clock.now();
};
const passed = ({ world, device, module }: Call, seconds: number): number | null => {
  const since = device.documents[`run ${module}`];
  return since === undefined ? null : Math.min(1, (world.clock.now() - since) / (seconds * 1000));
};

command('devSta.set', 'speedtest', (call) => {
  begin(call);
  return { result: 'success' };
});
command('devSta.get', 'speedtest', (call) => {
  const done = passed(call, 16);
  if (done === null) return { status: 'idle', download: '0', upload: '0' };
  if (!call.lan.internet) return { status: 'error', download: '0', upload: '0' };
  // A device measures a little less than its cables carry.
  const cables = pathRate(call.world, call.device) * 0.8;
  return {
    status: done < 0.5 ? 'download' : done < 1 ? 'upload' : 'finish',
    download: (Math.min(486.2, cables) * Math.min(1, done * 2)).toFixed(2),
    upload: (done < 0.5 ? 0 : Math.min(96.4, cables) * (done * 2 - 1)).toFixed(2),
  };
});

const SEARCH = 8;

command('devSta.set', 'wifi_diag', (call) => {
  const done = passed(call, SEARCH);
  // A second search has to wait for the first.
  if (done !== null && done < 1) return { code: 1, result: 'running' };
  begin(call);
  return { code: 0, result: 'success' };
});
command('devSta.get', 'wifi_diag', (call) => {
  const done = passed(call, SEARCH);
  if (done === null || done < 1) return undefined;
  const { world, lan } = call;
  // Who is cut off is still heard, and says why (`documents.fault`); who has no power is not.
  const heard = devicesAt(world, lan.id).filter((one) =>
    isUp(world, one) ? one.networkId === '0' : one.documents.fault,
  );
  return {
    diagTime: world.clock.now(),
    diag_info: heard.map((device) => ({
      sn: device.serialNumber,
      deviceCode: device.productClass,
      networkId: device.networkId,
      fault: device.documents.fault ?? ['Z'],
      isPPPOE: device.documents.dialsIn ? 'yes' : 'no',
      runMode: 'component',
      linkStatus: isUp(world, device) ? 'online' : 'offline',
      mac: device.mac,
    })),
  };
});

/** The self-check: one code for each thing looked at, and codes for what was found. */
export const checkCodes = {
  ports: '1000000001',
  addressConflict: '1000000002',
  loop: '1000000003',
  dhcp: '1000000004',
  internet: '1000000005',
  cloud: '1000000006',
  noLink: '1000000101',
  noInternet: '1000000105',
};

command('devSta.set', 'dev_diag', (call) => {
  begin(call);
  return { result: 'success' };
});
command('devSta.get', 'dev_diag', (call) => {
  const done = passed(call, 10) ?? 0;
  const { ports, addressConflict, loop, dhcp, internet, cloud, noLink, noInternet } = checkCodes;
  const wan = call.device.ports.find(({ name }) => name === 'WAN');
  const row = (code: string, found = '', data: Doc = {}) => ({
    code,
    status: found ? 'error' : 'success',
    list: found ? [{ code: found, data }] : [],
  });
  const all = [
    row(ports, wan && !wan.up ? noLink : '', { port: 'WAN' }),
    row(addressConflict),
    row(loop),
    row(dhcp),
    row(internet, call.lan.internet ? '' : noInternet),
    row(cloud, call.lan.internet ? '' : noInternet),
  ];
  return { process: `${(done * 100).toFixed(2)}%`, list: all.slice(0, Math.floor(done * all.length)) };
});

// Earlier firmware examines itself on a path of its own, and speaks Chinese only.
systemCall('system', 'startCheck', begin);
systemCall('system', 'getCheckResult', (call) => {
  const done = passed(call, 10) ?? 0;
  const all = [
    { check_type: 'port', name: '网口接线', ret: 'ok' },
    { check_type: 'loop', name: '环路检测', ret: 'ok' },
    { check_type: 'dns', name: 'dns配置', ret: call.lan.internet ? 'ok' : 'error' },
  ];
  const isFound = done === 1 && !call.lan.internet;
  const found = { cfg_check_type: 'dns', result_tip: '可能导致无法上网', fail_reason: 'DNS', advise: 'DNS<br>WAN' };
  return {
    data: {
      process: `${(done * 100).toFixed(2)}%`,
      check_type_list: all.slice(0, Math.floor(done * all.length)),
      check_list: isFound ? [found] : [],
    },
  };
});

command('devSta.set', 'fastAutoChan', ({ world, lan, data }) => {
  const wanted = [data.sn ?? []].flat();
  devicesAt(world, lan.id)
    .filter((device) => device.radios.length && (!wanted.length || wanted.includes(device.serialNumber)))
    .forEach((device, i) => {
      const [low, high] = device.radios.map((radio) => (radio.fixed ? undefined : radio));
      if (low) Object.assign(low, { channel: [1, 6, 11][i % 3], chutil: Math.max(8, low.chutil - 12) });
      if (high) Object.assign(high, { channel: [36, 149, 44, 157][i % 4], chutil: Math.max(4, high.chutil - 8) });
    });
  return { result: 'success' };
});

/** What the old router on its LAN port sends: the device's document `oldRouter`. */
command('devSta.get', 'pppoe_learn', ({ device }) => {
  if (!device.documents.oldRouter) throw new Refusal(1, '未学习到账号');
  return device.documents.oldRouter;
});
command('devSta.set', 'pppoeCheck', (call) => {
  begin(call);
  call.device.documents.pppoeAsked = call.data;
  return { result: 'success' };
});
command('devSta.get', 'pppoeCheck', (call) => {
  const asked: Doc = call.device.documents.pppoeAsked ?? {};
  const done = passed(call, 4) ?? 0;
  const wrong = `${asked.password ?? ''}`.includes('wrong');
  return { status: done < 1 ? 'checking' : 'finish', result: done < 1 ? '' : wrong ? 'fail' : 'success' };
});

// Links over the air.
command('devSta.get', 'repeater_status', ({ device }) => ({
  repeater: { radio: device.relayMode === 'wirelessBridge' ? '5G' : '', ssid: device.documents.repeater?.ssid ?? '' },
}));
command('devSta.get', 'repeater_scan', ({ world, lan, data }) => {
  const five = data.radio === '5G';
  const others = world.strangers.concat(
    world.lans
      .filter((one) => one !== lan && one.id !== 'new')
      .flatMap((one, i) => {
        const [first] = (one.documents.wireless?.ssidList ?? []) as Doc[];
        if (!first) return [];
        const shared = { lanId: one.id, deviceSn: '', alone: false, bssid: `5E:20:00:00:00:${(10 + i).toString(16)}` };
        return [
          {
            ...shared,
            ssid: `${first.ssidName}`,
            password: `${first.password}`,
            level: -55 - i * 4,
            frequency: five ? 5180 : 2437,
          },
        ];
      }),
  );
  return {
    apList: others
      .filter(({ frequency }) => frequency > 5000 === five)
      .map(({ ssid, bssid, password, level }) => ({
        ssid,
        bssid,
        channel: five ? '36' : '6',
        extCh: '0',
        rssi: `${level}`,
        authMode: password ? 'WPA2PSK' : 'OPEN',
        encrypType: password ? 'AES' : 'NONE',
        ssidEncode: 'utf-8',
      })),
  };
});
/** The main device also asks another one in the phone's place. */
command('devSta.get', 'apcliInfo', ({ world, device: asked, lan, params }) => {
  const device = devicesAt(world, lan.id).find(({ ip }) => ip === params.remoteIp) ?? asked;
  return {
    connStatus: device.parentSn ? '1' : '0',
    ssid: '@Tolvar-link',
    band: '5G',
    rssi: '-52',
    channf: '-95',
    chutil: `${device.radios[1]?.chutil ?? 10}`,
    rxrate: '780',
    txrate: '650',
    flowup: '182000',
    flowdown: '1460000',
    assoctime: `${Math.floor((world.clock.now() - device.startTime) / 1000)}`,
  };
});

/** Home routers of the same kind near by that nobody has configured can be paired. */
const pairable = ({ world, device }: Call): Device[] =>
  world.devices.filter(
    (one) => one !== device && one.networkId === '0' && /^(WIM|PEQ)$/.test(one.productType) && isUp(world, one),
  );

command('devSta.get', 'meshpair', (call) => {
  if ('pairstatus' in call.data) {
    const done = passed({ ...call, module: 'meshpair' }, 12);
    return {
      pairstatus: done === null ? 'idle' : done < 1 ? 'pairing' : 'success',
      list: call.device.documents.paired ?? [],
    };
  }
  return {
    routelist: pairable(call).map((one) => ({
      sn: one.serialNumber,
      mac: one.mac,
      deviceType: one.productClass,
      hostName: one.hostName,
      rssi: '-48',
    })),
  };
});
command('devSta.set', 'meshpair', (call) => {
  const { lan, device, data } = call;
  const text = JSON.stringify(data.choicepair ?? '');
  const chosen = pairable(call).filter((one) => text.includes(one.serialNumber) || text.includes(one.mac));
  if (!chosen.length) throw new Refusal(3, 'nothing to pair with');
  begin(call);
  device.documents.paired = chosen.map(({ serialNumber }) => ({ sn: serialNumber, status: 'success' }));
  for (const one of chosen) joinMesh(lan.id, device, one);
  return { result: 'success' };
});

const joinMesh = (lanId: string, main: Device, node: Device) => {
  const { networkId, networkName, groupId, groupName, password } = main;
  Object.assign(node, { lanId, networkId, networkName, groupId, groupName, password });
  Object.assign(node, {
    parentSn: main.serialNumber,
    relayMode: 'wirelessBridge',
    forwardMode: 'wirelessBridge',
    role: 'slave',
  });
  node.ip = main.ip.replace(/\d+$/, `${20 + (Number(node.serialNumber.slice(-3)) % 200)}`);
};

// Applications that can be blocked.
const appTree = [
  { name: 'Video', id: '1', children: ['Streamly', 'ClipTown', '影视坊'].map((name, i) => ({ name, id: `10${i}` })) },
  {
    name: 'Games',
    id: '2',
    children: ['Blockfall', 'Star Miners', '天天棋牌'].map((name, i) => ({ name, id: `20${i}` })),
  },
  { name: 'Social', id: '3', children: ['Chatter', 'Loopback', '圈子'].map((name, i) => ({ name, id: `30${i}` })) },
];
const policies = ({ device }: Call): Doc[] => {
  device.documents.appPolicies ??= [];
  return device.documents.appPolicies;
};
command('devSta.get', 'content_audit', (call) => ({
  list: call.data.func === 'app_idy_get_app_tree' ? appTree : structuredClone(policies(call)),
}));
command('devSta.set', 'content_audit', (call) => {
  const { func, names = [], ...policy } = call.data;
  const list = policies(call);
  if (func === 'ca_del_app_policy')
    call.device.documents.appPolicies = list.filter((one) => !names.includes(one.policy));
  else if (func === 'ca_set_app_policy') {
    const at = list.findIndex((one) => policy.policy && one.policy === policy.policy);
    if (at < 0)
      list.push({ ...policy, policy: `policy_${call.world.nextId()}`, ip_group: `range_${call.world.nextId()}` });
    else list[at] = policy;
  } else throw new Refusal(3, `unknown func ${func}`);
  return { code: 0, result: 'success' };
});
