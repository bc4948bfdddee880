import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { useFaultyLine } from '#/model/faultyLine.fixture';
import { wechat } from '#/platform/socialShare';
import { getAccountInfo, getVerifyCodeForBindPhone } from '#/services/cloud/accountInfo';
import { nimboPost } from '#/services/cloud/transport';
import { useSimulator } from '#/testing/simulator';
import { bindingsOf, bindWechat, linkPhone, unbindWechat } from './bindings';

const sim = useSimulator();
const line = useFaultyLine(sim);
const readBindings = async () => bindingsOf(await getAccountInfo());

beforeAll(async () => {
  const login = { account: 'installer@example.com', password: 'Network-2026' };
  store.dispatch(appActions.setNimboAuth(await nimboPost('/login/password', login)));
});

test('WeChat is linked with its permission, and unlinked again', async () => {
  const authRequest = jest.spyOn(wechat, 'sendAuthRequest');
  authRequest.mockResolvedValue({ errCode: -2, errStr: 'Cancelled' });
  expect(await bindWechat()).toBe(I18n.t('login.wechatAuthFail'));
  expect(await readBindings()).toMatchObject({ wechatState: 'UNBIND', phoneState: 'BIND', phone: '19900000001' });

  authRequest.mockResolvedValue({ errCode: 0, errStr: '', code: 'alex' });
  expect(await bindWechat()).toBe(I18n.t('login.wechatBound'));
  expect(await readBindings()).toMatchObject({ wechatState: 'BIND', wechatNickname: 'Alex' });

  line.fault = ({ method }) => (method === 'GET' ? undefined : 'lost');
  expect(await unbindWechat()).toBe(I18n.t('login.wechatUnbound'));
  line.mend();
  expect(await readBindings()).toMatchObject({ wechatState: 'UNBIND', wechatNickname: '' });
});

test('a new phone number replaces the old one only with the code that was sent to it', async () => {
  const phone = '19900000077';
  expect((await getVerifyCodeForBindPhone(phone)).success).toBe(true);
  await expect(linkPhone(phone, 'wrong')).rejects.toThrow(I18n.t('account.refusedCode'));
  expect((await readBindings()).phone).toBe('19900000001');
  const code = sim.world.letters.find(({ to }) => to === phone)?.code ?? '';
  line.fault = ({ method }) => (method === 'PUT' ? 'lost' : 'cut');
  await expect(linkPhone(phone, code)).rejects.toThrow(I18n.t('account.outcomeUnknown'));
  line.mend();
  // The code has been used.
  await linkPhone(phone, code);
  expect((await readBindings()).phone).toBe(phone);
});
