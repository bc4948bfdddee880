import { devicesOf, mayWrite, networkOf, onlineStatus } from '../cloudWorld';
import { restart } from '../device/life';
import { Refusal, route } from '../routes';

route('GET', '/service/api/maint/group/device/reboot', (ask) => {
  const network = mayWrite(ask, networkOf(ask, ask.query.group_id));
  const types = `${ask.query.product_types ?? ''}`.split(',');
  const online = devicesOf(ask.world, network).filter(
    (device) => types.includes(device.productType) && onlineStatus(ask.world, device) === 'ON',
  );
  if (!online.length) throw new Refusal(13021, 'No device is online');
  for (const device of online) restart(ask.world, device);
  return {};
});
