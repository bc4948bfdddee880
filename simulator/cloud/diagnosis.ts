/*
 * Serves two web pages about one network: a diagnosis and an explanation of its score. The
 * diagnosis first settles the cases in which nothing can be examined, a network without devices or
 * one that is offline. Otherwise it gathers a card for each kind of fault, puts a verdict with
 * their number on top and a summary of the network below. Both pages take their offline devices
 * from the same helper, so they agree on which devices count as offline. Nothing here changes the
 * world, and the texts pass through `say` in English and Chinese.
 */
import { devicesOf, lanOfNetwork, networkOfPage, onlineStatusOf } from '../cloudWorld';
import { linesOf } from '../internetLines';
import { route } from '../routes';
import { button, card, type Html, html, list, result, row, type Say, sayTo, webPage } from '../webPage';
import type { Device, Network, World } from '../world';
import { faultsOf } from './businessMap';
import { clientsOfNetwork } from './clients';
import { POINTS_FOR_OFFLINE_DEVICE, scoreOf } from './networks';
import { crowdedDevicesOf, weakDevicesOf } from './risks';
import { poolsOf, ssidsOf } from './smartScene';

// The web pages that examine a network and explain its score.

const offlineDevicesOf = (world: World, network: Network) =>
  devicesOf(world, network).filter((device) => onlineStatusOf(world, device) !== 'ON');

/** Names a port as the application does: "2" for "Gi2", "2/5" on a chassis. */
export const portLabel = (name: string): string => name.replace(/^Gi(0\/)?/, '');

/** Says where a device is plugged in, so that the user finds its cable. */
export const placeOf = (world: World, { parentSn, parentPort }: Device, say: Say): string | undefined => {
  // A parent outside `world.devices` gives undefined, and each caller deals with that itself: the
  // fault card shows the product class instead, while the score page passes the missing note on.
  const parent = world.devices.find(({ serialNumber }) => serialNumber === parentSn);
  if (!parent) return undefined;
  if (!parentPort) return say(`At ${parent.hostName}`, `接 ${parent.hostName}`);
  // "Gi0/5" becomes "5" and "Gi2" becomes "2", but "Gi2/5" keeps its slot and becomes "2/5".
  const port = portLabel(parentPort);
  return say(`At ${parent.hostName}, port ${port}`, `接 ${parent.hostName} 的 ${port} 端口`);
};

/** Returns a card for each kind of fault in the network. */
const faultCardsOf = (world: World, network: Network, say: Say): Html[] => {
  const cards: Html[] = [];
  const addCard = (title: string, advice: string, rows: Html[]) => {
    // A kind of fault without rows adds no card. `diagnose` relies on this, because it takes the
    // number of cards for the number of problems.
    if (rows.length) cards.push(card(title, html`<ul>${rows}</ul>`, html`<p>${advice}</p>`));
  };
  // Any status other than 'ON' counts as offline, not just an explicit 'OFF'.
  const offlineDevices = offlineDevicesOf(world, network);
  addCard(
    say(`Offline: ${offlineDevices.length}`, `离线设备：${offlineDevices.length} 台`),
    say('Check the power supply and the network cable.', '请检查电源和网线。'),
    offlineDevices.map((device) =>
      row({
        name: device.hostName,
        note: placeOf(world, device, say) ?? device.productClass,
        value: say('Offline', '离线'),
        tone: 'danger',
      }),
    ),
  );
  // Puts all affected access points into a single row. Three of them give the name "Access points:
  // 3" and a note with the three host names, whereas the card for offline devices has a row for
  // each device.
  const addRadioCard = (title: string, advice: string, devices: Device[], state: string) => {
    const name = say(`Access points: ${devices.length}`, `${devices.length} 台 AP`);
    const note = devices.map(({ hostName }) => hostName).join(', ');
    // Without devices the list must be empty. A row that says "Access points: 0" would make
    // `addCard` show a card for a fault that does not exist.
    addCard(title, advice, devices.length ? [row({ name, note, value: state, tone: 'warning' })] : []);
  };
  addRadioCard(
    say('Crowded channels', '信道拥挤'),
    say('Optimise the Wi-Fi: the access points then choose quieter channels.', '建议进行信道优化，选择更空闲的信道。'),
    crowdedDevicesOf(world, network),
    say('Busy', '繁忙'),
  );
  addRadioCard(
    say('Little transmit power', '发射功率过低'),
    say('Raise it in the radio settings.', '请在射频设置中提高。'),
    weakDevicesOf(world, network),
    say('Weak', '弱'),
  );
  // Matches the mode 'open' exactly. A Wi-Fi with any other `encryptionMode` stays off this card.
  const openWifis = ssidsOf(world, network).filter(({ encryptionMode }) => encryptionMode === 'open');
  addCard(
    say('Wi-Fi without a password', 'Wi-Fi 没有密码'),
    say(
      'Anybody can join. Set a password, or a page on which guests sign in.',
      '任何人都能连接，请设置密码或认证页面。',
    ),
    openWifis.map(({ ssidName }) => row({ name: ssidName, value: say('Open', '未加密'), tone: 'warning' })),
  );
  // The faults are looked up by VLAN. A pool whose VLAN has no entry, or an empty one, is left
  // out.
  const faults = faultsOf(world, network);
  // A pool with a description shows that as its name and the VLAN as its note. Without one, the
  // pool of VLAN 20 is named "VLAN 20" and gets no VLAN note, so that the number does not appear
  // twice.
  addCard(
    say('Addresses are running out', 'IP 地址即将用尽'),
    say('Shorten the lease time, so that addresses return sooner.', '请缩短地址租期，让地址更快回收。'),
    poolsOf(world, network)
      .filter(({ vlanId }) => faults[vlanId]?.length)
      .map(({ vlanId, desc }) =>
        row({
          name: desc || `VLAN ${vlanId}`,
          note: desc && `VLAN ${vlanId}`,
          value: say('Nearly full', '即将用尽'),
          tone: 'warning',
        }),
      ),
  );
  return cards;
};

/**
 * The limit itself still counts as good: −76 is weak, −75 is not.
 */
const WEAK_SIGNAL_DBM = -75;

/** Returns what the cloud knows about a network that is online. */
const overviewOf = (world: World, network: Network, say: Say): Html => {
  const devices = devicesOf(world, network);
  // Found by subtraction, so online and offline devices add up to the total. With five devices of
  // which two are offline, the row shows "3/5" in the warning tone.
  const onlineCount = devices.length - offlineDevicesOf(world, network).length;
  const clients = clientsOfNetwork(world, network);
  // Clients without an `ssid` are not on the Wi-Fi, so their `rssi` is ignored.
  const weakCount = clients.filter(({ ssid, rssi }) => ssid && rssi < WEAK_SIGNAL_DBM).length;
  const lines = linesOf(world, network).map(({ isp, download, upload }) =>
    say(`${isp}: ${download} Mbps down, ${upload} Mbps up`, `${isp}：下行 ${download} Mbps，上行 ${upload} Mbps`),
  );
  const wifis = ssidsOf(world, network).map(({ ssidName }) => ssidName);
  // The first row reports a working Internet line without checking it. That holds because
  // `diagnose` returns earlier when the network has no Internet. Anyone who calls this function
  // from elsewhere must make the same check first.
  const rows = [
    row({
      name: say('The Internet line is fine', '外网线路正常'),
      note: lines.join(' · '),
      value: '✓',
      tone: 'success',
    }),
    row({
      name: say('Devices', '设备'),
      note: say('Online, of all', '在线数/总数'),
      value: `${onlineCount}/${devices.length}`,
      tone: onlineCount < devices.length ? 'warning' : 'success',
    }),
    row({
      name: say('Clients', '终端'),
      note: weakCount
        ? say(`${weakCount} of them receive the Wi-Fi only weakly`, `其中 ${weakCount} 个 Wi-Fi 信号弱`)
        : say('Phones, computers and others that are online', '在线的手机、电脑等'),
      value: clients.length,
    }),
  ];
  // A network without Wi-Fi gets no row here, rather than one with the value 0.
  if (wifis.length) rows.push(row({ name: 'Wi-Fi', note: wifis.join(' · '), value: wifis.length }));
  return list(say('The network now', '网络现状'), rows);
};

const diagnose = (world: World, network: Network, say: Say): Html[] => {
  const devices = devicesOf(world, network);
  // Must come before the test for an offline network. With no devices, the number of offline
  // devices equals the number of all devices (0 and 0), and an empty network would be reported as
  // offline.
  if (!devices.length) {
    const advice = say(
      'Add its first device. Then you see here whether all is well.',
      '添加第一台设备后，即可在此查看网络状况。',
    );
    return [result('neutral', say('This network has no devices yet', '网络中还没有设备'), advice)];
  }
  // Without the Internet the cloud knows nothing about the single devices.
  if (!lanOfNetwork(world, network.lnid)?.internet || offlineDevicesOf(world, network).length === devices.length) {
    const advice = say(
      'Check the power supply of the router, and its cable to the Internet. If both are fine, ask the provider.',
      '请检查路由器的电源和外网网线。如均正常，请联系宽带运营商。',
    );
    return [result('danger', say('The network is offline', '网络已离线'), advice)];
  }
  const faultCards = faultCardsOf(world, network, say);
  // Counts kinds of fault, not devices. Four offline devices and one open Wi-Fi make two cards,
  // and the title says that 2 things need a look.
  const count = faultCards.length;
  return [
    count
      ? result(
          'warning',
          count > 1
            ? say(`${count} things need a look`, `发现 ${count} 类问题`)
            : say('One thing needs a look', '发现 1 类问题'),
        )
      : result(
          'success',
          say('All is well', '网络一切正常'),
          say('The cloud has found no faults.', '云端未发现问题。'),
        ),
    ...faultCards,
    overviewOf(world, network, say),
  ];
};

// The button reloads the page, which runs the whole diagnosis again on the present state of the
// world.
route('GET', '/admin/config/diagnose', (request) => {
  const say = sayTo(request);
  return webPage(
    request,
    { title: say('Network diagnosis', '网络诊断') },
    diagnose(request.world, networkOfPage(request), say),
    html`<button onclick="location.reload()">${say('Examine again', '重新检查')}</button>`,
  );
});

route('GET', '/admin/config/score', (request) => {
  const { world } = request;
  const say = sayTo(request);
  const network = networkOfPage(request);
  const score = scoreOf(world, network);
  // The rows explain the score but do not produce it. The total comes from `scoreOf`, and both use
  // `POINTS_FOR_OFFLINE_DEVICE`, so a change to the constant also reaches the texts here.
  const rows = offlineDevicesOf(world, network).map((device) =>
    row({
      name: device.hostName,
      note: placeOf(world, device, say),
      value: `−${POINTS_FOR_OFFLINE_DEVICE}`,
      tone: 'danger',
    }),
  );
  // A score of 90 is still shown as a success, 89 as a warning.
  return webPage(
    request,
    { title: say('Network score', '网络评分详情') },
    result(
      score >= 90 ? 'success' : 'warning',
      say(`${score} of 100 points`, `${score} 分（满分 100）`),
      say(
        `Each device that is offline costs ${POINTS_FOR_OFFLINE_DEVICE} points.`,
        `每台离线设备扣 ${POINTS_FOR_OFFLINE_DEVICE} 分。`,
      ),
    ),
    list(say('Offline devices', '离线设备'), rows, say('None. All devices are online.', '无，所有设备均在线。')),
    button(say('Examine the network', '检查网络'), { type: 'diagnose' }),
  );
});
