import { LocalJsonStore } from '#/core/storage/LocalJsonStore';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** How long devices take to install firmware and restart, in milliseconds. */
export const USUAL_UPGRADE_MS = 4 * 60000;

type PhoneUpgrade = { sn: string; lnid?: string; startedAt: number };

/**
 * The devices to which this phone has brought firmware. The cloud doesn't know of it. They are stored, because a device
 * that loses its power meanwhile can be damaged, even if the application has ended.
 */
const phoneUpgrades = new LocalJsonStore<PhoneUpgrade>('phoneUpgrades');
void phoneUpgrades.load();

/** To be called when the device runs the firmware, or never will. */
export const forgetPhoneUpgrade = (sn: string) => {
  for (const upgrade of phoneUpgrades.query({ filter: (upgrade) => upgrade.sn === sn })) phoneUpgrades.delete(upgrade);
};

export const notePhoneUpgrade = (lnid: string | undefined, sn: string) => {
  forgetPhoneUpgrade(sn);
  phoneUpgrades.push({ sn, lnid, startedAt: Date.now() });
};

/** Returns the serial numbers of the network's devices that are installing firmware from this phone. */
export const phoneUpgradesOf = (network: Pick<NetworkRecord, 'lnid'>): string[] =>
  phoneUpgrades
    .query({ filter: ({ lnid, startedAt }) => lnid === network.lnid && Date.now() - startedAt < USUAL_UPGRADE_MS })
    .map(({ sn }) => sn);
