import { joinedAir } from '../air';
import { phoneRoute } from '../routes';
import { walk } from '../walk';

/** Carries the phone past the access points in `past`, by default those of its present place. An empty list ends the walk. */
phoneRoute('POST', '/walk', ({ world, phone, body }) => {
  const lanId = joinedAir(world, phone)?.lanId;
  const near = world.devices.filter(
    (device) => device.lanId === lanId && device.radios.length && device.status === 'ON',
  );
  const past = body.past ?? near.slice(0, 4).map(({ serialNumber }) => serialNumber);
  walk(world, phone, past, body.seconds, body.gap);
  return { past };
});
