import { configure } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { connectTelemetry } from '#/core/telemetry/outside';
import { userLogConfig, userLogOperation } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';

const nimboPostIntl = jest.fn(async () => ({ code: 0 }));
const { experience, toolBox } = userLogData;
const lastRequest = () => (nimboPostIntl.mock.calls as unknown[][]).at(-1)?.[1] as { data: Record<string, unknown> };

beforeAll(() => connectTelemetry({ nimboPostIntl } as never));
beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  nimboPostIntl.mockClear();
});

test('the operation log names the account, the network and the texts of the page that was used', () => {
  configure({ edition: 'intl' });
  userLogOperation(experience, experience.ppskDemoEnd, 0, 'old_2', '!');
  const { remark, oprEvent, remarkE, oprEventE } = experience.ppskDemoEnd;
  expect(lastRequest().data).toMatchObject({
    account: 'NA',
    accountId: 0,
    country: '#app language: no login',
    oprStage: 'preSale',
    oprType: 'operation',
    oprEvent,
    remark: `${remark}!`,
  });
  userLogOperation(experience, experience.ppskDemoEnd, 0, 'B');
  expect(lastRequest().data).toMatchObject({ oprEvent: oprEventE, remark: remarkE });
  store.dispatch(
    appActions.setNimboAuth({ account: 'me', accountId: 3, userFlag: 'u', continent: 'EU', language: 'de' }),
  );
  userLogConfig(toolBox, toolBox.wanConfig, 12, 'n1');
  expect(lastRequest().data).toMatchObject({
    account: 'me',
    accountId: 3,
    groupId: 12,
    country: 'EU#app language: de',
  });
});

test.each(['default', 'homeIntl', 'homeDefault'] as const)('the edition %s reports no operation', (edition) => {
  configure({ edition });
  userLogConfig(toolBox, toolBox.wanConfig, 12, 'n1');
  expect(nimboPostIntl).not.toHaveBeenCalled();
});
