import type { Device, Phone, World } from './world';

/** A phone that is carried past some access points, to and fro; `gap`: how much of the way it hears nothing halfway. */
type Walk = { past: string[]; seconds: number; gap: number; since: number };

/** Begins a walk past the devices with these serial numbers. With one alone the phone stays beside it. */
export const walk = (world: World, phone: Phone, past: string[], seconds = 30, gap = 0) => {
  phone.documents.walk = { past, seconds, gap, since: world.clock.now() } satisfies Walk;
};

export const isWalking = (phone: Phone): boolean => !!phone.documents.walk?.past.length;

/** How far the phone is from the device: 0 beside it, 1 at the next one. Undefined: out of reach. */
const distance = (world: World, phone: Phone, device: Device) => {
  const { past, seconds, gap, since } = phone.documents.walk as Walk;
  const last = past.length - 1;
  const at = (world.clock.now() - since) / 1000 / seconds;
  const there = last ? last - Math.abs((at % (2 * last)) - last) : 0;
  const isInGap = Math.abs((there % 1) - 0.5) < gap / 2;
  const place = past.indexOf(device.serialNumber);
  return place < 0 || isInGap ? undefined : Math.abs(place - there);
};

/** What a walking phone hears of one radio. Near an access point 5 GHz is stronger, farther away 2.4 GHz. */
export const heardOnWalk = (world: World, phone: Phone, device: Device, radio: number) => {
  const away = distance(world, phone, device);
  if (away === undefined) return undefined;
  const level = Math.round(radio > 1 ? -42 - 34 * away : -48 - 22 * away);
  const channel = device.radios[radio - 1]?.channel ?? 6;
  return level < -92 ? undefined : { level, frequency: (radio > 1 ? 5000 : 2407) + 5 * channel };
};
