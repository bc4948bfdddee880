import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { isUnderWay, readLastCheck } from './lastCheck';

const sim = useSimulator();

test('a running check counts as under way, even if the phone’s clock is half an hour ahead', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
  const minute = 60000;
  const checkOf = async (createTime: number) => {
    const riskChecks = [{ id: 'check', createTime, starts: Number.POSITIVE_INFINITY, repairs: [] }];
    const network = sim.world.networks.find(({ lnid }) => lnid === 'harborview0001');
    Object.assign(network?.documents ?? {}, { riskChecks });
    return readLastCheck(networkOf(sim, 'harborview0001'));
  };
  const now = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => now + 31 * minute);
  expect(isUnderWay(await checkOf(now - minute))).toBe(true);
  expect(isUnderWay(await checkOf(now - 31 * minute))).toBe(false);
});
