/*
 * Checks the fields for a Wi-Fi's name and password, alone and inside the editor that also names
 * the item. The mocked `onChange` feeds nothing back into the props, so a test types one character
 * at most and looks at the call this causes.
 */
import { fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { I18n } from '#/core/text/I18n';
import { defaultWireItem } from '#/model/scene/config/sceneDefaults';
import { NamedWifi } from './NamedWifi';
import { WifiFields } from './WifiFields';

test('a long password is not cut off', async () => {
  const wifi = { ssidName: 'Quay', ssidPassword: '1234567890123456' };
  const onChange = jest.fn();
  render(<WifiFields wifi={wifi} onChange={onChange} />);
  // The password has 16 characters already, so this one makes 17. A limit of 16 in the field would
  // swallow it.
  await userEvent.type(screen.getByLabelText(I18n.t('pageSceneWirelessItem.password')), '7');
  expect(onChange).toHaveBeenCalledWith({ ...wifi, ssidPassword: '12345678901234567' });
});

test('a missing name is marked once the user leaves its field', async () => {
  render(<WifiFields wifi={{ ssidName: '', ssidPassword: '' }} onChange={jest.fn()} required />);
  const fault = I18n.t('components.required');
  expect(screen.queryByText(fault)).not.toBeOnTheScreen();
  fireEvent(screen.getByLabelText(I18n.t('pageSceneWirelessItem.name')), 'blur');
  expect(screen.getByText(fault)).toBeOnTheScreen();
});

// `change` lists what must arrive besides `wireCfg`. Typing "1" after "Quay" also renames the item
// if `labelFollows` is true.
test.each([
  ['behind a gateway', true, { workName: 'Quay1' }],
  ['without a gateway', false, {}],
])('%s, a new name of a Wi-Fi changes what it is for: %s', async (_, labelFollows, change) => {
  const wireCfg = { ssidName: 'Quay', ssidPassword: '' };
  const onChange = jest.fn();
  render(<NamedWifi item={{ ...defaultWireItem, wireCfg }} onChange={onChange} labelFollows={labelFollows} />);
  await userEvent.type(screen.getByLabelText(I18n.t('pageSceneWirelessItem.name')), '1');
  expect(onChange).toHaveBeenCalledWith({ wireCfg: { ...wireCfg, ssidName: 'Quay1' }, ...change });
});
