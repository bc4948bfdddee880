import { bindingsOf as bindingsFor, companiesOf, companyOf, joinCompany, sendBinding } from '../companies';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

// Messages about requests between accounts, and news of the demo box.

const bindingsOf = ({ world, account }: CloudAsk) => bindingsFor(world, account);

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

const senderOf = ({ world }: CloudAsk, { fromId }: Doc) => world.accounts.find(({ id }) => id === fromId);

/** Answers an invitation: the user joins the company if he accepts, and the sender gets a message. */
const answerInvitation = (ask: CloudAsk, message: Doc, isAccepted: boolean) => {
  const { world, account } = ask;
  const { sendTeamName } = JSON.parse(message.msgContent);
  const company = companiesOf(world).find(({ id, teamName }) =>
    message.teamId ? id === message.teamId : teamName === sendTeamName,
  );
  if (isAccepted) joinCompany(world, account, company);
  const sender = senderOf(ask, message);
  if (sender) sendBinding(ask, sender, isAccepted ? 'BindMemberAccept' : 'BindMemberReject', 'Binded');
};

/** Answers a request to join: if accepted, the sender joins the user's company. */
const answerApplicant = (ask: CloudAsk, message: Doc, isAccepted: boolean) => {
  const { world, account } = ask;
  const sender = senderOf(ask, message);
  const company = companiesOf(world).find(({ members }) => members.some(({ accountId }) => accountId === account.id));
  if (isAccepted && sender) joinCompany(world, sender, company);
};

const answer = (path: string, msgType: string, onAnswer?: (ask: CloudAsk, message: Doc, isAccepted: boolean) => void) =>
  route('POST', path, (ask) => {
    const message = messageOf(ask);
    if (message.msgType !== msgType) throw new Refusal(4000, 'Another kind of request');
    if (message.bindStatus !== 'Init') throw new Refusal(7003, 'The request is no longer open');
    const isAccepted = ask.query.accept === 'true';
    onAnswer?.(ask, message, isAccepted);
    Object.assign(message, { bindStatus: isAccepted ? 'Binded' : 'Reject', haveRead: 'True' });
    return {};
  });

/** Answers a customer: if accepted, the user becomes the sender's service provider. */
const answerCustomer = (ask: CloudAsk, message: Doc, isAccepted: boolean) => {
  const sender = senderOf(ask, message);
  if (isAccepted && sender) sender.documents.providerId = ask.account.id;
};

/** Answers a company: if accepted, it becomes a service provider. */
const answerCompany = (ask: CloudAsk, message: Doc, isAccepted: boolean) => {
  const sender = senderOf(ask, message);
  const company = sender && companyOf(ask.world, sender);
  if (isAccepted && company) Object.assign(company, { teamType: 'Provider', providerLevel: ask.query.level || 'Two' });
};

answer('/bind/provider/verify', 'RequestBind', answerCustomer);
answer('/bind/team/verify', 'BindTeamRequest', answerApplicant);
answer('/bind/auth/verify', 'AuthProviderRequest', answerCompany);
answer('/market/request/verify', 'BindMemberRequest', answerInvitation);
answer('/bind/auth/verify/intl', 'AuthProviderRequest', (ask, message, isAccepted) => {
  if (isAccepted && !/^(One|Two)$/.test(ask.query.level ?? '')) throw new Refusal(4000, 'Which level?');
  answerCompany(ask, message, isAccepted);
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
