/*
 * Answers the `systemShell` module of `devSta.set` by matching the sent line against a fixed
 * table; no real shell runs. Each entry pairs an anchored pattern with a function that returns the
 * text a device would print, and some entries also change the simulated world. The handler picks
 * the target devices first, then takes the first entry that matches, runs it once per target and
 * joins the outputs.
 */
import { devicesAt, isUp } from '../air';
import { Refusal } from '../routes';
import type { Device } from '../world';
import { type Call, command } from './webApi';

type Line = { pattern: RegExp; run: (call: Call, target: Device, match: RegExpExecArray) => string };

/** The only command lines that the devices run. A line must match exactly. */
const lines: Line[] = [
  {
    pattern: /^ping -c 2 -W 2 (\d+\.\d+\.\d+\.\d+)$/,
    run: ({ world, lan }, _target, [, ip = '']) => {
      const isDevice = devicesAt(world, lan.id).some((device) => device.ip === ip && isUp(world, device));
      const isClient = world.clients.some(
        (otherClient) => otherClient.lanId === lan.id && otherClient.ip === ip && otherClient.online,
      );
      const isPrivateAddress = /^(10|192\.168|172\.(1[6-9]|2\d|3[01]))\./.test(ip);
      // Loss is all or nothing. An unused 192.168 address gives 100, so 0 packets received and no
      // times; a public address gives 0 as long as the LAN has Internet.
      const lost = isDevice || isClient || (lan.internet && !isPrivateAddress) ? 0 : 100;
      const received = lost ? 0 : 2;
      const times = lost ? '' : '\nround-trip min/avg/max = 1.204/1.315/1.427 ms';
      // The `cmd` page in `webApi` looks for " 100% packet loss" in a bridge's answer to delay it,
      // so this wording must stay.
      return `PING ${ip} (${ip}): 56 data bytes\n\n--- ${ip} ping statistics ---\n2 packets transmitted, ${received} packets received, ${lost}% packet loss${times}\n`;
    },
  },
  { pattern: /^ip addr (add|del) 10\.44\.77\.100\/24 dev br-(lan|wan)$/, run: () => '' },
  {
    pattern:
      /^if \[ -f \/tmp\/firmware\.img \]; then {3}echo "netbrideupgrading"; else {3}echo "netbrideunupgrade"; fi$/,
    run: (_call, target) => (target.documents.uploadedImage ? 'netbrideupgrading\n' : 'netbrideunupgrade\n'),
  },
  {
    pattern:
      /^sed -i "s\/option networkId \.\*\/option networkId \\"0\\"\/g" \/etc\/config\/mqtt; ubus call mqtt\.cfg reload;dev_sta set --module group_change {2}"{\\"networkId\\":\\"xxxxxxxxxx\\",\\"groupId\\":\\"0\\"}";dev_sta set --module deleteConfig "{\\"networkId\\":\\"([\w-]+)\\",\\"sn\\":\[\]}"$/,
    run: ({ world, lan }, _target, [, lnid]) => {
      for (const device of devicesAt(world, lan.id)) {
        if (device.networkId === lnid) Object.assign(device, { networkId: '0', networkName: 'default' });
      }
      return '';
    },
  },
  {
    pattern: /^\/etc\/init\.d\/easycwmp restart$/,
    // A device that didn't contact the cloud does so again.
    run: (_call, target) => {
      if (target.productType !== 'SWITCH') delete target.documents.cwmp;
      return '';
    },
  },
  { pattern: /^uci set init\.global\.stage='done';uci commit init;\/etc\/init\.d\/portal stop$/, run: () => '' },
  {
    pattern:
      /^uci set cwmp\.@cwmp\[0\]\.ACSURL=http:\/\/[\w.:-]+\/service\/acs;uci set cwmp\.@cwmp\[0\]\.SimpleDataMode=0;uci commit cwmp;$/,
    run: () => '',
  },
];

command('devSta.set', 'systemShell', (call) => {
  const { sn, cmd = '' } = call.data;
  // `sn` may be one serial number, a list or missing. Empty strings are dropped, so `''` means the
  // called device itself.
  const serialNumbers = [sn ?? []].flat().filter(Boolean);
  const targets = serialNumbers.length
    ? devicesAt(call.world, call.lan.id).filter(
        (device) => serialNumbers.includes(device.serialNumber) && isUp(call.world, device),
      )
    : [call.device];
  // Reached only when serial numbers were sent and none of them belongs to a running device here.
  // If some do, the line runs on those and the others are left out.
  if (!targets.length) throw new Refusal(4, 'device is offline');
  for (const { pattern, run } of lines) {
    const match = pattern.exec(`${cmd}`);
    if (match) return targets.map((target) => run(call, target, match)).join('');
  }
  console.warn(`${call.device.productClass} refuses the line: ${cmd}`);
  throw new Refusal(6, 'command not allowed');
});
