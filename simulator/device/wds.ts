import { devicesAt, isUp } from '../air';
import type { Device } from '../world';
import { type Call, command } from './webApi';

/** A wireless bridge's links: with the far ends that hang on it, or with the one that it hangs on itself. */
command('devSta.get', 'wds_list', ({ world, lan, device }) => {
  const list = devicesAt(world, lan.id)
    .filter((one) => one.productType === 'PYK' && isUp(world, one))
    .filter((one) => one.parentSn === device.serialNumber || device.parentSn === one.serialNumber)
    .map(({ mac, role, serialNumber, hostName }) => ({
      mac,
      role: role || 'NA',
      sn: serialNumber,
      deviceAliasName: hostName,
      rxrate: '780',
      rssi: '-52',
    }));
  return { list, total: list.length };
});

command('devSta.get', 'wds_status', ({ device }) => ({
  role: device.role,
  lock: `${device.documents.pairedWith !== undefined}`,
  soft_lock: 'false',
}));

/** The bridges of the place by their links; one without its partner stands alone. */
const pairs = ({ world, lan }: Call) => {
  const bridges = devicesAt(world, lan.id).filter((one) => one.productType === 'PYK' && isUp(world, one));
  const far = (one: Device) => bridges.filter(({ parentSn }) => parentSn === one.serialNumber);
  return bridges
    .filter(({ parentSn }) => !bridges.some(({ serialNumber }) => serialNumber === parentSn))
    .map((one) => [one, ...far(one)]);
};

command('devSta.get', 'wds_list_lite', (call) => ({
  list_all: pairs(call).map((pair) => ({
    list_pair: pair.map(({ serialNumber: sn, mac, role: rl, productClass: dt, hostName: hn, ip, ...device }) => ({
      ...{ sn, mac, rl, dt, hn, ip, nid: device.networkId, nn: device.networkName },
      ...{ rs: '-52', ts: '780', ct: '86400', ch: '149' },
    })),
  })),
}));

command('devSta.get', 'wds_list_all', (call) => {
  const list = pairs(call).map((pair) => ({
    list_pair: pair.map(({ serialNumber: sn, mac, role, productClass: dev_type, hostName, ip: userIp, ...device }) => ({
      ...{ sn, mac, role, dev_type, hostname: hostName, userIp, softversion: device.software },
      ...{ networkId: device.networkId, networkName: device.networkName, rssi: '-52', tx_speed: '780', channel: '149' },
      // After a radar event: the channel that the bridge had to leave, and when.
      ...{ dch: device.documents.radar?.channel ?? '0', dtm: device.documents.radar?.time ?? '' },
    })),
  }));
  return { list_all: list, total: list.flatMap(({ list_pair }) => list_pair).length };
});
