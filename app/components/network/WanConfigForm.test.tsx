import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { I18n } from '#/core/text/I18n';
import { WanConfigForm } from './WanConfigForm';

const show = (props: Partial<ComponentProps<typeof WanConfigForm>> = {}) => {
  const inputCallBack = jest.fn();
  render(<WanConfigForm wanName="WAN1" inputCallBack={inputCallBack} {...props} />);
  return inputCallBack;
};
const t = (key: string) => I18n.t(key);
const chosenRadio = () =>
  screen.getAllByRole('radio').find(({ props }) => props['aria-checked'] || props.accessibilityState?.checked);

test('the form begins with the present line, and reports nothing before a change', () => {
  const report = show({ isShowOldConfig: true, wanConfig: { proto: 'pppoe', username: 'me', password: 'pw' } });
  expect(screen.getByDisplayValue('me')).toBeTruthy();
  expect(report).not.toHaveBeenCalled();
  fireEvent.changeText(screen.getByDisplayValue('me'), 'you');
  const line = { wanName: 'WAN1', proto: 'pppoe', user: 'you', password: 'pw', vlanTagging: false, vlanId: '' };
  expect(report).toHaveBeenCalledWith(expect.objectContaining(line));
  fireEvent.press(screen.getByText(t('OfficeScene.staticIP')));
  expect(report).toHaveBeenLastCalledWith(expect.objectContaining({ ...line, proto: 'static' }));
  expect(screen.queryByText(t('createNet.vlanTagged'))).toBeNull();
});

test('an unused port begins as an automatic line, whose kind can be fixed', () => {
  const report = show({ isShowOldConfig: true, wanConfig: { proto: 'none' }, isChangeTab: false });
  expect(chosenRadio()).toHaveTextContent(t('OfficeScene.dynamicDHCP'));
  fireEvent.press(screen.getByText(t('OfficeScene.pppoEAccount')));
  expect(report).not.toHaveBeenCalled();
});

test('the account from the old router keeps what was typed meanwhile', async () => {
  let answer = (_: { user: string; password: string }) => {};
  const oldAccount = new Promise<{ user: string; password: string }>((resolve) => {
    answer = resolve;
  });
  const report = show({ isShowPppoeLearn: true, showPppoeLearnCallBack: () => oldAccount, isSupportWanTag: true });
  fireEvent.press(screen.getByText(t('OfficeScene.pppoEAccount')));
  fireEvent.press(screen.getByText(t('createNet.importCredential')));
  fireEvent.press(screen.getByLabelText(t('createNet.vlanTagged')));
  fireEvent.changeText(screen.getByPlaceholderText(t('createNet.vlanRange')), '5000');
  expect(screen.getByRole('alert')).toHaveTextContent(t('switch.vlanIdRule'));
  await act(async () => answer({ user: 'old', password: 'pw' }));
  expect(report).toHaveBeenLastCalledWith(
    expect.objectContaining({ user: 'old', password: 'pw', vlanTagging: true, vlanId: '5000' }),
  );
});

test('once the user has pressed “Save”, empty fields are marked', () => {
  const line = { proto: 'static', ip: '10.20.30.40', mask: '255.255.255.0', gateway: '10.20.30.1', dns: '' };
  show({ isShowOldConfig: true, wanConfig: line, isChecked: true });
  expect(screen.getByRole('alert')).toHaveTextContent(t('components.needsIp'));
  fireEvent.press(screen.getByText(t('OfficeScene.pppoEAccount')));
  expect(screen.getAllByRole('alert')).toHaveLength(2);
});
