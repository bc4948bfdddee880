import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import OneKeyMesh from './OneKeyMesh';
import { letJoin } from './pairing';

const mockRouters = [
  { sn: 'A', mac: '0E8C40000001', deviceType: 'ZO-K1' },
  { sn: 'B', mac: '0E8C40000002', hostName: 'Attic' },
];
let mockNearbyRouters = mockRouters;
jest.mock('./pairing', () => ({
  findPairable: async () => ({ success: true, msg: '', routers: mockNearbyRouters }),
  readJoinedSns: async () => ['EARLIER'],
  letJoin: jest.fn(async (_, routers) => routers),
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

const openPage = () =>
  render(<OneKeyMesh route={{ params: { ssidName: mockRouterSsid, networkData: {} } } as never} />);

/** Opens the page, and returns the question that the user is asked about the routers nearby. */
const search = async () => {
  openPage();
  await press('createNet.oneKeyMeshBtn');
  const question = overlays.list().at(-1)?.entry;
  if (question?.kind !== 'alert') throw new Error('Nothing was asked.');
  expect(letJoin).not.toHaveBeenCalled();
  return { message: question.message, agree: () => act(async () => question.buttons.at(-1)?.onPress?.()) };
};

beforeEach(() => jest.mocked(letJoin).mockClear());

test('the routers that were found join only after the user has agreed to them', async () => {
  const { message, agree } = await search();
  expect(message).toMatch(/ZO-K1.*0E:8C:40:00:00:01\nAttic.*0E:8C:40:00:00:02/);
  await agree();
  expect(letJoin).toHaveBeenCalledWith(expect.anything(), mockRouters);
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBeTruthy();
});

test('if the phone leaves the Wi-Fi while the user is asked, the routers join once it is back', async () => {
  const { agree } = await search();
  mockPhoneSsid = 'BirchRoad7';
  await agree();
  expect(letJoin).not.toHaveBeenCalled();
  await press('createNet.gotoConWifi');
  expect(letJoin).toHaveBeenCalledWith(expect.anything(), mockRouters);
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBeTruthy();
});

test('if one of the routers doesn’t join, the page names it, and the next try is for it alone', async () => {
  const [firstRouter, missingRouter] = mockRouters;
  const { agree } = await search();
  jest.mocked(letJoin).mockResolvedValueOnce([firstRouter] as never);
  await agree();
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshPart'))).toBeTruthy();
  expect(screen.getAllByText(I18n.t('createNet.oneKeyMeshJoined'))).toHaveLength(1);
  expect(screen.getAllByText(I18n.t('createNet.oneKeyMeshMissing'))).toHaveLength(1);

  for (const isMissing of [true, false]) {
    if (isMissing) jest.mocked(letJoin).mockResolvedValueOnce([]);
    await press('common.retry');
    expect(letJoin).toHaveBeenLastCalledWith(expect.anything(), [missingRouter]);
    expect(!!screen.queryByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBe(!isMissing);
  }
  expect(screen.getAllByText(I18n.t('createNet.oneKeyMeshJoined'))).toHaveLength(2);
});

test('without new routers nearby, an earlier pairing is no success', async () => {
  mockNearbyRouters = [];
  openPage();
  await press('createNet.oneKeyMeshBtn');
  mockNearbyRouters = mockRouters;
  expect(screen.getByText(I18n.t('mesh.searchUnFound'))).toBeTruthy();
  expect(screen.getByText('EARLIER')).toBeTruthy();
  expect(letJoin).not.toHaveBeenCalled();
});

test('a page that is opened again shows the pairing that is running, and its outcome', async () => {
  let finish = () => {};
  const { agree } = await search();
  jest
    .mocked(letJoin)
    .mockImplementationOnce((_, routers) => new Promise((resolve) => (finish = () => resolve(routers))));
  await agree();
  screen.unmount();
  openPage();
  expect(screen.getByText(I18n.t('createNet.meshing'))).toBeTruthy();
  await act(async () => finish());
  expect(screen.getByText(I18n.t('createNet.oneKeyMeshSuccess'))).toBeTruthy();
  expect(letJoin).toHaveBeenCalledTimes(1);
});
