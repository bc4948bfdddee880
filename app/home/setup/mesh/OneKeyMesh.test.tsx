import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import OneKeyMesh from './OneKeyMesh';
import { pair } from './pairing';

const mockRouters = [
  { sn: 'A', mac: '0E8C40000001', deviceType: 'ZO-K1' },
  { sn: 'B', mac: '0E8C40000002', hostName: 'Attic' },
];
jest.mock('./pairing', () => ({
  findPairable: async () => ({ success: true, msg: '', routers: mockRouters }),
  pair: jest.fn(async () => {}),
}));
jest.mock('../renewRouterSession', () => ({ renewRouterSession: async () => 'sid' }));
const mockRouterSsid = '@Tolvar-m3E51';
let mockPhoneSsid = mockRouterSsid;
jest.mock('#/services/device/phoneWifi', () => ({
  readCurrentSsid: async () => mockPhoneSsid,
  checkWifiConnect: async () => ({ success: mockPhoneSsid === mockRouterSsid, linkSSID: mockPhoneSsid }),
}));
jest.mock('#/components/network/pickWifi', () => ({
  pickWifi: async () => {
    mockPhoneSsid = mockRouterSsid;
    return mockPhoneSsid;
  },
}));
jest.mock('#/components/header/useHeader', () => ({ useHeader: () => {} }));

const press = (key: string) => act(async () => void fireEvent.press(screen.getByText(I18n.t(key))));

/** Opens the page, and returns the question that the user is asked about the routers nearby. */
const search = async () => {
  const params = { ssidName: mockRouterSsid, networkData: {} };
  render(<OneKeyMesh route={{ params } as never} />);
  await press('createNet.oneKeyMeshBtn');
  const question = overlays.list().at(-1)?.entry;
  if (question?.kind !== 'alert') throw new Error('Nothing was asked.');
  expect(pair).not.toHaveBeenCalled();
  return { message: question.message, agree: () => act(async () => question.buttons.at(-1)?.onPress?.()) };
};

beforeEach(() => jest.mocked(pair).mockClear());

test('the routers that were found join only after the user has agreed to them', async () => {
  const { message, agree } = await search();
  expect(message).toMatch(/ZO-K1.*0E:8C:40:00:00:01\nAttic.*0E:8C:40:00:00:02/);
  await agree();
  expect(pair).toHaveBeenCalledWith(expect.anything(), mockRouters);
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBeTruthy();
});

test('if the phone leaves the Wi-Fi while the user is asked, the routers join once it is back', async () => {
  const { agree } = await search();
  mockPhoneSsid = 'BirchRoad7';
  await agree();
  expect(pair).not.toHaveBeenCalled();
  await press('createNet.gotoConWifi');
  expect(pair).toHaveBeenCalledWith(expect.anything(), mockRouters);
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBeTruthy();
});
