/*
 * Runs the video call's functions against the simulated cloud, with the phone's permissions and
 * the call's own page replaced. The tests depend on their order: the first needs a user who isn't
 * signed in, the second signs in, and the last makes a room without doing so itself.
 */
import { makeTVPassword, parseTVPassword } from '#/core/helpers/tvPassword';
import { overlays } from '#/core/overlays';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { liveView } from '#/platform/liveView';
import { createVideoRoom, remotepushVideo, UpdateRemotepushVideo } from '#/services/cloud/videoRoom';
import { useSimulator } from '#/testing/simulator';
import { _ovraVideoRoom, followInvitation, pendingInvitation, permissionsVideo } from './liveView';

/**
 * Jest moves `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with "mock".
 */
const mockAsked: string[] = [];
const mockRefused = new Set(['savePictures']);
jest.mock('#/platform/phone', () => ({
  ...jest.requireActual('#/platform/phone'),
  platformName: 'android',
  requestPermission: async ({ type }: { type: string }) => {
    mockAsked.push(type);
    return { success: !mockRefused.has(type), msg: type };
  },
}));

useSimulator();
const start = jest.spyOn(liveView, 'start').mockResolvedValue();
/**
 * The second argument of the latest start is the JSON record that the call's page receives.
 */
const started = () => JSON.parse(`${start.mock.calls.at(-1)?.[1]}`);

beforeEach(() => {
  start.mockClear();
  jest.spyOn(console, 'log').mockImplementation(() => {});
  // Sheets left open by an earlier test would spoil the count of overlays.
  for (const { id } of overlays.list()) overlays.close(id);
});

test('without a login nothing is asked, and the user is sent to sign in', async () => {
  expect(await createVideoRoom()).toBeUndefined();
  await _ovraVideoRoom('1', 'SN');
  expect([start.mock.calls.length, overlays.list().length]).toEqual([0, 1]);
});

test('a call opens the room that was made, or that of the invitation', async () => {
  await signIn();
  const { id = '' } = (await createVideoRoom()) ?? {};
  await _ovraVideoRoom(id, 'SN1');
  expect(started()).toMatchObject({ roomId: id, sn: 'SN1', isLoopEnter: false, accountId: 'installer@example.com' });

  const invitation = { videoId: id, deviceSn: 'SN2', accountId: '7' };
  expect(parseTVPassword(makeTVPassword(invitation, 'Come! '))).toEqual(invitation);
  store.dispatch(appActions.setVideoInstallObj(invitation));
  await UpdateRemotepushVideo(id, '7', 'ACCEPT');
  expect(await remotepushVideo(id, '7')).toMatchObject({ success: true, status: 'ACCEPT' });
  // Without arguments, the room and the device come from the stored invitation, and `isLoopEnter`
  // becomes true.
  await _ovraVideoRoom();
  expect(started()).toMatchObject({ roomId: id, sn: 'SN2', isLoopEnter: true });
  expect(started().nimboProxyPath).not.toContain('{key}');
});

test('the first refusal ends the questions', async () => {
  expect(await permissionsVideo()).toEqual({ success: false, msg: 'savePictures' });
  // `audio` would be next, but is no longer asked for.
  expect(mockAsked).toEqual(['camera', 'pictures', 'savePictures']);
});

test('an invitation is accepted once the phone allows the call, and is no longer pending then', async () => {
  const { id = '' } = (await createVideoRoom()) ?? {};
  const status = async () => (await remotepushVideo(id, '7'))?.status;
  const invitation = { videoId: id, deviceSn: 'SN3', accountId: '7' };
  store.dispatch(appActions.setVideoInstallObj(invitation));
  await expect(followInvitation(invitation)).rejects.toThrow('savePictures');
  // The refusal came before the cloud was told, so the room still waits and the invitation is
  // kept.
  expect([await status(), pendingInvitation()]).toEqual(['WAITING', invitation]);

  // The set is shared by the whole file, so nothing is refused from here on; the checks above need
  // the refusal.
  mockRefused.clear();
  await followInvitation(invitation);
  expect(started()).toMatchObject({ roomId: id, sn: 'SN3', isLoopEnter: true });
  expect([await status(), pendingInvitation()]).toEqual(['ACCEPT', {}]);
});
