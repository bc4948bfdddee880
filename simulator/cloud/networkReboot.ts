/*
 * Restarts the online devices of a network whose product types the request names, after a check of
 * the right to change it.
 */
import { demandWriting, devicesOf, networkOf, onlineStatusOf } from '../cloudWorld';
import { restart } from '../device/life';
import { Refusal, route } from '../routes';

route('GET', '/service/api/maint/group/device/reboot', (request) => {
  const network = demandWriting(request, networkOf(request, request.query.group_id));
  const types = `${request.query.product_types ?? ''}`.split(',');
  const onlineDevices = devicesOf(request.world, network).filter(
    (device) => types.includes(device.productType) && onlineStatusOf(request.world, device) === 'ON',
  );
  // Offline devices are passed over silently; it refuses only if none is left.
  if (!onlineDevices.length) throw new Refusal(13021, 'No device is online');
  for (const device of onlineDevices) restart(request.world, device);
  return {};
});
