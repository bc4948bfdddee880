import { overlays } from '#/core/overlays';
import { openLocalUpgrade } from '#/features/upgrade';
import type { NewDevices } from '#/model/create/types';
import { explainHiddenSwitch } from './explainHiddenSwitch';

let mockHasFile = true;
jest.mock('#/features/upgrade', () => ({
  mainUpgradeOf: async () => ({ existFirmwareFile: mockHasFile }),
  openLocalUpgrade: jest.fn(),
}));

test.each([
  ['the gateway is upgraded at once', 'VU32', '@Tolvar-m7F3A', true, true],
  ['not an access point', 'KIV40', '@Tolvar-m7F3A', true, false],
  ['nor without the file', 'VU32', '@Tolvar-m7F3A', false, false],
  ['nor from afar', 'VU32', undefined, true, false],
])('%s', async (_, productClass, ssidName, hasFile, isOffered) => {
  mockHasFile = hasFile;
  jest.mocked(openLocalUpgrade).mockClear();
  const show = jest.spyOn(overlays, 'show');
  await explainHiddenSwitch({ network: { masterList: [{ productClass }] }, kestroSid: 'sid' } as NewDevices, ssidName);
  const shown = show.mock.lastCall?.[0] as { buttons?: { onPress?: () => void }[] } | undefined;
  shown?.buttons?.at(-1)?.onPress?.();
  const given = { network: { kestroUserToken: 'sid', mainSsid: ssidName }, isCreateNet: true };
  expect(jest.mocked(openLocalUpgrade).mock.calls).toMatchObject(isOffered ? [[given]] : []);
});
