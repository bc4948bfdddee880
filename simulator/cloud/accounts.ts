import { randomBytes } from 'node:crypto';
import { speaksChinese } from '../chinese';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import { addAccount, DAY } from '../site/make';
import type { Account, Doc, World } from '../world';

const KEY_LIFE_MS = 30 * DAY;
const CODE_LIFE_MS = 10 * 60 * 1000;

/** Returns the account's mail address or phone number if `name` is one of them. */
const signInNameOf = ({ account, email, phone }: Account, name: unknown) => {
  const typedName = `${name ?? ''}`.trim().toLowerCase();
  return [account, email, phone].find((ownName) => ownName && ownName.toLowerCase() === typedName);
};
/** Returns the account with this mail address or phone number, unless it is closed. */
const findAccount = (world: World, name: unknown) =>
  world.accounts.find((account) => !account.closed && signInNameOf(account, name));

const countryNames = new Intl.DisplayNames('en', { type: 'region' });

const userFlagOf = (account: Account) => `u_${account.id}`;

/**
 * Gives the account a new login key and returns it with the user's profile. `name` is what he has typed: mail address
 * or phone number.
 */
const logIn = (request: SimulatedCloudRequest, account: Account, name?: unknown): Doc => {
  const { world } = request;
  const key = randomBytes(24).toString('hex');
  account.keys.set(key, world.clock.now() + KEY_LIFE_MS);
  const tenant = world.tenants.find(({ id }) => id === account.defaultTenantId);
  const [firstName = '', ...lastNames] = account.name.split(' ');
  const signedInAs = signInNameOf(account, name) ?? account.account;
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
    lastName: lastNames.join(' '),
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

/** Sends a six-digit code to a phone number or mail address. `/console` shows it. */
const sendCode = (world: World, to: string, text: string) => {
  const code = `${100000 + Math.floor(Math.random() * 900000)}`;
  world.letters.push({ to, code, text, at: world.clock.now() });
  return {};
};

/** Tells whether this is the last code that was sent to the address, and still valid. It can't be used again. */
const useUpCode = (world: World, to: string, code: unknown) => {
  const index = world.letters.findLastIndex((otherLetter) => otherLetter.to === to && otherLetter.code !== '');
  const letter = world.letters[index];
  if (!letter || letter.at + CODE_LIFE_MS < world.clock.now() || letter.code !== `${code ?? ''}`.trim()) return false;
  letter.code = '';
  return true;
};

/** Returns the account with this mail address or phone number. Throws if there is none. */
const demandAccount = (world: World, name: unknown): Account => {
  const account = findAccount(world, name);
  if (!account) throw new Refusal(24, 'The account does not exist');
  return account;
};

const ACTIVATION_PERIOD_MS = 7 * DAY;
const activationDeadlineOf = (account: Account): number => account.documents.activateBy ?? 0;

/** Returns the account. Throws if the user has not followed the link in the mail in time. */
const demandActive = (world: World, account: Account) => {
  if (account.activated || activationDeadlineOf(account) > world.clock.now()) return account;
  throw new Refusal(1070, 'The account is not activated', { area: 'AS' });
};

/** Answers a login with password. Throws if account or password are wrong. */
const logInByPassword = (request: SimulatedCloudRequest) => {
  const { world, body } = request;
  const account = findAccount(world, body.account);
  if (!account || account.password !== body.password) throw new Refusal(1002, 'Wrong account or password');
  return logIn(request, demandActive(world, account), body.account);
};
route('POST', '/login', logInByPassword, { open: true });
route('POST', '/login/password', logInByPassword, { open: true });

route(
  'POST',
  '/login/captcha',
  (request) => {
    const { world, body } = request;
    const name = `${body.account ?? ''}`.trim();
    if (!useUpCode(world, name, body.captcha)) throw new Refusal(1011, 'The code is wrong or too old');
    // An unknown phone number becomes a new account.
    const account =
      findAccount(world, name) ??
      addAccount(world, { account: name, name, phone: name, team: name, kind: 'home' }).account;
    return logIn(request, demandActive(world, account), name);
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
    return logIn(request, demandAccount(world, phone), phone);
  },
  { open: true },
);

const sendCodeToPhone = ({ world, params }: SimulatedCloudRequest) => sendCode(world, params.phone ?? '', 'Your code');
for (const path of [
  '/sms/send/tel/:phone',
  '/service/api/signup/captcha/:phone',
  '/service/api/signup/captcha/:phone/:use',
]) {
  route('GET', path, sendCodeToPhone, { open: true });
  route('POST', path, sendCodeToPhone, { open: true });
}
route(
  'GET',
  '/service/api/password/rest/captcha/:phone/:way',
  ({ world, params }) => {
    demandAccount(world, params.phone);
    return sendCode(world, params.phone ?? '', 'Your code for a new password');
  },
  { open: true },
);
route(
  'POST',
  '/ssoPass/checkcode',
  ({ world, body }) => {
    demandAccount(world, body.account);
    return sendCode(world, `${body.account}`, 'Your code for a new password');
  },
  { open: true },
);

/** Answers users who have forgotten their password: sets the new one if the code is right, and ends all logins. */
const setNewPassword = ({ world, body }: SimulatedCloudRequest) => {
  const name = `${body.account ?? body.tel ?? body.phone ?? ''}`.trim();
  const account = demandAccount(world, name);
  if (!useUpCode(world, name, body.captcha ?? body.code)) throw new Refusal(1011, 'The code is wrong or too old');
  account.password = `${body.password}`;
  account.keys.clear();
  return {};
};
route('POST', '/service/api/password/rest/reset/TELEPHONE', setNewPassword, { open: true });
route('POST', '/account/password/forgotten', setNewPassword, { open: true });

/**
 * Always throws: the error code tells the application whether the account is missing, active, or waits for its
 * activation.
 */
const refuseUnlessNew = (world: World, name: unknown) => {
  const account = demandAccount(world, name);
  const area = 'AS';
  if (account.activated) throw new Refusal(1045, 'The account is registered', { area });
  const expiredDate = activationDeadlineOf(account);
  throw new Refusal(expiredDate > world.clock.now() ? 1074 : 1070, 'The account is not activated yet', {
    area,
    expiredDate,
  });
};
route(
  'GET',
  '/service/api/internationalRegister/check/activation/state',
  ({ world, query }) => refuseUnlessNew(world, query.account),
  {
    open: true,
  },
);
route(
  'GET',
  '/service/api/signup/check',
  ({ world, query }) => {
    if (findAccount(world, query.account)) throw new Refusal(1021, 'The account exists already');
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
    if (findAccount(world, email)) throw new Refusal(1045, 'The account is registered already');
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
    sendActivation(world, demandAccount(world, body.account));
    return {};
  },
  { open: true },
);
route(
  'GET',
  '/account/activate',
  ({ world, query }) => {
    demandAccount(world, query.account).activated = true;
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
    if (findAccount(world, tel)) throw new Refusal(1021, 'The account exists already');
    if (!useUpCode(world, `${tel}`, captcha)) throw new Refusal(1011, 'The code is wrong or too old');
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
type ChatBinding = { user: string; accountId: number; name?: string };
const chatBindingsIn = (world: World): ChatBinding[] => {
  world.documents.chats ??= [];
  return world.documents.chats;
};
const CHAT_NAME = 'Alex';
const chatUserOf = (code: unknown) => ({ openid: `chat-${code}`, nickname: CHAT_NAME, headimgurl: '' });
/** Returns the account that is bound to a user of the chat service, and the name he signs in with. */
const accountOfChatUser = (world: World, user: string) => {
  const chat = chatBindingsIn(world).find((otherChat) => otherChat.user === user);
  return { account: world.accounts.find(({ id }) => id === chat?.accountId), name: chat?.name };
};

/** Answers a login through the chat service. Throws if no account is bound to the chat user yet. */
const logInByChat = (request: SimulatedCloudRequest) => {
  const { world, body } = request;
  const userInfo = body.userInfo ?? chatUserOf(body.code);
  const { account, name } = accountOfChatUser(world, userInfo.openid);
  if (!account) throw new Refusal(6017, 'No account is bound yet', { userInfo });
  return { ...logIn(request, account, name), userInfo };
};
route('POST', '/app/wechat/firstlogin', logInByChat, { open: true });
route('POST', '/app/wechat/login', logInByChat, { open: true });
route(
  'POST',
  '/app/wechat/loginbind',
  (request) => {
    const login = logInByPassword(request);
    chatBindingsIn(request.world).push({
      user: request.body.userInfo?.openid,
      accountId: login.accountId,
      name: login.account,
    });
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
    if (!useUpCode(world, `${tel}`, captcha)) throw new Refusal(1011, 'The code is wrong or too old');
    const account =
      findAccount(world, tel) ??
      addAccount(world, { account: `${tel}`, password, name: userInfo?.nickname ?? tel, phone: tel, team: tel })
        .account;
    chatBindingsIn(world).push({ user: userInfo?.openid, accountId: account.id, name: tel });
    return logIn(request, account, tel);
  },
  { open: true },
);
route('POST', '/app/wechat/bind/key/:key', ({ world, account, body }) => {
  chatBindingsIn(world).push({ user: chatUserOf(body.code).openid, accountId: account.id });
  return {};
});
route('GET', '/unbind/key/:key', ({ world, account }) => {
  world.documents.chats = chatBindingsIn(world).filter(({ accountId }) => accountId !== account.id);
  return {};
});

// The account itself.
/** Returns the user's own account data. */
const profileOf = ({ world, account }: SimulatedCloudRequest) => {
  const isBindWechat = chatBindingsIn(world).some(({ accountId }) => accountId === account.id);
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
route('GET', '/service/api/org/account/info', profileOf);
route('GET', '/service/api/org/account/detail', profileOf);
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
  if (!useUpCode(world, `${body.tel}`, body.captcha)) throw new Refusal(1011, 'The code is wrong or too old');
  const owner = findAccount(world, body.tel);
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
