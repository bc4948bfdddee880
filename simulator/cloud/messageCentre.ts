import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';
import { membershipOf } from './userCentre';

// What the account is told beside its own messages: who wants to belong to whom, and news of the demo box.

const HOUR = 3600000;

const seeds = [
  {
    msgType: 'BindMemberRequest',
    title: 'Invitation to a company',
    from: { sendTeamName: 'Chen Network Services', sendFullName: 'Chen Wei', sendPhone: '19900000021' },
    age: 2,
  },
  {
    msgType: 'RequestBind',
    title: 'A customer wants to work with you',
    from: { sendTeamName: '', sendFullName: 'Marta Lind', sendPhone: '19900000022' },
    age: 5,
  },
  {
    msgType: 'AuthProviderRequest',
    title: 'A company wants to become a service provider',
    from: { sendTeamName: 'Northgate Cabling', sendFullName: 'unknown-23', sendPhone: '19900000023' },
    age: 26,
  },
  {
    msgType: 'BindMemberAccept',
    title: 'Your invitation was accepted',
    from: { sendTeamName: 'Brightline Networks', sendFullName: 'Tom Berg', sendPhone: '19900000024' },
    age: 50,
    bindStatus: 'Binded',
  },
  {
    msgType: 'BindTeamRequest',
    title: 'Somebody wants to join your company',
    from: { sendTeamName: '', sendFullName: 'Ana Costa', sendPhone: '19900000025' },
    age: 75,
    bindStatus: 'Invalid',
  },
];

const bindingsOf = ({ world, account }: CloudAsk): Doc[] => {
  account.documents.bindings ??= seeds.map(({ from, age, bindStatus = 'Init', ...message }) => ({
    id: world.nextId(),
    ...message,
    msgContent: JSON.stringify(from),
    createTime: world.clock.now() - age * HOUR,
    haveRead: 'False',
    bindStatus,
  }));
  return account.documents.bindings;
};

const countsOf = (ask: CloudAsk) => {
  const all = bindingsOf(ask);
  const unreadCount = all.filter(({ haveRead }) => haveRead !== 'True').length;
  return { totalCount: all.length, unreadCount, haveReadCount: all.length - unreadCount };
};

/** Pages count from 0. */
route('GET', '/bind/messages', (ask) => {
  const { pageIndex = 0, limit = 20 } = ask.query;
  const from = Number(pageIndex) * Number(limit);
  return { data: bindingsOf(ask).slice(from, from + Number(limit)) };
});
route('GET', '/bind/messages/count', (ask) => ({ data: countsOf(ask) }));
route('GET', '/bind/messages/outline', (ask) => ({
  data: { ...countsOf(ask), title: 'Partners and staff', firstMsg: { title: bindingsOf(ask)[0]?.title } },
}));

const messageOf = (ask: CloudAsk) => {
  const message = bindingsOf(ask).find(({ id }) => `${id}` === ask.query.bindMsgId);
  if (!message) throw new Refusal(5, 'The message does not exist');
  return message;
};

route('POST', '/bind/messages/read', (ask) => {
  for (const message of ask.query.bindMsgId ? [messageOf(ask)] : bindingsOf(ask)) message.haveRead = 'True';
  return {};
});

/** Who accepts an invitation becomes one of the staff, as yet without a name. */
const join = (ask: CloudAsk, { msgContent }: Doc) => {
  const { account } = ask;
  if (membershipOf(ask).teamMember.teamRole === 'Owner') throw new Refusal(7002, 'You lead a company yourself');
  account.documents.membership = {
    team: { id: 900, teamName: JSON.parse(msgContent).sendTeamName, teamType: 'Provider', providerLevel: 'One' },
    teamMember: { teamId: '900', teamRole: 'Employee', fullName: '', phone: account.phone },
  };
};

const answer = (path: string, msgType: string, onAccept?: (ask: CloudAsk, message: Doc) => void) =>
  route('POST', path, (ask) => {
    const message = messageOf(ask);
    if (message.msgType !== msgType) throw new Refusal(4000, 'Another kind of request');
    if (message.bindStatus !== 'Init') throw new Refusal(7003, 'The request is no longer open');
    const isAccepted = ask.query.accept === 'true';
    if (isAccepted) onAccept?.(ask, message);
    Object.assign(message, { bindStatus: isAccepted ? 'Binded' : 'Reject', haveRead: 'True' });
    return {};
  });

answer('/bind/provider/verify', 'RequestBind');
answer('/bind/team/verify', 'BindTeamRequest');
answer('/bind/auth/verify', 'AuthProviderRequest');
answer('/market/request/verify', 'BindMemberRequest', join);
answer('/bind/auth/verify/intl', 'AuthProviderRequest', ({ query }, message) => {
  if (!/^(One|Two)$/.test(query.level ?? '')) throw new Refusal(4000, 'Which level?');
  message.providerLevel = query.level;
});

route('POST', '/market/member/self/update', (ask) => {
  const membership = membershipOf(ask);
  const teamMember = { ...membership.teamMember, fullName: ask.query.fullName };
  ask.account.documents.membership = { ...membership, teamMember };
  return { msg: 'Your name is saved' };
});

route('POST', '/service/api/cauthAppMsg/module/list', ({ account, origin }) => ({
  totalNum: 1,
  data: [
    {
      id: 1,
      desc: 'Demo box',
      content: 'Three new cases to show to customers',
      pageName: `${origin}/pages/news`,
      unReadNum: account.documents.demoBoxRead ? 0 : 1,
    },
  ],
}));
route('POST', '/service/api/cauthAppMsg/module/update', ({ account }) => {
  account.documents.demoBoxRead = true;
  return {};
});
