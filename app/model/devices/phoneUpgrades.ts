import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** How long devices take to install firmware and restart, in milliseconds. */
export const USUAL_UPGRADE_MS = 4 * 60000;

type PhoneUpgrade = { sn: string; lnid?: string; startedAt: number };

/** The devices to which this phone has brought firmware. The cloud doesn't know of it. */
let phoneUpgrades: PhoneUpgrade[] = [];

/** To be called when the device runs the firmware, or never will. */
export const forgetPhoneUpgrade = (sn: string) => {
  phoneUpgrades = phoneUpgrades.filter((upgrade) => upgrade.sn !== sn);
};

export const notePhoneUpgrade = (lnid: string | undefined, sn: string) => {
  forgetPhoneUpgrade(sn);
  phoneUpgrades.push({ sn, lnid, startedAt: Date.now() });
};

/** Returns the serial numbers of the network's devices that are installing firmware from this phone. */
export const phoneUpgradesOf = (network: Pick<NetworkRecord, 'lnid'>): string[] =>
  phoneUpgrades
    .filter(({ lnid, startedAt }) => lnid === network.lnid && Date.now() - startedAt < USUAL_UPGRADE_MS)
    .map(({ sn }) => sn);
