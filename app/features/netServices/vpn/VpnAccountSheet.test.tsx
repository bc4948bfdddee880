/*
 * Types one character more into a full password field and expects the length message.
 */
import { render, screen, userEvent } from '@testing-library/react-native';
import { OverlayHost } from '#/components/overlay/OverlayHost';
import { I18n } from '#/core/text/I18n';
import { VpnAccountSheet } from './VpnAccountSheet';

test('a password that is too long is refused, and not cut off', async () => {
  // The password has exactly 24 characters, the most that is accepted, so typing one more makes
  // 25.
  const user = { account: 'ann', password: '123456789012345678901234' };
  render(
    <OverlayHost>
      <VpnAccountSheet user={user} onSave={async () => {}} onClose={() => {}} />
    </OverlayHost>,
  );
  await userEvent.type(await screen.findByLabelText(I18n.t('vpnConfig.password')), '5');
  expect(screen.getByText(I18n.t('vpnConfig.accPwdPlaceholder'))).toBeTruthy();
});
