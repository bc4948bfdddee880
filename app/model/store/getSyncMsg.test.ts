import { configure } from '#/core/settings';
import { I18n, LANGUAGES, setLanguage } from '#/core/text/I18n';
import { getSyncMsg } from './getSyncMsg';
import type { NetworkRecord } from './NetworkRecord';

const count = (productType: string, onlineCount: number) => ({
  productType,
  onlineCount,
  offlineCount: 0,
  totalCount: 1,
  iconName: '',
});
const synced: Partial<NetworkRecord> = {
  syncNimboStatus: 'SYNCOK',
  networkName: 'Hotel_1',
  productTypeCountList: [count('KIV', 1)],
};

test.each<[object, string]>([
  [{}, I18n.t('utils.prjDevHasConfigReset', { name: 'Hotel' })],
  [{ syncErrorMsg: 'Hotel_1 was reset' }, 'Hotel was reset'],
  [{ cloudResetName: 'Hotel_1', syncErrorMsg: 'Hotel is now called Hotel_1' }, 'Hotel is now called Hotel_1'],
  [{ syncErrorMsg: '项目自动重命名为Hotel_1' }, ''],
  [{ networkName: 'Hotel（自动生成）', syncErrorMsg: 'Hotel（自动生成） was reset' }, 'Hotel was reset'],
  [{ networkName: 'Hotel' }, ''],
  [{ syncNimboStatus: 'NOSYNC' }, ''],
  [{ productTypeCountList: undefined }, I18n.t('utils.cannotFindAnyDev')],
  [{ isBridgeProject: true, productTypeCountList: [count('PYK', 0)] }, I18n.t('utils.onlySupportLiveMode')],
  [{ isBridgeProject: true, networkName: 'Yard', productTypeCountList: [count('PYK', 1)] }, ''],
])('%j', (change, message) => {
  expect(getSyncMsg({ ...synced, ...change })).toBe(message);
});

test.each(['intl', 'homeIntl'] as const)(
  'that the cloud has renamed a network is said in the present language, whichever it was stored in: %s',
  async (edition) => {
    configure({ edition });
    const names = { networkName: 'Hotel', cloudResetName: 'Hotel_1' };
    const messages = new Map<string, string>();
    for (const language of LANGUAGES) {
      await setLanguage(language);
      messages.set(language, I18n.t('sync.rename', names));
    }
    for (const language of ['en', 'ru']) {
      await setLanguage(language);
      const shownMessages = [...messages.values()].map((syncErrorMsg) =>
        getSyncMsg({ ...synced, cloudResetName: 'Hotel_1', syncErrorMsg }),
      );
      expect(new Set(shownMessages)).toEqual(new Set([messages.get(language)]));
    }
    await setLanguage('en');
    configure({ edition: 'intl' });
  },
);
