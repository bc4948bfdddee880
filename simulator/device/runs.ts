/*
 * Simulates tasks that take time, such as speed tests, searches for neighbours and self-checks,
 * and also sets radio channels and application policies. Starting a run stores just the clock's
 * time in `device.documents`; nothing goes on in the background, and a later read works out the
 * progress from the time that has passed. Results are therefore made at reading and reflect the
 * network as it is then.
 */
import { devicesAt, isUp } from '../air';
import { pathRateOf } from '../cables';
import { Refusal } from '../routes';
import type { Doc } from '../world';
import { type Call, command, systemCall } from './webApi';

/** Begins a run. A device has one for each module. */
const beginRun = ({ world, device, module }: Call) => {
  // The module is part of the key, so a speed test and a search can run at the same time. Starting
  // again overwrites the time and so begins the same run anew.
  device.documents[`run ${module}`] = world.clock.now();
};
/** Returns the progress of the run, 0 to 1, or null if there was none. */
const progressOf = ({ world, device, module }: Call, seconds: number): number | null => {
  const since = device.documents[`run ${module}`];
  // Stays at 1 once the time is over, so a result can be read again later. With 16 seconds, 4
  // seconds after the start give 0.25.
  return since === undefined ? null : Math.min(1, (world.clock.now() - since) / (seconds * 1000));
};

command('devSta.set', 'speedtest', (call) => {
  beginRun(call);
  return { result: 'success' };
});
command('devSta.get', 'speedtest', (call) => {
  const progress = progressOf(call, 16);
  if (progress === null) return { status: 'idle', download: '0', upload: '0' };
  if (!call.lan.internet) return { status: 'error', download: '0', upload: '0' };
  // A device measures a little less than its cables carry.
  const cables = pathRateOf(call.world, call.device) * 0.8;
  // The first half of the run measures the download, the second the upload. At 0.25 the download
  // shows half its final value and the upload 0; at 0.75 the download is complete and the upload
  // has reached half. Slow cables lower both final values.
  return {
    status: progress < 0.5 ? 'download' : progress < 1 ? 'upload' : 'finish',
    download: (Math.min(486.2, cables) * Math.min(1, progress * 2)).toFixed(2),
    upload: (progress < 0.5 ? 0 : Math.min(96.4, cables) * (progress * 2 - 1)).toFixed(2),
  };
});

const SEARCH_SECONDS = 8;

command('devSta.set', 'wifi_diag', (call) => {
  const progress = progressOf(call, SEARCH_SECONDS);
  // A second search has to wait for the end of the first.
  if (progress !== null && progress < 1) return { code: 1, result: 'running' };
  beginRun(call);
  return { code: 0, result: 'success' };
});
command('devSta.get', 'wifi_diag', (call) => {
  const progress = progressOf(call, SEARCH_SECONDS);
  // There is no result before the search ends, nor if none was begun.
  if (progress === null || progress < 1) return undefined;
  const { world, lan } = call;
  // Neighbours still hear an offline device that has a `fault`, but not one without power.
  const heardDevices = devicesAt(world, lan.id).filter((device) =>
    isUp(world, device) ? device.networkId === '0' : device.documents.fault,
  );
  return {
    diagTime: world.clock.now(),
    diag_info: heardDevices.map((device) => ({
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
  beginRun(call);
  return { result: 'success' };
});
command('devSta.get', 'dev_diag', (call) => {
  // Without a run the progress is 0, which gives '0.00%' and an empty list.
  const progress = progressOf(call, 10) ?? 0;
  const { ports, addressConflict, loop, dhcp, internet, cloud, noLink, noInternet } = checkCodes;
  const wan = call.device.ports.find(({ name }) => name === 'WAN');
  // The fault decides the row: an empty one makes a success without details, whatever `data`
  // holds.
  const row = (code: string, fault = '', data: Doc = {}) => ({
    code,
    status: fault ? 'error' : 'success',
    list: fault ? [{ code: fault, data }] : [],
  });
  const checks = [
    row(ports, wan && !wan.up ? noLink : '', { port: 'WAN' }),
    row(addressConflict),
    row(loop),
    row(dhcp),
    row(internet, call.lan.internet ? '' : noInternet),
    row(cloud, call.lan.internet ? '' : noInternet),
  ];
  // Checks appear one after another. With six of them, a progress of 0.5 shows the first three,
  // and the full list needs a progress of 1.
  return { process: `${(progress * 100).toFixed(2)}%`, list: checks.slice(0, Math.floor(progress * checks.length)) };
});

// The self-check of earlier firmware. Its texts are in Chinese only.
systemCall('system', 'startCheck', beginRun);
systemCall('system', 'getCheckResult', (call) => {
  const progress = progressOf(call, 10) ?? 0;
  const checks = [
    { check_type: 'port', name: '网口接线', ret: 'ok' },
    { check_type: 'loop', name: '环路检测', ret: 'ok' },
    { check_type: 'dns', name: 'dns配置', ret: call.lan.internet ? 'ok' : 'error' },
  ];
  // The advice waits for the end of the run, though the failed check itself shows up in the list
  // at the same moment, being the last of the three.
  const isFound = progress === 1 && !call.lan.internet;
  const dnsFault = { cfg_check_type: 'dns', result_tip: '可能导致无法上网', fail_reason: 'DNS', advise: 'DNS<br>WAN' };
  return {
    data: {
      process: `${(progress * 100).toFixed(2)}%`,
      check_type_list: checks.slice(0, Math.floor(progress * checks.length)),
      check_list: isFound ? [dnsFault] : [],
    },
  };
});

command('devSta.set', 'fastAutoChan', ({ world, lan, data }) => {
  // Takes one serial number, a list or none; none means that the devices of the LAN with radios
  // all take part.
  const serialNumbers = [data.sn ?? []].flat();
  devicesAt(world, lan.id)
    .filter((device) => device.radios.length && (!serialNumbers.length || serialNumbers.includes(device.serialNumber)))
    .forEach((device, i) => {
      // A radio with a fixed channel becomes undefined but keeps its place, so the second radio
      // isn't mistaken for the first.
      const [lowRadio, highRadio] = device.radios.map((radio) => (radio.fixed ? undefined : radio));
      // Neighbouring devices in the list get different channels: the fourth one starts over with
      // 1. The load falls by 12 but not below 8, so 30 becomes 18 and 15 becomes 8.
      if (lowRadio) Object.assign(lowRadio, { channel: [1, 6, 11][i % 3], chutil: Math.max(8, lowRadio.chutil - 12) });
      if (highRadio)
        Object.assign(highRadio, { channel: [36, 149, 44, 157][i % 4], chutil: Math.max(4, highRadio.chutil - 8) });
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
/**
 * Returns the stored list itself, which the command below changes in place. The read command
 * therefore clones it.
 */
const appPoliciesOf = ({ device }: Call): Doc[] => {
  device.documents.appPolicies ??= [];
  return device.documents.appPolicies;
};
command('devSta.get', 'content_audit', (call) => ({
  list: call.data.func === 'app_idy_get_app_tree' ? appTree : structuredClone(appPoliciesOf(call)),
}));
command('devSta.set', 'content_audit', (call) => {
  const { func, names = [], ...policy } = call.data;
  const list = appPoliciesOf(call);
  // Deletion goes by policy name; names that don't exist are passed over.
  if (func === 'ca_del_app_policy')
    call.device.documents.appPolicies = list.filter((entry) => !names.includes(entry.policy));
  else if (func === 'ca_set_app_policy') {
    // A policy sent without a name matches none, so it is added as a new one.
    const index = list.findIndex((entry) => policy.policy && entry.policy === policy.policy);
    const nameFor = (name: string) => policy[name] || `${name}_${call.world.nextId()}`;
    // The device makes up missing names.
    const policyNames = Object.fromEntries(
      ['policy', 'ip_group', 'app_group', 'ip_name'].map((name) => [name, nameFor(name)]),
    );
    // At the end of the list there is nothing to remove, so the same call appends. Otherwise it
    // replaces the old entry whole, and fields that aren't sent again are gone.
    list.splice(index < 0 ? list.length : index, 1, { ...policy, ...policyNames });
  } else throw new Refusal(3, `unknown func ${func}`);
  return { code: 0, result: 'success' };
});
