import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** How long devices take to install firmware and restart, in milliseconds. */
export const USUAL_UPGRADE_MS = 4 * 60000;

/** By serial number: the devices to which this phone has brought firmware. The cloud doesn't know of it. */
const brought = new Map<string, { lnid?: string; since: number }>();

export const noteBrought = (lnid: string | undefined, sn: string) => void brought.set(sn, { lnid, since: Date.now() });

/** To be called when the device runs the firmware, or never will. */
export const forgetBrought = (sn: string) => void brought.delete(sn);

/** Returns the serial numbers of the network's devices that are installing firmware from this phone. */
export const installingHere = ({ lnid }: Pick<NetworkRecord, 'lnid'>): string[] =>
  [...brought].flatMap(([sn, one]) => (one.lnid === lnid && Date.now() - one.since < USUAL_UPGRADE_MS ? [sn] : []));
