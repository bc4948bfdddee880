import { store } from '#/core/store/store';
import { placeName } from '#/core/text/placeName';
import { nbGetCountryCode, nbGetPykCountryRadio, nbSetPykCountryCode } from '#/services/device/bridges/bridgeDocuments';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { useBridge } from '../access/useBridge';
import { bridgesOf } from '../network/loadBridges';
import { writeOverLink } from './writeOverLink';

type BridgeRunner = ReturnType<typeof useBridge>;
export type Country = { name: string; shortName: string };

/** Returns the country code of a bridge, without `sn` that of the connected one. New bridges have none. */
export const readCountryCode = async (runAtBridge: BridgeRunner, sn?: string) =>
  (await runAtBridge((weburl, sid) => nbGetCountryCode(weburl, sid, true, sn))).radioList?.[0]?.country;

/** Reads the countries that bridges can be set to, their current one, and the user's own. */
export const initCountryCode = async (runAtBridge: BridgeRunner) => {
  const list: Country[] = await runAtBridge((weburl, sid) => nbGetPykCountryRadio(weburl, sid, 'countrylist', true));
  const code = await readCountryCode(runAtBridge);
  const address = store.getState().app.nimboAuth?.address;
  return {
    list,
    code,
    currentCountry: list.find(({ shortName }) => shortName === code),
    usualCountry: list.find(({ name }) => name === address),
  };
};

/**
 * Returns the country to propose for a bridge without one: the user's own, the United States, or the first that there
 * is.
 */
export const proposedCountry = ({ list, usualCountry }: Awaited<ReturnType<typeof initCountryCode>>) =>
  usualCountry ?? list.find(({ name }) => name === 'United States') ?? list[0];

/**
 * Returns whether the connected bridge and all in the project of `sn` have this country. One that joined later may not.
 */
export const isCountryOfAll = async (runAtBridge: BridgeRunner, country: string, sn: string) => {
  if ((await readCountryCode(runAtBridge)) !== country) return false;
  const bridges = bridgesOf((await runAtBridge(readBridgePairs)).wdsList);
  const projectId = bridges.find((bridge) => bridge.sn === sn)?.networkId;
  for (const bridge of bridges.filter(({ networkId }) => networkId === projectId)) {
    if ((await readCountryCode(runAtBridge, bridge.sn)) !== country) return false;
  }
  return true;
};

/** Sets the country of all bridges. `isTaken` checks it if no answer comes. */
export const saveCountryCode = (
  runAtBridge: BridgeRunner,
  country: string,
  isTaken = async () => (await readCountryCode(runAtBridge)) === country,
): Promise<void> =>
  writeOverLink(() => runAtBridge((weburl, sid) => nbSetPykCountryCode(weburl, sid, country, true)), isTaken);

export const nameOfCountry = ({ shortName, name }: Country) => placeName(shortName, name);
