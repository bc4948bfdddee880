import { I18n } from '#/core/text/I18n';
import type { RiskItem } from './riskCheck';
import { countUnchecked, getRisicoSuggestion, repairState, risksIn, updateFixStateInRisicoList } from './risks';
import { countDiagnosisNetworkRiskItem } from './spare';

const repairable = { name: 'channels', supportFixList: [{}] };
const byHand = {
  name: 'offline',
  supportFixList: [],
  unSupportFixList: [
    { sn: 'A1', resultState: 'OK', suggestion: 'nothing' },
    { sn: 'A2', resultState: 'ERROR', suggestion: 'Check its cable' },
    { sn: 'A3', resultState: 'ERROR' },
  ],
};

test('the risks of all groups count, except repaired ones', () => {
  const list = [{ itemList: [repairable] }, {}, { itemList: [byHand, { name: 'old', fixState: 'FINISH' }] }];
  expect(risksIn(list).map(({ name }) => name)).toEqual(['channels', 'offline']);
  expect([countDiagnosisNetworkRiskItem(list), countDiagnosisNetworkRiskItem(undefined)]).toEqual([2, 0]);
});

test.each<[string, RiskItem, string[]]>([
  ['what the cloud repairs', { ...repairable, suggestion: 'other' }, [I18n.t('smartCheck.repairTip')]],
  ['each device that needs a hand', byHand, ['[A2]Check its cable']],
  ['one for all', { name: 'open', suggestion: 'Set a password' }, ['Set a password']],
  ['none', { name: 'open' }, []],
])('advice: %s', (_, item, advice) => {
  expect(getRisicoSuggestion(item)).toEqual(advice);
});

test('items that could not be checked are counted', () => {
  const items = ['OK', 'RISK', 'TIMEOUT', 'SKIPPED'].map((state) => ({ name: state, state }));
  expect(countUnchecked([{ name: 'Wi-Fi', itemList: items }, { name: 'Devices' }])).toBe(2);
});

test('only risks that the cloud repairs are shown as repaired', () => {
  const progress = [repairable, byHand].map((item) => ({ ...item, fixState: 'FINISH' }));
  const states = updateFixStateInRisicoList(progress, [repairable, byHand]).map(({ fixState }) => fixState);
  expect(states).toEqual(['FINISH', undefined]);
});

test('a repair is over only when the cloud says so', () => {
  const answer = { success: true, msg: '' };
  expect(repairState(answer)).toMatchObject({ success: false });
  expect(repairState({ ...answer, fixCount: 2 })).toMatchObject({ success: true, isRunning: true });
  expect(repairState({ ...answer, fixCount: 0 })).toMatchObject({ success: true, isRunning: false, failedCount: 0 });
  const now = Date.now();
  const isRunning = (more: object, startedAt = now) =>
    repairState({ ...answer, fixCount: 0, ...more }, startedAt).isRunning;
  expect([isRunning({}), isRunning({ failedCount: 1 }), isRunning({}, now - 30001)]).toEqual([true, false, false]);
  expect(isRunning({ list: [{ ...repairable, fixState: 'FINISH' }] })).toBe(false);
});
