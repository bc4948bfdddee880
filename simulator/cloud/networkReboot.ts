import { devicesOf, mayWrite, networkOf, onlineStatus } from '../cloudWorld';
import { restart } from '../device/life';
import { Refusal, route } from '../routes';

route('GET', '/service/api/maint/group/device/reboot', (request) => {
  const network = mayWrite(request, networkOf(request, request.query.group_id));
  const types = `${request.query.product_types ?? ''}`.split(',');
  const online = devicesOf(request.world, network).filter(
    (device) => types.includes(device.productType) && onlineStatus(request.world, device) === 'ON',
  );
  if (!online.length) throw new Refusal(13021, 'No device is online');
  for (const device of online) restart(request.world, device);
  return {};
});
