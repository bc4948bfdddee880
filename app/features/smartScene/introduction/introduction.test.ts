/*
 * Tests which introduction a programme gets and when it counts as rated. Both facts live in the
 * app's store, which the tests share, so each test relies on values set just before it or at its
 * own start. The cloud is played by a simulator behind a line that a test can cut.
 */
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { readPlan } from './planMaterial';
import { expectRating, isRated, submitSurvey } from './survey';

const sim = useSimulator();
const line = useFaultyLine(sim);

beforeAll(() => {
  for (const name of ['log', 'debug'] as const) jest.spyOn(console, name).mockImplementation(() => {});
});
// Mends a line that an earlier test may have cut. The unrelated `tabBarLabel` shows whether a new
// choice leaves the others in place.
beforeEach(() => {
  line.mend();
  store.dispatch(appActions.setCommonABTest({ tabBarLabel: 'A' }));
});

const plans = () => store.getState().app.commonABTest;

test('a programme’s introduction is chosen once at random', async () => {
  const { plan, material } = await readPlan('iptv');
  expect([1, 2]).toContain(plan);
  expect(plans()).toEqual({ tabBarLabel: 'A', iptv: plan });
  expect(material?.videoList).toEqual([
    {
      title: 'IPTV in two minutes',
      picUrl: expect.stringContaining('/pictures/IPTV'),
      videoUrl: expect.stringMatching(
        /\/#\/casePush\/videoCommonPlay\?accountId=&mId=iptv-film&type=smartSceneVideo&hideShareAndSwiper=true$/,
      ),
    },
  ]);
  // Forces the choice to 2. The five reads must all follow it, whereas a fresh draw could also
  // give 1.
  store.dispatch(appActions.setCommonABTest({ iptv: 2 }));
  const again = await Promise.all(Array.from({ length: 5 }, () => readPlan('iptv')));
  expect(
    again.every((introduction) => introduction.plan === 2 && introduction.material?.desc?.startsWith('Forty rooms')),
  ).toBe(true);
});

test('without material, no introduction is chosen', async () => {
  expect(await readPlan('mllb')).toEqual({});
  // A failed read must look like missing material, and must not leave a choice in the store.
  line.fault = () => 'cut';
  expect(await readPlan('iptv')).toEqual({});
  expect(plans()).toEqual({ tabBarLabel: 'A' });
  line.mend();
  // No introduction has the plan 3, so the stored choice comes back without material.
  store.dispatch(appActions.setCommonABTest({ iptv: 3 }));
  expect(await readPlan('iptv')).toEqual({ plan: 3 });
});

test('a programme counts as rated once the survey is submitted', () => {
  const network = networkOf(sim, 'maplestreet001');
  // Another network's record, in which the programme is already rated. It must not count for this
  // network.
  const other = { groupId: -1, schemeScoreList: [{ schemeKey: 'iptv', hasDoExpMeasure: true }] };
  store.dispatch(appActions.setSmartSceneFeedback([other]));
  const rated = () => ['iptv', 'mllb'].filter((key) => isRated(store.getState(), network, key));
  // The second 'iptv' finds its row and changes nothing.
  for (const key of ['iptv', 'mllb', 'iptv']) expectRating(network, key);
  expect(rated()).toEqual([]);
  submitSurvey(network, { name: 'IPTV', key: 'iptv' }, []);
  expect(rated()).toEqual(['iptv']);
  // One record is the other network's. Both programmes asked about here share the second.
  expect(store.getState().app.smartSceneFeedbacks).toHaveLength(2);
});

test('a rating is stored only if the network has a record for it', () => {
  const network = networkOf(sim, 'maplestreet001');
  const others = { groupId: -1, schemeScoreList: [{ schemeKey: 'iptv' }] };
  const ownRecord = { groupId: network.nimboGroupId, schemeScoreList: [{ schemeKey: 'iptv' }, { schemeKey: 'mllb' }] };
  const rate = (records: object[], key: string) => {
    store.dispatch(appActions.setSmartSceneFeedback(records));
    submitSurvey(network, { name: key, key }, [{ qsText: 'Easy?', score: 4 }]);
    return store.getState().app.smartSceneFeedbacks;
  };
  // Only the row with the same key in the network's own record is marked.
  expect(rate([others, ownRecord], 'iptv')).toEqual([
    others,
    { ...ownRecord, schemeScoreList: [{ schemeKey: 'iptv', hasDoExpMeasure: true }, { schemeKey: 'mllb' }] },
  ]);
  // No row has this key, so none is marked and none is added.
  expect(rate([others, ownRecord], 'guest_ssid')).toEqual([others, ownRecord]);
  // Without a record of its own, the network gets none from `submitSurvey`.
  expect(rate([others], 'iptv')).toEqual([others]);
  // A missing list is treated as empty and written back as such.
  expect(rate([{ groupId: network.nimboGroupId }], 'iptv')).toEqual([
    { groupId: network.nimboGroupId, schemeScoreList: [] },
  ]);
});
