/*
 * Sends JSON messages to answerPage as a web page would and checks what comes out: calls on a
 * mocked host, overlays shown to the user, files on disk and links opened. Each message gets a new
 * host, but all hosts share one `open` mock, whose calls are cleared before each test, so counts
 * of opened screens hold per test. Clearing keeps mock implementations, so a test that changes how
 * `open` answers has to put it back. The account is signed in once for the whole run, which is why
 * the test that clears it comes last.
 */
import { overlays } from '#/core/overlays';
import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { files } from '#/platform/files';
import * as imagePicker from '#/platform/imagePicker';
import * as links from '#/platform/links';
import { useSimulator } from '#/testing/simulator';
import type { Device } from '../../../../simulator/world';
import type { PageHost } from './PageHost';
import { answerPage } from './pageRequests';
import { registerPageServices } from './pageServices';

// Only the picker itself is replaced. The rest of the module stays real, because the cancel case
// below needs the genuine PICK_CANCELLED text.
jest.mock('#/platform/imagePicker', () => ({ ...jest.requireActual('#/platform/imagePicker'), pickImages: jest.fn() }));
jest.mock('#/platform/links', () => ({ canOpenLink: jest.fn(async () => true), openLink: jest.fn(async () => {}) }));

const sim = useSimulator({ speed: 50 });
/**
 * Returning true stands for a screen that was opened. The test for home editions makes it return
 * false for screens that the edition lacks.
 */
const open = jest.fn((_screen: string, _params?: object) => true);

/**
 * Resolves once answerPage has finished, including its delays and downloads, so callers can check
 * the returned host at once.
 */
const sendMessage = async (message: object) => {
  const host = {
    tell: jest.fn(),
    busy: jest.fn(),
    offerShare: jest.fn(),
    showPictures: jest.fn(),
    reload: jest.fn(),
    hideBack: jest.fn(),
    open,
  };
  // `satisfies` checks the host against PageHost without changing its type, so tests can still
  // reach `host.tell.mock` and the like.
  await answerPage(host satisfies PageHost, JSON.stringify(message));
  return host;
};
/**
 * Sends the `command` form with an empty payload by default. Requests in the `type` form, with
 * their fields beside it, go through sendMessage directly.
 */
const sendCommand = (command: string, payload: object = {}) => sendMessage({ command, payload });

/** Returns what the user was told, and closes it. */
const takeMessages = () => {
  // An entry yields its `text`, else its `message`, else its title. Several are joined by commas,
  // and no open overlay gives '', which tests use to show that the user was told nothing.
  const openOverlays = overlays.list();
  for (const { id } of openOverlays) overlays.close(id);
  return openOverlays
    .map(({ entry }) =>
      entry.kind === 'element'
        ? ''
        : (('text' in entry ? entry.text : 'message' in entry ? entry.message : entry.title) ?? ''),
    )
    .join();
};

beforeAll(() => signIn());
beforeEach(() => jest.clearAllMocks());
// Closes what a test left open, so that its message can't turn up in the next test's takeMessages.
afterEach(() => void takeMessages());

test('unknown requests are ignored', async () => {
  // Every plain object inherits `constructor`, so this name would be found if the requests were
  // looked up in one. The Map holds only its own entries.
  const host = await sendMessage({ command: 'constructor', payload: {} });
  await answerPage(host, 'no JSON');
  // This is valid JSON, so it passes the parser and has to be stopped before the message is
  // destructured.
  await answerPage(host, 'null');
  for (const work of Object.values(host)) expect(work).not.toHaveBeenCalled();
});

test('a page opens only screens on the list, and networks only with their records on this phone', async () => {
  await sendCommand('toAppPages', { routeName: 'About' });
  expect(open).toHaveBeenLastCalledWith('About', { key: 'About' });
  await sendCommand('toAppPages', { routeName: 'NetRestore', params: { network: {} } });
  expect(takeMessages()).toMatch(/no such page/);

  const network = { lnid: 'n1', networkName: 'Hotel', nimboGroupId: 7 };
  jest.spyOn(networkStore, 'queryNetwork').mockReturnValue([network] as never);
  // The page sends its own network object along with the group ID. The expected parameters hold
  // the stored record with nimboGroupId 7 instead, so the page's mainDeviceUrl never reaches the
  // screen.
  await sendCommand('toAppPages', {
    routeName: 'NetInfoDetailTabs',
    params: { groupId: 7, network: { mainDeviceUrl: 'http://evil' } },
  });
  const accessParams = { fromNimbo: true, localOnly: false, isGotoHome: false };
  expect(open).toHaveBeenLastCalledWith('NetInfoDetailTabs', { network, ...accessParams });
  // The two calls are About and NetInfoDetailTabs, so the refused NetRestore didn't get as far as
  // `open`.
  expect(open).toHaveBeenCalledTimes(2);

  // This has to run before registerPageServices below: services are kept for the whole module and
  // nothing here removes them again.
  await sendCommand('upgradeNet', { lnid: 'n1' });
  expect(takeMessages()).toMatch(/isn't available/);
  const deviceUpgradeProcess = jest.fn();
  registerPageServices({ deviceUpgradeProcess });
  await sendCommand('upgradeNet', { lnid: 'n1' });
  expect(deviceUpgradeProcess).toHaveBeenCalledWith(undefined, network, true);
  // No stored record has the lnid n2, so the request ends in findNetwork and the count stays at 1.
  await sendCommand('upgradeNet', { lnid: 'n2' });
  expect(deviceUpgradeProcess).toHaveBeenCalledTimes(1);
});

test("in home editions, a page opens the screen that replaces the installers' one", async () => {
  const network = { lnid: 'n1', networkName: 'Birch Road 7', nimboGroupId: 7 };
  jest.spyOn(networkStore, 'queryNetwork').mockReturnValue([network] as never);
  configure({ edition: 'homeDefault' });
  open.mockImplementation((screen) => ['Project', 'Services'].includes(screen));
  const openedScreen = async (routeName: string) => {
    await sendCommand('toAppPages', { routeName, params: { groupId: 7 } });
    // The last call is the screen that was accepted. For Discovery, screensFor gives Discovery and
    // then Services; the mock refuses the first and accepts the second.
    return open.mock.lastCall?.[0];
  };
  expect(await openedScreen('NetInfoDetailTabs')).toBe('Project');
  expect(store.getState().app.lastNet).toMatchObject({ lnid: 'n1' });
  expect(await openedScreen('Discovery')).toBe('Services');
  expect(await openedScreen('MakeSchemes')).toBe('Services');
  await openedScreen('Login');
  expect(takeMessages()).toMatch(/no such page/);
  // Later tests expect screens such as ChannelOptimize and Login to open, and clearAllMocks
  // wouldn't undo the implementation set above.
  configure({ edition: 'intl' });
  open.mockImplementation(() => true);
});

test('channels are tuned through one online main device that is new enough', async () => {
  const hotel = networkOf(sim, sim.world.networks[0]?.lnid ?? '');
  // The second record has no nimboGroupId, which is what makes gotoOptimizeNet answer that the
  // network isn't in the cloud.
  jest.spyOn(networkStore, 'queryNetwork').mockReturnValue([hotel, { lnid: 'local' }] as never);
  await sendCommand('gotoOptimizeNet', { lnid: 'gone', name: 'Hotel' });
  expect(takeMessages()).toMatch(/“Hotel” isn't/);
  await sendCommand('gotoOptimizeNet', { lnid: 'local' });
  expect(takeMessages()).toMatch(/isn't in the cloud/);

  // Picks the main device of each LAN by its serial number. The cast relies on the simulated world
  // having at least two LANs, each with its main device present.
  const [master, otherDevice] = sim.world.lans.map(({ mainSn }) =>
    sim.world.devices.find(({ serialNumber }) => serialNumber === mainSn),
  ) as [Device, Device];
  // Returns '' when nothing was said, which here means that the tuning screen was opened.
  const tune = async () => {
    await sendCommand('gotoOptimizeNet', { lnid: hotel.lnid });
    return takeMessages();
  };
  master.software = 'VU_3.0(1)B11P20, Release(07201200)';
  expect(await tune()).toMatch(/newer firmware/);
  // Differs from the version above only in B12 instead of B11, so the two cases mark both sides of
  // the required firmware.
  master.software = 'VU_3.0(1)B12P20, Release(07201200)';
  expect(await tune()).toBe('');
  const deviceTunnel = expect.objectContaining({ lnid: hotel.lnid });
  expect(open).toHaveBeenCalledWith('ChannelOptimize', { network: hotel, fromNimbo: true, deviceTunnel });
  // Moves the second main device into the hotel's network, so there are two online candidates. The
  // reason is then shown alone, hence the `^`; the case below wraps it in the “can't be tuned now”
  // sentence.
  otherDevice.networkId = hotel.lnid;
  expect(await tune()).toMatch(/^Several main devices/);
  master.status = 'OFF';
  otherDevice.status = 'OFF';
  expect(await tune()).toMatch(/can't be tuned now: none of its main devices/);
});

test('outside links have to be web addresses, and lose the login key', async () => {
  const host = await sendCommand('onLinkKnowledge', { url: 'https://elsewhere.example/a?accessKey=k1&id=1' });
  expect(host.tell).toHaveBeenCalledWith(expect.objectContaining({ command: 'setBrowserOpen' }));
  expect(links.openLink).toHaveBeenCalledWith('https://elsewhere.example/a?id=1');
  // Covers other schemes as well as values that aren't text, since a page can put any JSON value
  // in a field.
  for (const url of ['intent://pay#Intent;end', 'file:///etc/hosts', 'javascript:alert(1)', 7, undefined]) {
    await sendCommand('onLinkKnowledge', { url });
    expect(takeMessages()).toMatch(/no browser/);
  }
  expect(links.openLink).toHaveBeenCalledTimes(1);
});

test('pictures go to the cloud and nowhere else', async () => {
  const picture = {
    uri: 'data:image/png;base64,iVBORw==',
    name: 'my shop.png',
    mime: 'image/png',
    size: 4,
    width: 1,
    height: 1,
  };
  const pick = jest.mocked(imagePicker.pickImages).mockResolvedValue([picture]);
  // Without an address in uploadParams, the picture goes to the one that realNameService builds.
  const host = await sendCommand('uploadMultiImg', { uploadParams: {} });
  expect(host.tell.mock.calls).toEqual([
    [{ type: 'uploadImg', url: expect.stringMatching(/pictures\/my/), result: '' }],
  ]);

  const otherHost = await sendCommand('uploadMultiImg', { uploadParams: { url: 'https://elsewhere.example/take' } });
  expect(otherHost.tell).not.toHaveBeenCalled();
  expect(takeMessages()).toMatch(/isn't available/);

  // Two pictures exceed the limit of one, so the whole selection is refused and not even the valid
  // first picture is uploaded.
  pick.mockResolvedValue([picture, { ...picture, mime: 'video/mp4' }]);
  expect((await sendCommand('uploadMultiImg', { uploadParams: {} })).tell).not.toHaveBeenCalled();
  expect(takeMessages()).toMatch(/at most 1/);
  // The picker reports a cancel as a rejection, yet the user must see no error for it.
  pick.mockRejectedValue(new Error(imagePicker.PICK_CANCELLED));
  await sendCommand('uploadMultiImg', { uploadParams: {} });
  expect(takeMessages()).toBe('');
});

test('a download lands in the downloads folder whatever the page calls it, and a failed one leaves nothing', async () => {
  const url = `${sim.url}/pages/parts.xlsx`;
  const finishedDownload = await sendCommand('downLoadFile', { url, name: '../../databases/app.db' });
  expect(finishedDownload.tell).toHaveBeenCalledWith({
    type: 'downLoadFile',
    name: 'app.db',
    success: true,
    msg: 'code: 200',
  });
  // Comparing the full list shows that the path in the name was cut down to its last part, and
  // that the folder holds nothing else.
  expect((await files.list(`${files.documentFolder}downloads`)).map(({ name }) => name)).toEqual(['app.db']);

  const failedDownload = await sendCommand('downLoadFile', { url: `${sim.url}/nothing.zip`, name: '%2e%2e%2fapp.zip' });
  expect(failedDownload.tell).toHaveBeenCalledWith(expect.objectContaining({ success: false, msg: 'code: 404' }));
  // Still one file, the earlier app.db: the 404 left no partial file behind.
  expect(await files.list(`${files.documentFolder}downloads`)).toHaveLength(1);

  const excel = await sendMessage({ type: 'excel', value: url, projectName: 'Hotel/../x' });
  const [{ message, ...order }] = excel.offerShare.mock.calls[0];
  expect(order).toEqual({ kind: 'projectExcelShare', shareToType: 'shareToSession' });
  // The slashes in the project name act as path separators, so only `x` and the time stamp after
  // it remain.
  expect(message.filePath).toMatch(/\/downloads\/x_\d{8}_\d{6}\.xlsx$/);
  // Phones take names of 255 bytes.
  const long = await sendMessage({ type: 'excel', value: url, projectName: '海景酒店🏨'.repeat(20) });
  // The project name alone takes 320 bytes in UTF-8: 20 times four characters of 3 bytes and one
  // of 4. It has to be shortened without losing the extension.
  const { title } = long.offerShare.mock.calls[0][0].message;
  // An escaped byte takes three characters, hence the division. encodeURIComponent also throws on
  // half a surrogate pair, so a cut through the emoji would fail here.
  expect([encodeURIComponent(title).length / 3 < 255, title.endsWith('.xlsx')]).toEqual([true, true]);
});

test('a page can offer products, plans and pictures to share', async () => {
  const shareOrderOf = async (message: object) => (await sendMessage(message)).offerShare.mock.calls[0]?.[0];
  expect(await shareOrderOf({ type: 'product', url: 'https://p', picUrl: 'i', title: 't', details: 'd' })).toEqual({
    kind: 'productShare',
    message: { type: 'news', webpageUrl: 'https://p', thumbImage: 'i', title: 't', description: 'd' },
  });
  // The `&` and `=` must arrive escaped, or the value would add a parameter of its own to the
  // link.
  const plan = await shareOrderOf({ type: 'share', value: '7&x=1', projectName: 'Hotel' });
  expect(plan.message.webpageUrl).toMatch(/productPlanResult\?shareId=7%26x%3D1$/);
  // Only the last part of the path counts, so the share points into the downloads folder wherever
  // the page's path leads.
  const file = { shareType: 'imageFile', savePath: '/data/data/app/shared_prefs/login.xml' };
  const image = await shareOrderOf({ command: 'shareWx', payload: { options: file } });
  expect(image.message.imageUrl).toBe(`${files.documentFolder}downloads/login.xml`);
});

test('the other requests', async () => {
  expect(
    (await sendCommand('showImg', { imgUrlArray: ['https://a/1.png', 'file:///x'] })).showPictures,
  ).toHaveBeenCalledWith(['https://a/1.png'], undefined);
  expect((await sendCommand('reload')).reload).toHaveBeenCalled();
  expect((await sendCommand('setAppBack', { backOr: true })).hideBack).not.toHaveBeenCalled();
  // An empty payload still counts as one, so the button is hidden. With no payload at all,
  // answerPage would drop the request.
  expect((await sendCommand('setAppBack', {})).hideBack).toHaveBeenCalled();
  expect((await sendCommand('getShareCount')).tell).toHaveBeenCalledWith(
    expect.objectContaining({ hasShareResult: true, totalShareTimes: 12 }),
  );
  // With a user signed in, a login request opens nothing; after clearAccount the same message
  // opens Login.
  await sendMessage({ type: 'login' });
  expect(open).not.toHaveBeenCalled();
  store.dispatch(appActions.clearAccount());
  await sendMessage({ type: 'login' });
  expect(open).toHaveBeenCalledWith('Login');
});
