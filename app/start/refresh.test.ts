import { commonDelay } from '#/core/helpers/time';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { signIn } from '#/model/signIn.fixture';
import { networkStore } from '#/model/store/networkStore';
import { useSimulator } from '#/testing/simulator';
import { refreshPage } from './refresh';

const line = useFaultyLine(useSimulator());

test('who signs in gets his projects, though the cloud still owes an answer to the one before', async () => {
  jest.spyOn(console, 'log').mockImplementation();
  let answer = () => {};
  const late = new Promise<undefined>((resolve) => {
    answer = () => resolve(undefined);
  });
  const isList = ({ route }: { route: string }) => route.includes('/networks/list');
  await signIn('installer@example.com');
  line.fault = (asked) => (isList(asked) ? late : undefined);
  const before = refreshPage('DiagnosisInfoListAll');
  while (!line.asked.some(isList)) await commonDelay(10);

  store.dispatch(appActions.clearAccount());
  line.mend();
  await signIn('owner@example.com');
  const after = refreshPage('DiagnosisInfoListAll');
  answer();
  await Promise.all([before, after]);
  expect(networkStore.queryNetwork().map(({ networkName }) => networkName)).toEqual(['Birch Road 7']);
});
