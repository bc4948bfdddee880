import { render, screen, userEvent } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { WifiFields } from './WifiFields';

test('a long password is not cut off', async () => {
  const wifi = { ssidName: 'Quay', ssidPassword: '1234567890123456' };
  const onChange = jest.fn();
  render(<WifiFields wifi={wifi} onChange={onChange} />);
  await userEvent.type(screen.getByLabelText(I18n.t('pageSceneWirelessItem.password')), '7');
  expect(onChange).toHaveBeenCalledWith({ ...wifi, ssidPassword: '12345678901234567' });
});
