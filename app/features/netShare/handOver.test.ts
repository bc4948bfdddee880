import { I18n } from '#/core/text/I18n';
import { type Asked, type Fault, useFaultyLine } from '#/model/faultyLine.fixture';
import { networkOf, signIn } from '#/model/signIn.fixture';
import { useSimulator } from '#/testing/simulator';
import { handOver } from './handOver';

const sim = useSimulator();
const line = useFaultyLine(sim);

const OWNER = 'owner@example.com';
const tenantOf = (account: string) => sim.world.accounts.find(({ email }) => email === account)?.defaultTenantId;

beforeAll(async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  await signIn();
});

/** The answer to the hand-over is lost, and the requests after it have this fault. */
const losing = (after?: Fault) => {
  let isLost = false;
  return ({ route }: Asked) => {
    if (isLost) return after;
    isLost = route.includes('transfer');
    return isLost ? 'lost' : undefined;
  };
};

test('a hand-over whose answer is lost counts as done as soon as the cloud says so', async () => {
  const office = networkOf(sim, 'maplestreet001');
  await expect(handOver(office, 'nobody@example.com')).rejects.toThrow('The account does not exist');
  line.fault = losing('cut');
  await expect(handOver(office, OWNER)).rejects.toThrow(I18n.t('NetSend.unknown'));
  expect(networkOf(sim, office.lnid).tenantId).toBe(tenantOf(OWNER));
  line.mend();
  expect(await handOver(office, OWNER)).toEqual({});

  line.fault = losing();
  expect(await handOver(networkOf(sim, 'cedarlane00001'), OWNER)).toEqual({});
  line.mend();
});
