import { joinedWifiOf } from '../air';
import { phoneRoute } from '../routes';
import { startWalk } from '../walk';

/**
 * Carries the phone past the access points in `past`, by default those of its present place. An empty list ends the
 * walk.
 */
phoneRoute('POST', '/walk', ({ world, phone, body }) => {
  const lanId = joinedWifiOf(world, phone)?.lanId;
  const accessPoints = world.devices.filter(
    (device) => device.lanId === lanId && device.radios.length && device.status === 'ON',
  );
  const past = body.past ?? accessPoints.slice(0, 4).map(({ serialNumber }) => serialNumber);
  startWalk(world, phone, past, body.seconds, body.gap);
  return { past };
});
