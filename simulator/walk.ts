import type { Device, Phone, ReceivedWifi, World } from './world';

type Walk = {
  /** Serial numbers of the access points, in their order on the way. */
  past: string[];
  /** From one access point to the next. */
  seconds: number;
  /** The part of the way between two access points, 0 to 1, where the phone receives nothing. */
  gap: number;
  since: number;
  /** The radio that the phone is joined to. */
  bssid?: string;
};

/** Carries the phone to and fro past the devices with these serial numbers. With a single one it stays beside that. */
export const startWalk = (world: World, phone: Phone, past: string[], seconds = 30, gap = 0) => {
  phone.documents.walk = { past, seconds, gap, since: world.clock.now() } satisfies Walk;
};

/** Whether the phone walks, and past one of these devices if they are given. */
export const isWalking = ({ documents }: Phone, devices?: Device[]): boolean => {
  const past: string[] = documents.walk?.past ?? [];
  return past.length > 0 && (!devices || devices.some(({ serialNumber }) => past.includes(serialNumber)));
};

/** Returns the distance to a device: 0 beside it, 1 at the next one, undefined out of reach. */
const distanceTo = (world: World, phone: Phone, device: Device) => {
  const { past, seconds, gap, since } = phone.documents.walk as Walk;
  const lastIndex = past.length - 1;
  const index = (world.clock.now() - since) / 1000 / seconds;
  const phonePosition = lastIndex ? lastIndex - Math.abs((index % (2 * lastIndex)) - lastIndex) : 0;
  const isInGap = Math.abs((phonePosition % 1) - 0.5) < gap / 2;
  const devicePosition = past.indexOf(device.serialNumber);
  return devicePosition < 0 || isInGap ? undefined : Math.abs(devicePosition - phonePosition);
};

/** Returns the frequency of a radio's channel in MHz. */
export const frequencyOf = ({ radios }: Device, radio: number) => {
  const isFast = radio > 1;
  return (isFast ? 5000 : 2407) + 5 * (radios[radio - 1]?.channel ?? (isFast ? 36 : 6));
};

/** Returns how a walking phone receives a radio. Near an access point 5 GHz is stronger, farther away 2.4 GHz. */
export const receptionOnWalk = (world: World, phone: Phone, device: Device, radio: number) => {
  const away = distanceTo(world, phone, device);
  if (away === undefined) return undefined;
  const level = Math.round(radio > 1 ? -42 - 34 * away : -48 - 22 * away);
  return level < -92 ? undefined : { level, frequency: frequencyOf(device, radio) };
};

const MIN_ROAMING_GAIN_DB = 8;

/** Chooses the radio that a walking phone is joined to. It keeps the present one unless the best is much stronger. */
export const chooseWifiOnWalk = (
  { documents }: Phone,
  [bestWifi, ...otherWifis]: ReceivedWifi[],
): ReceivedWifi | undefined => {
  const walk = documents.walk as Walk;
  const currentWifi = otherWifis.find(({ bssid }) => bssid === walk.bssid);
  const chosenWifi =
    currentWifi && bestWifi && bestWifi.level - currentWifi.level < MIN_ROAMING_GAIN_DB ? currentWifi : bestWifi;
  walk.bssid = chosenWifi?.bssid;
  return chosenWifi;
};
