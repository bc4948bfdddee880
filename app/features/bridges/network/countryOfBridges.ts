import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { useBridge } from '../access/useBridge';
import { saveCountryCode } from '../device/countries';

/** Seconds that the links need at most; the bridges begin only after the first. */
export const LINKS_BACK = 60;
const BEGINS = 8;

/** Tells all bridges their country, and waits until as many as before hear each other again. */
export const saveCountry = async (ask: ReturnType<typeof useBridge>, country: string, count: number) => {
  await saveCountryCode(ask, country);
  await commonDelay(BEGINS * 1000);
  const countNow = () =>
    ask(readBridgePairs).then(
      ({ totalNum }) => totalNum,
      () => 0,
    );
  const until = Date.now() + (LINKS_BACK - BEGINS) * 1000;
  if (!(await poll(countNow, (now) => now >= count, { every: 3000, until }))) {
    throw new Error(I18n.t('netBridgeMng.linksNotBack'));
  }
};
