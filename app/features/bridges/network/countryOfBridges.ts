import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { useBridge } from '../access/useBridge';
import { saveCountryCode } from '../device/countries';

export const MAX_LINK_BREAK_SECONDS = 60;
/** The links break only some seconds after the command. */
const BREAK_DELAY_SECONDS = 8;

/** Sets the country of all bridges, and waits until `count` of them are linked again. */
export const saveCountry = async (runAtBridge: ReturnType<typeof useBridge>, country: string, count: number) => {
  await saveCountryCode(runAtBridge, country);
  await commonDelay(BREAK_DELAY_SECONDS * 1000);
  const countLinkedBridges = () =>
    runAtBridge(readBridgePairs).then(
      ({ totalNum }) => totalNum,
      () => 0,
    );
  const until = Date.now() + (MAX_LINK_BREAK_SECONDS - BREAK_DELAY_SECONDS) * 1000;
  if (!(await poll(countLinkedBridges, (linkedCount) => linkedCount >= count, { every: 3000, until }))) {
    throw new Error(I18n.t('netBridgeMng.linksNotBack'));
  }
};
