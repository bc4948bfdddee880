import { poll } from '#/core/helpers/poll';
import { commonDelay } from '#/core/helpers/time';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { nbGetCountryCode, nbGetPykCountryRadio, nbSetPykCountryCode } from '#/services/device/bridges/bridgeDocuments';
import { readBridgePairs } from '#/services/device/bridges/bridgePairs';
import type { useBridge } from '../access/useBridge';
import { writeOverLink } from '../device/writeOverLink';

type Ask = ReturnType<typeof useBridge>;
export type Country = { name: string; shortName: string };

const readPresent = async (ask: Ask) => {
  const { radioList } = await ask((weburl, sid) => nbGetCountryCode(weburl, sid, true));
  return radioList?.[0]?.country;
};

/** The countries that bridges can be set to, the one that is set, and for new bridges the user's own. */
export const initCountryCode = async (ask: Ask) => {
  const list: Country[] = await ask((weburl, sid) => nbGetPykCountryRadio(weburl, sid, 'countrylist', true));
  const shortName = await readPresent(ask);
  const address = store.getState().app.nimboAuth?.address;
  return {
    list,
    present: list.find((one) => one.shortName === shortName),
    usual: list.find(({ name }) => name === address),
  };
};

/** Seconds that the links need at most; the bridges begin only after the first. */
export const LINKS_BACK = 60;
const BEGINS = 8;

/** Tells all bridges their country, and waits until as many as before hear each other again. */
export const saveCountry = async (ask: Ask, country: string, count: number) => {
  await writeOverLink(
    () => ask((weburl, sid) => nbSetPykCountryCode(weburl, sid, country, true)),
    async () => (await readPresent(ask)) === country,
  );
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
