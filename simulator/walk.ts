import type { Air, Device, Phone, World } from './world';

/** A phone that is carried past some access points, to and fro; `gap`: how much of the way it hears nothing halfway. */
type Walk = { past: string[]; seconds: number; gap: number; since: number; bssid?: string };

/** Begins a walk past the devices with these serial numbers. With one alone the phone stays beside it. */
export const walk = (world: World, phone: Phone, past: string[], seconds = 30, gap = 0) => {
  phone.documents.walk = { past, seconds, gap, since: world.clock.now() } satisfies Walk;
};

/** Whether the phone walks, and past one of these devices if they are given. */
export const isWalking = ({ documents }: Phone, devices?: Device[]): boolean => {
  const past: string[] = documents.walk?.past ?? [];
  return past.length > 0 && (!devices || devices.some(({ serialNumber }) => past.includes(serialNumber)));
};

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

/** In MHz, of the channel that the radio is on. */
export const frequencyOf = ({ radios }: Device, radio: number) => {
  const isFast = radio > 1;
  return (isFast ? 5000 : 2407) + 5 * (radios[radio - 1]?.channel ?? (isFast ? 36 : 6));
};

/** What a walking phone hears of one radio. Near an access point 5 GHz is stronger, farther away 2.4 GHz. */
export const heardOnWalk = (world: World, phone: Phone, device: Device, radio: number) => {
  const away = distance(world, phone, device);
  if (away === undefined) return undefined;
  const level = Math.round(radio > 1 ? -42 - 34 * away : -48 - 22 * away);
  return level < -92 ? undefined : { level, frequency: frequencyOf(device, radio) };
};

const MIN_ROAMING_GAIN_DB = 8;

/** Where a walking phone is, of what it could be joined to, the strongest first. */
export const keptOnWalk = ({ documents }: Phone, [best, ...others]: Air[]): Air | undefined => {
  const walk = documents.walk as Walk;
  const present = others.find(({ bssid }) => bssid === walk.bssid);
  const kept = present && best && best.level - present.level < MIN_ROAMING_GAIN_DB ? present : best;
  walk.bssid = kept?.bssid;
  return kept;
};
