import { waitFor } from '@testing-library/react-native';
import { phoneStorage } from '#/core/storage/phoneStorage';

/** Opens the application anew on the same phone. */
const start = (): typeof import('./phoneUpgrades') => {
  jest.resetModules();
  return require('./phoneUpgrades');
};

test('a device still installs firmware after the application has ended', async () => {
  const network = { lnid: 'hotel' };
  const { notePhoneUpgrade, forgetPhoneUpgrade } = start();
  notePhoneUpgrade(network.lnid, 'installed');
  notePhoneUpgrade(network.lnid, 'installing');
  forgetPhoneUpgrade('installed');
  await waitFor(async () => expect(await phoneStorage.getItem('records:phoneUpgrades')).toContain('installing'));
  const { phoneUpgradesOf } = start();
  await waitFor(() => expect(phoneUpgradesOf(network)).toEqual(['installing']));
});
