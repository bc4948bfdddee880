import { devicesAt, isUp } from '../air';
import { pathRate } from '../cables';
import { Refusal } from '../routes';
import type { Doc } from '../world';
import { type Call, command, systemCall } from './webApi';

/** Begins a run. A device has one for each module. */
const begin = ({ world, device, module }: Call) => {
  device.documents[`run ${module}`] = world.clock.now();
};
/** Returns the progress of the run, 0 to 1, or null if there was none. */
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

const SEARCH_SECONDS = 8;

command('devSta.set', 'wifi_diag', (call) => {
  const done = passed(call, SEARCH_SECONDS);
  // A second search has to wait for the end of the first.
  if (done !== null && done < 1) return { code: 1, result: 'running' };
  begin(call);
  return { code: 0, result: 'success' };
});
command('devSta.get', 'wifi_diag', (call) => {
  const done = passed(call, SEARCH_SECONDS);
  if (done === null || done < 1) return undefined;
  const { world, lan } = call;
  // Neighbours still hear an offline device that has a `fault`, but not one without power.
  const heard = devicesAt(world, lan.id).filter((device) =>
    isUp(world, device) ? device.networkId === '0' : device.documents.fault,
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

/** Codes of the self-check: first for the checks, then for the faults. */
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

// The self-check of earlier firmware. Its texts are in Chinese only.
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
    call.device.documents.appPolicies = list.filter((entry) => !names.includes(entry.policy));
  else if (func === 'ca_set_app_policy') {
    const index = list.findIndex((entry) => policy.policy && entry.policy === policy.policy);
    const named = (name: string) => policy[name] || `${name}_${call.world.nextId()}`;
    // The device makes up missing names.
    const kept = Object.fromEntries(['policy', 'ip_group', 'app_group', 'ip_name'].map((name) => [name, named(name)]));
    list.splice(index < 0 ? list.length : index, 1, { ...policy, ...kept });
  } else throw new Refusal(3, `unknown func ${func}`);
  return { code: 0, result: 'success' };
});
