/*
 * Answers web API commands for simulated wireless bridges: lists of links with their signal and
 * channel, settings documents, and changes of network, password and management Wi-Fi. The ends of
 * a link share the second radio of the head, so readers look it up through `headOf`, and channel
 * or width written to a far end's documents doesn't reach the radio. State lives in the radios, in
 * `device.documents` and, for Wi-Fi that a whole place shares, in `lan.documents`. Changes that
 * interrupt the link go through `restartLink`, whose time stamp `linkOf` later uses to count the
 * connection time. The commands are registered by calls at the top level, so they exist once this
 * module has been imported.
 */
import { isUp, mainDeviceOf } from '../air';
import { bridgeLinksAt, bridgesAt, headOf } from '../bridges';
import { decipher, encipher } from '../cipher';
import { radioCountries } from '../radioCountries';
import { Refusal } from '../routes';
import { makeWirelessDocument } from '../site/make';
import type { Device, Doc, World } from '../world';
import { setWireless } from './config';
import { restart } from './life';
import { bridgeCommand, type Call, documentOf, systemCall } from './webApi';

// Commands that wireless bridges answer in a way of their own. `bridgesForCommand` has chosen the bridges before.

const success = () => ({ code: 0, result: 'success' });

/**
 * The link is as old as the latest of three moments: the last restart of the link, the start of
 * this bridge and the start of its head. A link that began 400 ms ago would round down to 0
 * seconds, so 1 is the least that is returned.
 */
const linkOf = (world: World, device: Device) => {
  const { rssi = -52, rate = 780, since = 0 } = device.documents.link ?? {};
  const startedAt = Math.max(since, device.startTime, headOf(world, device).startTime);
  return { rssi, rate, seconds: Math.max(1, Math.floor((world.clock.now() - startedAt) / 1000)) };
};

/**
 * Read at the head, so both ends report the same channel. A head without a second radio gives an
 * empty string.
 */
const channelOf = (world: World, device: Device) => `${headOf(world, device).radios[1]?.channel ?? ''}`;

/** Restarts a link, as after each change of its settings. */
const restartLink = (world: World, device: Device) => {
  // Starting from the head means that a change at one far end also resets the time of the head and
  // of its other far ends.
  const head = headOf(world, device);
  for (const otherDevice of bridgesAt(world, device.lanId)) {
    if (otherDevice === head || otherDevice.parentSn === head.serialNumber) {
      // The old fields are spread first, so a stored signal and rate survive and only the start
      // time changes.
      otherDevice.documents.link = { ...otherDevice.documents.link, since: world.clock.now() };
    }
  }
};

/** Returns the name of a link's Wi-Fi, which ends with the code of the pairing. */
const linkSsidOf = (world: World, device: Device) => {
  // The code is read from the head, so both ends give the same name even if only the head has
  // stored it.
  const { pairCode } = headOf(world, device).documents;
  return pairCode ? `@Tolvar-kiv-${pairCode}` : '@Tolvar-wds';
};

const stampOf = (world: World) => {
  const stamp = Math.floor(world.clock.now() / 1000);
  return { configId: stamp, configTime: stamp, currentTime: stamp };
};

// The lists.

bridgeCommand('devSta.get', 'wds_list', ({ world, lan, device }) => {
  // Only direct partners are listed: the far ends of this bridge, or the head that it hangs on.
  // Two far ends of the same head don't see each other here.
  const list = bridgesAt(world, lan.id)
    .filter(
      (otherDevice) => otherDevice.parentSn === device.serialNumber || device.parentSn === otherDevice.serialNumber,
    )
    .map((otherDevice) => ({
      mac: otherDevice.mac,
      role: otherDevice.role.toUpperCase() || 'NA',
      sn: otherDevice.serialNumber,
      deviceAliasName: otherDevice.hostName,
      rxrate: `${linkOf(world, otherDevice).rate}`,
      rssi: `${linkOf(world, otherDevice).rssi}`,
    }));
  return { list, total: list.length };
});

// The lock is the text "true" only if the bridge stands in a link with at least one other bridge.
// A bridge alone in its group gives "false".
bridgeCommand('devSta.get', 'wds_status', ({ world, lan, device }) => ({
  role: device.role,
  lock: `${bridgeLinksAt(world, lan.id).some((pair) => pair.length > 1 && pair.includes(device))}`,
  soft_lock: 'false',
}));

/**
 * Carries the same readings as `fullRowOf` under short keys. Signal, rate and time are sent as
 * text.
 */
const shortRowOf = (world: World, device: Device): Doc => {
  const { rssi, rate, seconds } = linkOf(world, device);
  return {
    ...{ sn: device.serialNumber, mac: device.mac, rl: device.role, dt: device.productClass, hn: device.hostName },
    ...{ ip: device.ip, nid: device.networkId, nn: device.networkName },
    ...{ rs: `${rssi}`, ts: `${rate}`, ct: `${seconds}`, ch: channelOf(world, device) },
  };
};

bridgeCommand('devSta.get', 'wds_list_lite', ({ world, lan }) => ({
  list_all: bridgeLinksAt(world, lan.id).map((pair) => ({
    list_pair: pair.map((device) => shortRowOf(world, device)),
  })),
}));

/**
 * `connectTime` counts from the start of the link and `onlineTime` from the start of the bridge,
 * so the two differ after a link restart. The channel load is scaled by 2.55 and rounded: 40
 * becomes 102, and 100 becomes 255.
 */
const fullRowOf = (world: World, device: Device): Doc => {
  const { rssi, rate, seconds } = linkOf(world, device);
  const { radar } = device.documents;
  return {
    ...{ sn: device.serialNumber, mac: device.mac, role: device.role, dev_type: device.productClass },
    ...{ hardversion: device.hardware, softversion: device.software, hostname: device.hostName },
    ...{ networkId: device.networkId, networkName: device.networkName, userIp: device.ip },
    ...{ rssi: `${rssi}`, tx_speed: `${rate}`, connectTime: `${seconds}` },
    onlineTime: `${Math.floor((world.clock.now() - device.startTime) / 1000)}`,
    ...{ channel: channelOf(world, device), ssid: linkSsidOf(world, device), channf: '-95' },
    chutil: `${Math.round((device.radios[1]?.chutil ?? 0) * 2.55)}`,
    // After a radar event: the channel that the bridge had to leave, and when.
    ...{ dch: radar?.channel ?? '0', dtm: radar?.time ?? '' },
  };
};

// The answer has two shapes. Without `devSn` it holds all links, and `total` counts the bridges in
// them, so two links of two bridges give 4. With `devSn` it is the row of that one link, without a
// total.
bridgeCommand('devSta.get', 'wds_list_all', ({ world, lan, data }) => {
  const pairs = bridgeLinksAt(world, lan.id);
  const pairRowOf = (pair: Device[]) => ({ list_pair: pair.map((device) => fullRowOf(world, device)) });
  if (!data.devSn) return { total: pairs.flat().length, list_all: pairs.map(pairRowOf) };
  const ownDevices = pairs.find((pair) => pair.some(({ serialNumber }) => serialNumber === data.devSn));
  if (!ownDevices) throw new Refusal(4, 'device is offline');
  return pairRowOf(ownDevices);
});

// Documents that each bridge keeps for itself.

/**
 * Adds the commands that read and write a document of a wireless bridge, such as "radio". `onWrite` changes the
 * simulated bridge accordingly; `refresh` puts in what other bridges may have changed since.
 */
const bridgeDocument = (
  module: string,
  makeDocument: (call: Call) => Doc,
  onWrite: (call: Call) => void = () => {},
  refresh: (call: Call, document: Doc) => void = () => {},
) => {
  // `refresh` works on a clone, so present values reach the answer without being written into the
  // stored document.
  const read = (call: Call) => {
    const document = structuredClone(documentOf(call, makeDocument));
    refresh(call, document);
    return document;
  };
  bridgeCommand('devConfig.get', module, read);
  // A write replaces the whole document: fields that the caller leaves out are gone afterwards.
  // `sn` is taken off first so that it isn't stored as a setting. The document is in place before
  // `onWrite` runs.
  bridgeCommand('devConfig.set', module, (call) => {
    const { sn: _targets, ...document } = call.data;
    call.device.documents[module] = document;
    onWrite(call);
    return success();
  });
};

bridgeDocument(
  'network',
  ({ world, lan, device }) => ({
    ...stampOf(world),
    ...{ networkId: device.networkId, groupId: device.groupId, wanName: 'wan', wanNum: '1', lanNum: '0' },
    wan: [{ proto: 'static', ipaddr: device.ip, netmask: lan.mask, gateway: lan.gateway }],
  }),
  ({ device, data }) => {
    // Only the first line counts, and only a static one with an address moves the bridge. Mask and
    // gateway are kept in the document but change nothing else.
    const [line] = data.wan ?? [];
    if (line?.proto === 'static' && line.ipaddr) device.ip = line.ipaddr;
  },
);

/** The link's radio comes first. Both ends have the channel that is set at the head. */
bridgeDocument(
  'radio',
  ({ world, device }) => ({
    ...stampOf(world),
    radioList: [...device.radios].reverse().map(({ radioId }) => ({
      ...{ radioIndex: `${radioId}`, type: radioId === 1 ? '2.4G' : '5G', enable: 'true' },
      ...{ channel: 'auto', txpower: 'auto', distance: '1000' },
    })),
  }),
  (call) => {
    const { world, device, data } = call;
    const isHead = headOf(world, device) === device;
    for (const row of (data.radioList ?? []) as Doc[]) {
      // Both sides are compared as text, so a caller may send the index as a number or a string.
      const radio = device.radios.find(({ radioId }) => `${radioId}` === `${row.radioIndex}`);
      if (!radio) continue;
      // "auto" is not a number, so it leaves the power as it is. This stands before the check for
      // the head because each end sets its own power.
      if (Number(row.txpower)) radio.power = Number(row.txpower);
      // The second radio of a far end follows the head, so its channel is skipped here. The first
      // radio doesn't carry the link and can be set at either end.
      if (radio.radioId === 2 && !isHead) continue;
      radio.fixed = row.channel !== 'auto';
      // With "auto" the flag above is cleared, but the radio keeps the channel that it is on.
      if (Number(row.channel)) radio.channel = Number(row.channel);
    }
    restartLink(world, device);
  },
  ({ world, device }, { radioList }) => {
    for (const row of radioList as Doc[]) {
      // The row of radio 2 is filled from the head and other rows from the bridge itself. Thus a
      // far end shows the head's channel even if its own stored document says otherwise.
      const head = row.radioIndex === '2' ? headOf(world, device) : device;
      const radio = head.radios.find(({ radioId }) => `${radioId}` === row.radioIndex);
      if (radio) row.channel = radio.fixed ? `${radio.channel}` : 'auto';
    }
  },
);

bridgeDocument(
  'pyk_wireless',
  ({ world, device }) => ({
    ...stampOf(world),
    radioList: [{ type: '5G', bandWidth: '40' }],
    ssidList: [
      {
        ...{ wlanId: '1', relatedRadio: '2', mode: device.role === 'cpe' ? 'sta' : 'ap', enable: 'true' },
        ...{ ssidName: linkSsidOf(world, device), encryptionMode: 'wpa_wpa2-psk', password: '' },
      },
    ],
  }),
  ({ world, device, data }) => {
    const width = Number(data.radioList?.[0]?.bandWidth);
    // Only a write at the head finds a radio here. At a far end the document is stored and the
    // link restarts, but the width stays.
    const radio = headOf(world, device) === device ? device.radios[1] : undefined;
    if (radio && width) radio.bandwidth = width;
    restartLink(world, device);
  },
  ({ world, device }, { radioList }) => {
    // Replaces the stored width by that of the head, so both ends report the width in use.
    const radio = headOf(world, device).radios[1];
    if (radioList?.[0] && radio) radioList[0].bandWidth = `${radio.bandwidth}`;
  },
);

// `country_channel` reads the country from the first entry of this list. The list is empty until
// the first write.
bridgeDocument(
  'country_code',
  ({ world }) => ({ ...stampOf(world), radioList: [] }),
  ({ world, device }) => restartLink(world, device),
);

/**
 * Both ends are included: 36 to 64 in steps of 4 gives (64 - 36) / 4 + 1 = 8 channels. The
 * distance should be a multiple of the step, or the last channel isn't reached.
 */
const channelsBetween = (firstChannel: number, lastChannel: number, step = 4) =>
  Array.from({ length: (lastChannel - firstChannel) / step + 1 }, (_, i) => firstChannel + i * step);
const LOW_CHANNELS = channelsBetween(36, 64);
const MIDDLE_CHANNELS = channelsBetween(100, 140);
/**
 * Five channels: 149, 153, 157, 161 and 165. The entry for ID below takes the first four and so
 * ends at 161.
 */
const HIGH_CHANNELS = channelsBetween(149, 165);
/** The 5 GHz channels by country. Other countries have those of China. */
const channelsByCountry: Record<string, number[]> = {
  CN: [...LOW_CHANNELS, ...HIGH_CHANNELS],
  US: [...LOW_CHANNELS, ...MIDDLE_CHANNELS, ...HIGH_CHANNELS],
  DE: [...LOW_CHANNELS, ...MIDDLE_CHANNELS],
  GB: [...LOW_CHANNELS, ...MIDDLE_CHANNELS],
  JP: [...LOW_CHANNELS, ...MIDDLE_CHANNELS],
  ID: HIGH_CHANNELS.slice(0, 4),
};

bridgeCommand('devSta.get', 'country_channel', ({ device, data }) => {
  // Any query type but "channellist" gets the list of countries instead of channels.
  if (data.qry_type !== 'channellist') return radioCountries.map(({ name, code }) => ({ name, shortName: code }));
  const country = device.documents.country_code?.radioList?.[0]?.country ?? 'CN';
  const channelRowsOf = (channels: number[]) => channels.map((channel) => ({ channel }));
  return {
    channel_2G: channelRowsOf(channelsBetween(1, 13, 1)),
    channel_5G: channelRowsOf(channelsByCountry[country] ?? [...LOW_CHANNELS, ...HIGH_CHANNELS]),
  };
});

bridgeCommand('devCap.get', 'wireless', () => ({ distance: { automatic_range: '1', distance_max: '15000' } }));

bridgeCommand('devSta.get', 'pyk_model', ({ device }) => ({ model: device.documents.workModel ?? 'standard' }));
bridgeCommand('devSta.set', 'pyk_model', ({ device, data }) => {
  // The pattern is anchored at both ends, so only the three exact words pass. A missing model is
  // refused, too.
  if (!/^(standard|distance|speed)$/.test(data.model)) throw new Refusal(3, 'unknown model');
  device.documents.workModel = data.model;
  return success();
});

/** Moves the link to a quieter channel. */
bridgeCommand('devSta.set', 'pykFastAutoChan', ({ world, device }) => {
  const radio = headOf(world, device).radios[1];
  if (!radio) throw new Refusal(3, 'no radio');
  // Switches between two channels: 157 goes to 149, and any other channel goes to 157. The load
  // drops by 8 but not below 4, so 30 becomes 22 and 10 becomes 4. `fixed` is left alone, so a
  // radio on "auto" is still shown as "auto".
  Object.assign(radio, { channel: radio.channel === 157 ? 149 : 157, chutil: Math.max(4, radio.chutil - 8) });
  restartLink(world, device);
  return success();
});

bridgeCommand('devSta.set', 'wds_reboot', ({ world, device }) => {
  restart(world, device);
  return success();
});

// What the bridges of a network share.

/** Tells whether a bridge shares the place's management Wi-Fi. Bridges of other networks have their own. */
const isOfPlace = ({ world, lan, device }: Call) => mainDeviceOf(world, lan)?.networkId === device.networkId;
/**
 * The document is made on the first read, in the place's documents or in the bridge's own. Callers
 * get a clone that they may edit before saving.
 */
const managementWifiOf = (call: Call): Doc => {
  const { documents } = isOfPlace(call) ? call.lan : call.device;
  documents.wireless ??= makeWirelessDocument(call.world, []);
  return structuredClone(documents.wireless);
};
/**
 * The shared Wi-Fi goes through `setWireless`, which can refuse it and also updates clients. A
 * bridge of another network just stores its document.
 */
const saveManagementWifi = (call: Call, document: Doc) => {
  if (isOfPlace(call)) setWireless(call.world, call.lan, document);
  else call.device.documents.wireless = document;
  return success();
};

bridgeCommand('acConfig.get', 'wireless', managementWifiOf);
bridgeCommand('acConfig.set', 'wireless', (call) => {
  const { sn: _targets, ...document } = call.data;
  if (!Array.isArray(document.ssidList)) throw new Refusal(3, 'ssidList is missing');
  return saveManagementWifi(call, document);
});
/** Switches the management Wi-Fi on or off. */
bridgeCommand('devSta.set', 'rmt_mngssid', (call) => {
  // The edit must be made on a clone. `setWireless` compares the stored list with the new one, and
  // with an edit in place it would find no difference and leave the clients as they were.
  const document = managementWifiOf(call);
  for (const ssid of document.ssidList ?? []) ssid.enable = `${call.data.mngssidStatus}`;
  return saveManagementWifi(call, document);
});

bridgeCommand('devSta.set', 'networkId', ({ world, lan, device, data }) => {
  // A missing name keeps the present one, but a missing group puts the bridge back into group "0".
  const { networkId, networkName = device.networkName, groupId = '0', parentGroupId } = data;
  if (!networkId) throw new Refusal(3, 'networkId is missing');
  Object.assign(device, { networkId: `${networkId}`, networkName, groupId: `${groupId}` });
  // If the main device moves, the shared Wi-Fi document gets the new network number as well. For
  // another bridge, the move decides which document `managementWifiOf` uses from then on.
  if (mainDeviceOf(world, lan) === device && lan.documents.wireless) lan.documents.wireless.networkId = `${networkId}`;
  if (parentGroupId !== undefined) lan.documents.parentGroupId = parentGroupId;
  return success();
});

const setPassword = (device: Device, password: string) => {
  // Setting the same password again must not end the sessions, so it returns early.
  if (device.password === password) return;
  device.password = password;
  device.sessions.clear();
};

bridgeCommand('acConfig.get', 'kestro_password', ({ world, device }) => ({
  ...{ networkId: device.networkId, groupId: device.groupId },
  ...{ type: 'enc', password: encipher(device.password, world.deviceKey) },
}));
bridgeCommand('acConfig.set', 'kestro_password', ({ world, device, data }) => {
  const isPlain = data.type === 'noenc';
  // Everything that isn't marked "noenc" is deciphered. The checks below also catch a result that
  // is empty or missing.
  const password = isPlain ? `${data.password ?? ''}` : decipher(`${data.password ?? ''}`, world.deviceKey);
  const isGood = !!password && password.length >= 5 && password.length <= 64;
  // A bad plain password is answered with "fail", while a bad enciphered one is refused with an
  // error.
  if (!isGood && isPlain) return { result: 'fail' };
  if (!isGood) throw new Refusal(1, 'the password is not accepted');
  setPassword(device, password);
  return { result: 'success' };
});

const MERGE_MS = 19000;

// The caller learns at once that the merge was accepted, but the bridges change only after
// `MERGE_MS`, 19 seconds later.
bridgeCommand('devSta.set', 'networkId_merge', ({ world, lan, device, data }) => {
  const { fromNetworkId, toNetworkId, password, fromSn = [] } = data;
  const fail = (reason: string) => ({ result: 'fail', reason });
  if (device.networkId !== `${toNetworkId}`) return fail('The bridge belongs to another network.');
  if (password !== device.password) return fail('The password is wrong.');
  // A bridge is taken only if it is at this place, is named in `fromSn` and still belongs to the
  // network that the caller gave. Other serial numbers are passed over silently.
  const takenDevices = bridgesAt(world, lan.id).filter(
    (otherDevice) => fromSn.includes(otherDevice.serialNumber) && otherDevice.networkId === `${fromNetworkId}`,
  );
  if (!takenDevices.length) return fail('There is no bridge to take in.');
  // Network number and name are copied now, so a change of the target during the wait doesn't
  // alter what the taken bridges get.
  const { networkId, networkName } = device;
  world.clock.after(MERGE_MS, () => {
    for (const otherDevice of takenDevices) {
      Object.assign(otherDevice, { networkId, networkName });
      setPassword(otherDevice, password);
    }
  });
  return { result: 'success', reason: '' };
});

/** Tells whether a bridge of the network has a firmware image or installs one. */
systemCall('system', 'getUpgradePykAllStatus', ({ world, device }) => {
  // All devices of the same place and network are looked at, not just bridges.
  const ownDevices = world.devices.filter(
    ({ lanId, networkId }) => lanId === device.lanId && networkId === device.networkId,
  );
  // A device that is switched on but not up counts as installing. One that is switched off counts
  // only if it holds an image.
  const isBusy = (otherDevice: Device) =>
    otherDevice.documents.uploadedImage || (otherDevice.status === 'ON' && !isUp(world, otherDevice));
  return { hasImg: ownDevices.some(isBusy) ? 1 : 0 };
});
