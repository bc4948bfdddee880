/*
 * Tests reading, marking and answering the cloud's questions about roaming against the simulator,
 * first signed in and then with the simulator closed. The calls of the first test build on each
 * other: the one question starts unread and has moved to the read count by the second reading.
 */
import { I18n } from '#/core/text/I18n';
import { signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { getRoamingFeekback, setRoamingFeekbackFinish, setRoamingFeekbackRead } from './feedback';

const sim = useSimulator();
// `void` keeps the hook from returning the spy, as Jest expects a promise or nothing.
beforeEach(() => void jest.spyOn(console, 'log').mockImplementation(() => {}));

test('questions about roaming are read and answered', async () => {
  await signIn();
  const { data } = await getRoamingFeekback();
  expect(data).toMatchObject({ unReadCnt: 1, readCnt: 0, allCnt: 1, list: [{ title: expect.any(String) }] });
  expect(await setRoamingFeekbackRead(1)).toEqual({ success: true, code: 0, msg: '', data: null });
  expect(await setRoamingFeekbackFinish(1, { feedback: 'Better' })).toMatchObject({ success: true });
  expect(await getRoamingFeekback()).toMatchObject({ success: true, data: { unReadCnt: 0, readCnt: 1 } });
  // The list holds a single question, so 2 is refused with the cloud's own code, not the -1 of a
  // missing answer.
  expect(await setRoamingFeekbackRead(2)).toMatchObject({ success: false, code: 5 });
});

test('without an answer of the cloud, reading and answering fail', async () => {
  await sim.close();
  expect(await getRoamingFeekback()).toMatchObject({ success: false, code: -1, msg: '', data: '' });
  expect(await setRoamingFeekbackFinish(1, {})).toMatchObject({
    code: -1,
    msg: I18n.t('netRoaming.roamingFeedBackFail'),
  });
});
