import { navigate } from '#/core/navigation';
import { configure } from '#/core/settings';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { getGlobleNotice, getNoticeClassSummary, naivgateToSingleNoticeClass } from '../registry/accountNotices';

jest.mock('#/core/navigation', () => ({ ...jest.requireActual('#/core/navigation'), navigate: jest.fn() }));

useSimulator();
const summary = async () => (await getNoticeClassSummary()).map(({ id, totalCount }) => `${id} ${totalCount}`);

test('each kind is counted, in its place, and opens its own list', async () => {
  jest.spyOn(console, 'log').mockImplementation();
  configure({ edition: 'default' });
  await import('./accountKinds');
  expect(await summary()).toEqual([]);
  await signIn();
  expect(await summary()).toEqual(['DEMOBOX 1', 'SCORE 1', 'SYSTEMNOTICE 1', 'USERBIND 5']);

  const [points] = (await getGlobleNotice(1, 20, {}, 'SCORE')).data ?? [];
  await points?.navigateFunc(points.data);
  const opened = ['DEMOBOX', 'SCORE', 'SYSTEMNOTICE', 'USERBIND'].map((id) => {
    naivgateToSingleNoticeClass(id);
    return jest.mocked(navigate).mock.lastCall as unknown[];
  });
  expect(opened).toMatchObject([
    ['OvraViewCommon', { key: 'sleepy', url: expect.stringMatching(/\/pages\/news\?userFlag=[^&]+&accountId=/) }],
    ['MsgSubClassList', { messageType: 'SCORE' }],
    ['SystemNotice', { messageType: 'SYSTEMNOTICE' }],
    ['UserBind', { title: 'Partners and staff' }],
  ]);
  expect(await summary()).toEqual(['DEMOBOX 0', 'SCORE 0', 'SYSTEMNOTICE 1', 'USERBIND 5']);
});
