import { deviceOf, devicesOf, lanOfNetwork, mayWrite, networkOf, onlineDevice, onlineStatus } from '../cloudWorld';
import { portsInOrder } from '../device/gatewayPorts';
import { runCommand } from '../device/webApi';
import { route } from '../routes';
import type { Device, Doc, Network, World } from '../world';

const at = (start: string, last: number) => start.replace(/\d+$/, `${last}`);

const isGateway = ({ productType }: Device) => /^(VUX|VU|ZOQ)$/.test(productType);

export const document = (world: World, device: Device, module: string): Doc =>
  runCommand(world, device, 'devConfig.get', { module }).data ?? {};

/** The gateway's own interfaces, and one for each VLAN that only a Wi-Fi uses so far. */
export const poolsOf = (world: World, network: Network): Doc[] => {
  const gateway = devicesOf(world, network).find(isGateway);
  if (!gateway) return [];
  const interfaces: Doc[] = document(world, gateway, 'network').lan ?? [];
  const ssids: Doc[] = lanOfNetwork(world, network.lnid)?.documents.wireless?.ssidList ?? [];
  const isMissing = ({ vlanId }: Doc) => vlanId && !interfaces.some(({ vlanid }) => `${vlanid}` === `${vlanId}`);
  const missing = [...new Set(ssids.filter(isMissing).map(({ vlanId }) => `${vlanId}`))].map((vlanid) => {
    const ipaddr = `192.168.${vlanid}.1`;
    return { vlanid, ipaddr, netmask: '255.255.255.0', ipstart: at(ipaddr, 2), limit: '253', ignore: '0' };
  });
  return [...interfaces, ...missing].map(({ vlanid, ipaddr, netmask, ipstart, limit, ignore }) => {
    const users = ssids.filter(({ vlanId }) => `${vlanId || 1}` === `${vlanid}`);
    const hasPool = ignore !== '1';
    return {
      vlanId: Number(vlanid),
      desc: network.documents.vlanNames?.[vlanid] ?? users[0]?.ssidName ?? 'LAN',
      networkType: users.length ? 'WIRELESS' : 'NO_USED',
      dhcpPoolEnable: hasPool,
      gwSviIpAddr: ipaddr,
      gwSviMask: netmask,
      gwDns: ipaddr,
      gwDhcpIpStart: hasPool ? ipstart : '',
      gwDhcpIpEnd: hasPool ? at(ipstart, Math.min(Number(ipstart.split('.').at(-1)) + Number(limit) - 1, 254)) : '',
      gwDhcpPoolSn: hasPool ? gateway.serialNumber : '',
    };
  });
};

route('GET', '/service/api/smartscene/network/vlandhcpconf', (ask) => {
  const pools = poolsOf(ask.world, networkOf(ask, ask.query.group_id));
  return { data: ask.query.all_intf_ips === 'true' ? pools : pools.filter(({ dhcpPoolEnable }) => dhcpPoolEnable) };
});

/** Managed switches can give out addresses, too. */
route('GET', '/service/api/sceneconfv2/:groupId/getdhcpabilitydevs', (ask) => ({
  data: devicesOf(ask.world, networkOf(ask, ask.params.groupId))
    .filter((device) => isGateway(device) || device.productType === 'FEP')
    .map(({ serialNumber }) => ({ serialNumber })),
}));

const MLLB = '/service/api/smartscene/network/kov/mllb';
route('GET', MLLB, (ask) => ({ data: !!deviceOf(ask, ask.query.sn).documents.balancesLines }));
route('POST', MLLB, (ask) => {
  const device = onlineDevice(ask, ask.query.sn);
  const network = ask.world.networks.find(({ lnid }) => lnid === device.networkId);
  if (network) mayWrite(ask, network);
  device.documents.balancesLines = ask.query.enable === 'true';
  return {};
});

/** For each VLAN the marks of the gateway's LAN ports. */
export const portVlansOf = (world: World, device: Device): { vlan: number; port: string[] }[] => {
  const ports = portsInOrder(device);
  const isLan = (_: unknown, i: number) => ports[i]?.name === 'LAN';
  const rows: Doc[] = document(world, device, 'vlan_port').list ?? [];
  return rows.map(({ vlanid, port }) => ({ vlan: Number(vlanid), port: port.filter(isLan) }));
};
route('GET', '/service/api/smartscene/network/vu/portvlan', (ask) => ({
  data: portVlansOf(ask.world, deviceOf(ask, ask.query.sn)),
}));

route('GET', '/service/api/smartscene/network/swvlanport', (ask) => {
  networkOf(ask, ask.query.group_id);
  const device = deviceOf(ask, ask.query.sn);
  return {
    data: device.ports.map(({ name, vlan, tagged, linkedTo }, port) => ({
      port,
      alias: name,
      type: tagged.length ? 'Trunk' : 'Access',
      vlan,
      vlanList: tagged.join(','),
      isAutoRecognition: false,
      isUplink: !!linkedTo && linkedTo === device.parentSn,
    })),
  };
});

const PLACES = 4;

/** A hall in a hotel, with an access point at each of its places. */
route('GET', '/service/api/highdensitywifi/conf', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const points = devicesOf(ask.world, network).filter(
    (device) => device.productType === 'KIV' && onlineStatus(ask.world, device) === 'ON',
  );
  const devConfs = points.slice(0, PLACES).map(({ serialNumber, hostName }, i) => ({
    locationId: i + 1,
    sn: serialNumber,
    groupId: network.groupId,
    devName: hostName,
  }));
  return { data: { placeMode: 'SQUARE', badStaAvgRate: 80, devConfs: points.length < PLACES ? [] : devConfs } };
});

route('GET', '/service/api/highdensitywifi/conf/radio/ssid', (ask) => {
  const network = networkOf(ask, ask.query.group_id);
  const [ssid]: Doc[] = lanOfNetwork(ask.world, network.lnid)?.documents.wireless?.ssidList ?? [];
  return {
    data: deviceOf(ask, ask.query.sn).radios.map(({ radioId, channel, power, bandwidth }) => ({
      radioId,
      channel,
      pwr: power,
      bandwith: bandwidth,
      ssid: ssid?.ssidName ?? '',
    })),
  };
});

route('POST', '/service/api/smartscene/network/:groupId/introduction', (ask) => {
  networkOf(ask, ask.params.groupId);
  const wanted: string[] = ask.body.list ?? [];
  return {
    list: wanted.map((businessId) => {
      const businessName = businessId.replaceAll('_', ' ');
      return {
        businessId,
        businessName,
        businessDesc: `What ${businessName} does for the network.`,
        totalNum: ask.world.networks.length,
        hotList: ['Set up in a few minutes', 'Nothing to install'],
        configSteps: ['Choose the devices', 'Check the settings', 'Save'],
      };
    }),
  };
});

/** What a main device sees around it. */
route('POST', '/service/api/sceneconfv2/neibor/:sn/:type/:same', (ask) => {
  const device = deviceOf(ask, ask.params.sn);
  device.documents.neighbours = ask.body;
  return {};
});
