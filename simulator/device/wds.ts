import { devicesAt, isUp } from '../air';
import { command } from './webApi';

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
