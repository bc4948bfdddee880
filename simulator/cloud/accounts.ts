import { randomBytes } from 'node:crypto';
import { speaksChinese } from '../chinese';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { addAccount, DAY } from '../site/make';
import type { Account, Doc, World } from '../world';

const KEY_LIFE_MS = 30 * DAY;
const CODE_LIFE_MS = 10 * 60 * 1000;

/** Returns the account's mail address or phone number if `name` is one of them. */
const nameOf = ({ account, email, phone }: Account, name: unknown) => {
  const wanted = `${name ?? ''}`.trim().toLowerCase();
  return [account, email, phone].find((own) => own && own.toLowerCase() === wanted);
};
const find = (world: World, name: unknown) =>
  world.accounts.find((account) => !account.closed && nameOf(account, name));

const countryNames = new Intl.DisplayNames('en', { type: 'region' });

const userFlagOf = (account: Account) => `u_${account.id}`;

/** Signs in the account. The reply has the name that the user signed in with. */
const logIn = (request: SimulatedCloudRequest, account: Account, name?: unknown): Doc => {
  const { world } = request;
  const key = randomBytes(24).toString('hex');
  account.keys.set(key, world.clock.now() + KEY_LIFE_MS);
  const tenant = world.tenants.find(({ id }) => id === account.defaultTenantId);
  const [firstName = '', ...rest] = account.name.split(' ');
  const signedInAs = nameOf(account, name) ?? account.account;
  account.names.set(key, signedInAs);
  return {
    account: signedInAs,
    userFlag: userFlagOf(account),
    key,
    accountId: account.id,
    tenantId: account.defaultTenantId,
    tenantName: tenant?.name ?? '',
    userName: account.name,
    firstName,
    lastName: rest.join(' '),
    company: tenant?.name ?? '',
    phone: account.phone,
    phoneNumber: account.phone,
    email: account.email,
    address: signedInAs.includes('@') ? (countryNames.of(account.country) ?? '') : '',
    country: account.country,
    timeZone: 'Asia/Shanghai',
    language: speaksChinese(request) ? 'zh' : 'en',
    continent: 'AS',
    isActivate: account.activated,
    ...account.documents.profile,
  };
};

const sendCode = (world: World, to: string, text: string) => {
  const code = `${100000 + Math.floor(Math.random() * 900000)}`;
  world.letters.push({ to, code, text, at: world.clock.now() });
  return {};
};

const codeIsRight = (world: World, to: string, code: unknown) => {
  const index = world.letters.findLastIndex((otherLetter) => otherLetter.to === to && otherLetter.code !== '');
  const letter = world.letters[index];
  if (!letter || letter.at + CODE_LIFE_MS < world.clock.now() || letter.code !== `${code ?? ''}`.trim()) return false;
  letter.code = '';
  return true;
};

const known = (world: World, name: unknown): Account => {
  const account = find(world, name);
  if (!account) throw new Refusal(24, 'The account does not exist');
  return account;
};

const ACTIVATION_PERIOD_MS = 7 * DAY;
const activationDeadline = (account: Account): number => account.documents.activateBy ?? 0;

const mustBeActive = (world: World, account: Account) => {
  if (account.activated || activationDeadline(account) > world.clock.now()) return account;
  throw new Refusal(1070, 'The account is not activated', { area: 'AS' });
};

const byPassword = (request: SimulatedCloudRequest) => {
  const { world, body } = request;
  const account = find(world, body.account);
  if (!account || account.password !== body.password) throw new Refusal(1002, 'Wrong account or password');
  return logIn(request, mustBeActive(world, account), body.account);
};
route('POST', '/login', byPassword, { open: true });
route('POST', '/login/password', byPassword, { open: true });

route(
  'POST',
  '/login/captcha',
  (request) => {
    const { world, body } = request;
    const name = `${body.account ?? ''}`.trim();
    if (!codeIsRight(world, name, body.captcha)) throw new Refusal(1011, 'The code is wrong or too old');
    // An unknown phone number becomes a new account.
    const account =
      find(world, name) ?? addAccount(world, { account: name, name, phone: name, team: name, kind: 'home' }).account;
    return logIn(request, mustBeActive(world, account), name);
  },
  { open: true },
);

/** The carrier's token contains the phone's number. */
route(
  'POST',
  '/login/onekey',
  (request) => {
    const { world, body } = request;
    const phone = `${body.token ?? ''}`.replace(/^token-/, '');
    return logIn(request, known(world, phone), phone);
  },
  { open: true },
);

const toPhone = ({ world, params }: SimulatedCloudRequest) => sendCode(world, params.phone ?? '', 'Your code');
for (const path of [
  '/sms/send/tel/:phone',
  '/service/api/signup/captcha/:phone',
  '/service/api/signup/captcha/:phone/:use',
]) {
  route('GET', path, toPhone, { open: true });
  route('POST', path, toPhone, { open: true });
}
route(
  'GET',
  '/service/api/password/rest/captcha/:phone/:way',
  ({ world, params }) => {
    known(world, params.phone);
    return sendCode(world, params.phone ?? '', 'Your code for a new password');
  },
  { open: true },
);
route(
  'POST',
  '/ssoPass/checkcode',
  ({ world, body }) => {
    known(world, body.account);
    return sendCode(world, `${body.account}`, 'Your code for a new password');
  },
  { open: true },
);

const newPassword = ({ world, body }: SimulatedCloudRequest) => {
  const name = `${body.account ?? body.tel ?? body.phone ?? ''}`.trim();
  const account = known(world, name);
  if (!codeIsRight(world, name, body.captcha ?? body.code)) throw new Refusal(1011, 'The code is wrong or too old');
  account.password = `${body.password}`;
  account.keys.clear();
  return {};
};
route('POST', '/service/api/password/rest/reset/TELEPHONE', newPassword, { open: true });
route('POST', '/account/password/forgotten', newPassword, { open: true });

const stateOf = (world: World, name: unknown) => {
  const account = known(world, name);
  const area = 'AS';
  if (account.activated) throw new Refusal(1045, 'The account is registered', { area });
  const expiredDate = activationDeadline(account);
  throw new Refusal(expiredDate > world.clock.now() ? 1074 : 1070, 'The account is not activated yet', {
    area,
    expiredDate,
  });
};
route(
  'GET',
  '/service/api/internationalRegister/check/activation/state',
  ({ world, query }) => stateOf(world, query.account),
  {
    open: true,
  },
);
route(
  'GET',
  '/service/api/signup/check',
  ({ world, query }) => {
    if (find(world, query.account)) throw new Refusal(1021, 'The account exists already');
    return {};
  },
  { open: true },
);

route(
  'POST',
  '/account/register',
  (request) => {
    const { world, body } = request;
    const { email = body.account, password, firstName = '', lastName = '', company = '', phone = '' } = body;
    if (!email || !password) throw new Refusal(1003, 'Mail address and password are needed');
    if (find(world, email)) throw new Refusal(1045, 'The account is registered already');
    const name = `${firstName} ${lastName}`.trim() || `${email}`;
    const { account } = addAccount(world, {
      account: `${email}`,
      password,
      name,
      phone: `${phone}`,
      team: company || name,
      country: body.countryCode ?? 'US',
      activated: false,
      documents: {
        activateBy: world.clock.now() + ACTIVATION_PERIOD_MS,
        profile: { timeZone: body.timezone ?? 'Asia/Shanghai' },
      },
    });
    sendActivation(world, account);
    return logIn(request, account);
  },
  { open: true },
);

/** Sends a mail with the link that activates the account. */
const sendActivation = (world: World, account: Account) =>
  world.letters.push({
    to: account.account,
    code: '',
    text: `Activation: /cloud/account/activate?account=${account.account}`,
    at: world.clock.now(),
  });

route(
  'POST',
  '/account/activation/link',
  ({ world, body }) => {
    sendActivation(world, known(world, body.account));
    return {};
  },
  { open: true },
);
route(
  'GET',
  '/account/activate',
  ({ world, query }) => {
    known(world, query.account).activated = true;
    return { msg: 'The account is active.' };
  },
  { open: true },
);

/** Registration by phone number and code. */
route(
  'POST',
  '/account/register/phone',
  (request) => {
    const { world, body } = request;
    const { tel = '', password, captcha, userName, teamName } = body;
    if (find(world, tel)) throw new Refusal(1021, 'The account exists already');
    if (!codeIsRight(world, `${tel}`, captcha)) throw new Refusal(1011, 'The code is wrong or too old');
    const name = userName || `${tel}`;
    const { account } = addAccount(world, {
      account: `${tel}`,
      password,
      name,
      phone: `${tel}`,
      team: teamName || name,
    });
    return logIn(request, account);
  },
  { open: true },
);

// Signing in with a chat service, whose application gives a code for the chat user.
type Chat = { user: string; accountId: number; name?: string };
const chats = (world: World): Chat[] => {
  world.documents.chats ??= [];
  return world.documents.chats;
};
const CHAT_NAME = 'Alex';
const chatUser = (code: unknown) => ({ openid: `chat-${code}`, nickname: CHAT_NAME, headimgurl: '' });
const byChat = (world: World, user: string) => {
  const chat = chats(world).find((one) => one.user === user);
  return { account: world.accounts.find(({ id }) => id === chat?.accountId), name: chat?.name };
};

const firstChat = (request: SimulatedCloudRequest) => {
  const { world, body } = request;
  const userInfo = body.userInfo ?? chatUser(body.code);
  const { account, name } = byChat(world, userInfo.openid);
  if (!account) throw new Refusal(6017, 'No account is bound yet', { userInfo });
  return { ...logIn(request, account, name), userInfo };
};
route('POST', '/app/wechat/firstlogin', firstChat, { open: true });
route('POST', '/app/wechat/login', firstChat, { open: true });
route(
  'POST',
  '/app/wechat/loginbind',
  (request) => {
    const login = byPassword(request);
    chats(request.world).push({ user: request.body.userInfo?.openid, accountId: login.accountId, name: login.account });
    return login;
  },
  { open: true },
);
route(
  'POST',
  '/app/wechat/register',
  (request) => {
    const { world, body } = request;
    const { tel = '', password, captcha, userInfo } = body;
    if (!codeIsRight(world, `${tel}`, captcha)) throw new Refusal(1011, 'The code is wrong or too old');
    const account =
      find(world, tel) ??
      addAccount(world, { account: `${tel}`, password, name: userInfo?.nickname ?? tel, phone: tel, team: tel })
        .account;
    chats(world).push({ user: userInfo?.openid, accountId: account.id, name: tel });
    return logIn(request, account, tel);
  },
  { open: true },
);
route('POST', '/app/wechat/bind/key/:key', ({ world, account, body }) => {
  chats(world).push({ user: chatUser(body.code).openid, accountId: account.id });
  return {};
});
route('GET', '/unbind/key/:key', ({ world, account }) => {
  world.documents.chats = chats(world).filter(({ accountId }) => accountId !== account.id);
  return {};
});

// The account itself.
const profile = ({ world, account }: SimulatedCloudRequest) => {
  const isBindWechat = chats(world).some(({ accountId }) => accountId === account.id);
  return {
    id: account.id,
    account: account.account,
    userName: account.name,
    phone: account.phone,
    email: account.email,
    country: account.country,
    defaultTenant: account.defaultTenantId,
    isBindWechat,
    wechatNickname: isBindWechat ? CHAT_NAME : '',
    ...account.documents.profile,
  };
};
route('GET', '/service/api/org/account/info', profile);
route('GET', '/service/api/org/account/detail', profile);
route('PUT', '/service/api/org/account/detail', ({ account, body }) => {
  const { userName, phone, email, ...more } = body;
  Object.assign(account, userName && { name: userName }, phone && { phone }, email && { email });
  account.documents.profile = { ...account.documents.profile, ...more };
  return {};
});
route('GET', '/service/api/org/account/info/tel/:phone', ({ world, params }) =>
  sendCode(world, params.phone ?? '', 'Your code to bind this number'),
);
route('PUT', '/service/api/org/account/info/tel/bind', ({ world, account, body }) => {
  if (!codeIsRight(world, `${body.tel}`, body.captcha)) throw new Refusal(1011, 'The code is wrong or too old');
  const owner = find(world, body.tel);
  if (owner && owner !== account) throw new Refusal(1021, 'Another account has this number');
  account.phone = `${body.tel}`;
  return {};
});
route('GET', '/service/api/org/account/permission/group', () => ({}));

route(
  'POST',
  '/tools/app/feedback',
  ({ world, body }) => {
    world.documents.feedback = [...(world.documents.feedback ?? []), { ...body, at: world.clock.now() }];
    return {};
  },
  { open: true },
);

/** Keeps the times that phones have measured. */
route(
  'POST',
  '/nimbolog/api/upload/measure/data/app',
  ({ world, body }) => {
    world.documents.measures = [...(world.documents.measures ?? []), ...(body.eventList ?? [])];
    return {};
  },
  { open: true },
);
