/*
 * Gathers the settings of a network's scene from its devices and its `documents`, and tells
 * whether the network can have a scene at all. `reconf/check` refuses with the code of the first
 * obstacle, and `conf_detail` joins the gateway's row, a row for each switch and the address pools
 * with their ports. The other two routes offer choices for a new scene: default VLANs, and the
 * functions for each kind of device. No route here writes settings.
 */
import { devicesOf, lanOfNetwork, networkOf, onlineStatusOf } from '../cloudWorld';
import { commonTypeOf } from '../models';
import { Refusal, route } from '../routes';
import { GUEST_WLAN_ID } from '../site/make';
import { isSwitch, switchSettingsOf } from '../site/switches';
import type { Device, Doc, Network, SsidEntry, World } from '../world';
import { poolsOf, portVlansOf, readDocument } from './smartScene';

// The settings of a network's scene, read from its devices. What only the cloud keeps is in the network's
// `documents`: `vlanNames` by VLAN, `vlanAcl`, `flowPolicies`, `apLanVlans`, `sceneRuns`, `unknownDevice`.

const gatewayOf = (world: World, network: Network): Device | undefined =>
  devicesOf(world, network).find(({ productType }) => /^(GATEWAY|QO)$/.test(commonTypeOf(productType)));

/**
 * Takes the digits right before the `P`: `B20P15` gives 20. A version without this pattern gives
 * 0, and so counts as too old.
 */
const generationOf = (software: string) => Number(/(\d+)P\d+/.exec(software)?.[1] ?? 0);

/** Refuses networks that can't be set up as a scene. The error code tells why. */
route('GET', '/service/api/sceneconfv2/reconf/check', (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.group_id);
  const gateway = gatewayOf(world, network);
  // The order of these checks matters, as the first obstacle decides the code. A network without a
  // gateway gets 37006 even if one of its devices is offline.
  if (!gateway) throw new Refusal(37006, 'There is no gateway');
  if (devicesOf(world, network).some((device) => onlineStatusOf(world, device) !== 'ON')) {
    throw new Refusal(36002, 'A device is offline');
  }
  if (network.documents.unknownDevice) throw new Refusal(37010, 'There is an unknown device');
  // Comes before the firmware check, so such a gateway gets 37015 however old its firmware is.
  if (/^(PEQ|WIM)$/.test(gateway.productType)) throw new Refusal(37015, 'No scene is possible');
  // 19 is refused and 20 passes. `neededGenerationFor` names the same limit for `flowCtrl`, so the
  // two have to change together.
  if (generationOf(gateway.software) < 20) {
    const { productType } = gateway;
    throw new Refusal(37011, 'The firmware is too old', {
      list: [{ commonType: commonTypeOf(productType), productType }],
    });
  }
  return { list: [] };
});

/** Returns the gateway's part in a network's settings: Wi-Fis, rules, bandwidth limits, and the VLANs of its ports. */
const gatewayRowOf = (world: World, network: Network, gateway: Device): Doc => {
  const ssids: SsidEntry[] = lanOfNetwork(world, network.lnid)?.documents.wireless?.ssidList ?? [];
  // Just the first entry of the list is reported. Its bands are multiplied by 1000 below, so 50
  // becomes 50000.
  const { tcSwitch, list: [line] = [] as Doc[] } = readDocument(world, gateway, 'flowctrl');
  const { vlanAcl, flowPolicies = [], apLanVlans = [] } = network.documents;
  // A Wi-Fi without a VLAN is reported in VLAN 1, because `Number(undefined)` is NaN and gives way
  // to the 1. A missing password becomes an empty string, and the Wi-Fi then counts as open.
  return {
    sn: gateway.serialNumber,
    nimboApSsidReqs: ssids.map(({ ssidName, password = '', vlanId, wlanId, tmngt }) => ({
      ssidName,
      password,
      vlanId: Number(vlanId) || 1,
      wlanId: Number(wlanId),
      isOpen: !password,
      isGuest: Number(wlanId) === GUEST_WLAN_ID,
      tmngt,
    })),
    vlanAclConf: vlanAcl ?? { rejectWanVlanIds: [], rejectLanVlanIds: [] },
    gwFlowIpPolicyReq: flowPolicies,
    gwAuthFlowPolicyReq: [
      { enable: tcSwitch === 'on', upwidth: line?.uploadBand * 1000, downwidth: line?.downloadBand * 1000 },
    ],
    vuVlanPorts: portVlansOf(world, gateway),
    kivSingleLanVlan: apLanVlans,
  };
};

/** Returns a switch's part in a network's settings: whether it prevents loops and checks address servers. */
const switchRowOf = (device: Device): Doc => {
  const { guard, snooping } = switchSettingsOf(device);
  return { sn: device.serialNumber, swEnableLgpReq: guard.enable, swEnalbeDhcpSnoopingReq: snooping.enable };
};

route('GET', '/service/api/sceneconfv2/reconf/conf_detail', (request) => {
  const { world } = request;
  const network = networkOf(request, request.query.group_id);
  const gateway = gatewayOf(world, network);
  const switches = devicesOf(world, network).filter(isSwitch);
  // Without a gateway there are no marks: each VLAN then has an empty `vuVlanPortList`, and `list`
  // holds just the switches.
  const marks = gateway ? portVlansOf(world, gateway) : [];
  const portsIn = (vlan: number) =>
    switches.flatMap(({ serialNumber: sn, ports }) => {
      // Positions count from 0, like `port` in the answer of the `swvlanport` route. A port counts
      // for its untagged VLAN, not for its tagged ones: ports in the VLANs 1, 60 and 60 give [1,
      // 2] for VLAN 60. A switch without such a port is left out.
      const list = ports.flatMap((port, position) => (port.vlan === vlan ? [position] : []));
      return list.length ? [{ sn, list }] : [];
    });
  return {
    sceneType: network.sceneType,
    opsIdCount: network.documents.sceneRuns ?? 0,
    list: [...(gateway ? [gatewayRowOf(world, network, gateway)] : []), ...switches.map(switchRowOf)],
    networkVlanDhcpList: poolsOf(world, network).map((pool) => ({
      ...pool,
      isSysDef: [1, 60, 70, 80, 244].includes(pool.vlanId),
      swPortList: portsIn(pool.vlanId),
      vuVlanPortList: marks.filter(({ vlan }) => vlan === pool.vlanId).map(({ port }) => ({ port })),
    })),
  };
});

route('GET', '/service/api/sceneconfv2/:groupId/preconf/swvlandhcps', (request) => {
  const lan = lanOfNetwork(request.world, networkOf(request, request.params.groupId).lnid);
  // VLAN 1 takes the gateway address of the network's LAN, the others derive theirs from their
  // number: 60 gives 192.168.60.1. The mask of VLAN 244 leaves two usable addresses, that of the
  // others 254.
  const defaultVlanOf = (vlanId: number, desc: string, relateWlanId?: number) => ({
    vlanId,
    desc,
    relateWlanId,
    gwSviIpAddr: vlanId === 1 ? lan?.gateway : `192.168.${vlanId}.1`,
    gwSviMask: vlanId === 244 ? '255.255.255.252' : '255.255.255.0',
  });
  return {
    data: [
      defaultVlanOf(1, 'Main Wi-Fi', 1),
      defaultVlanOf(80, 'Visitors', 8),
      defaultVlanOf(60, 'Office'),
      defaultVlanOf(70, 'Cameras'),
      defaultVlanOf(244, 'IPTV'),
    ],
  };
});

const accessPointTypes = ['KIV', 'HUX', 'AP'];
const switchTypes = ['LOQ', 'FEP', 'SWITCH'];
/**
 * Each role gets this whole list, also functions that don't suit it. An access point thus has
 * `flowCtrl` too, but with `NA` as its version.
 */
const businesses = [
  { businessType: 'ssid_set', relateDeviceType: accessPointTypes },
  { businessType: 'vlan_set' },
  { businessType: 'iptv', relateDeviceType: [...accessPointTypes, ...switchTypes] },
  { businessType: 'LoopSwitch', relateDeviceType: switchTypes },
  { businessType: 'dhcp_snooping', relateDeviceType: switchTypes },
  { businessType: 'SsidTimeMng', relateDeviceType: accessPointTypes },
  { businessType: 'flowCtrl' },
];
/** Returns the firmware generation that a function needs. Only gateways limit the bandwidth. */
const neededGenerationFor = (businessType: string, role: string) =>
  businessType !== 'flowCtrl' ? 'ALL' : role === 'GATEWAY' ? '20' : 'NA';

route('POST', '/service/api/sceneconfv2/scene_ability/:type', ({ body }) => {
  // A body that isn't an array gives an empty answer. Otherwise each pair has a key such as
  // `PEQ_GATEWAY`, and a pair that occurs twice just replaces its equal.
  const roles: Doc[] = Array.isArray(body) ? body : [];
  return {
    data: Object.fromEntries(
      roles.map(({ productType, deviceRole }) => [
        `${productType}_${deviceRole}`,
        businesses.map((business) => ({
          ...business,
          softwareVersion: neededGenerationFor(business.businessType, deviceRole),
          productType,
          deviceRole,
        })),
      ]),
    ),
  };
});
