/*
 * Lists, counts and marks an account's messages, and settles the requests that some of them carry.
 * The routes made by `addAnswerRoute` share one course: find the message, check its type and that
 * it is still open, carry out the effect, then close it. A request can therefore be answered once,
 * and it stays open if the effect throws. The news of the demo box is a fixed entry whose read
 * flag is kept with the account.
 */
import {
  type BindMessage,
  bindingsOf as bindingsFor,
  companiesOf,
  companyOf,
  joinCompany,
  sendBinding,
} from '../companies';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';

// Messages about requests between accounts, and news of the demo box.

const bindingsOf = ({ world, account }: SimulatedCloudRequest) => bindingsFor(world, account);

const countsOf = (request: SimulatedCloudRequest) => {
  const messages = bindingsOf(request);
  // `haveRead` is text, so a message counts as unread until it holds exactly 'True', even if the
  // field is missing.
  const unreadCount = messages.filter(({ haveRead }) => haveRead !== 'True').length;
  return { totalCount: messages.length, unreadCount, haveReadCount: messages.length - unreadCount };
};

/** Pages count from 0. */
route('GET', '/bind/messages', (request) => {
  const { pageIndex = 0, limit = 20 } = request.query;
  // Page 2 with a limit of 20 starts at index 40 and ends before 60. A page past the end is empty.
  const from = Number(pageIndex) * Number(limit);
  return { data: bindingsOf(request).slice(from, from + Number(limit)) };
});
route('GET', '/bind/messages/count', (request) => ({ data: countsOf(request) }));
// Without messages the inner title is undefined, but the reply still has its usual shape.
route('GET', '/bind/messages/outline', (request) => ({
  data: { ...countsOf(request), title: 'Partners and staff', firstMsg: { title: bindingsOf(request)[0]?.title } },
}));

const demandMessage = (request: SimulatedCloudRequest) => {
  // Searches only the messages of the requesting account, so an id outside that list is refused as
  // unknown.
  const message = bindingsOf(request).find(({ id }) => `${id}` === request.query.bindMsgId);
  if (!message) throw new Refusal(5, 'The message does not exist');
  return message;
};

route('POST', '/bind/messages/read', (request) => {
  // With an id just that message is marked, and an unknown id is refused. Without one, all are
  // marked.
  for (const message of request.query.bindMsgId ? [demandMessage(request)] : bindingsOf(request))
    message.haveRead = 'True';
  return {};
});

/**
 * Gives undefined if the sender's account doesn't exist; the answers below then skip what concerns
 * the sender.
 */
const senderOf = ({ world }: SimulatedCloudRequest, { fromId }: BindMessage) =>
  world.accounts.find(({ id }) => id === fromId);

/** Answers an invitation: the user joins the company if he accepts, and the sender gets a message. */
const answerInvitation = (request: SimulatedCloudRequest, message: BindMessage, isAccepted: boolean) => {
  const { world, account } = request;
  const { sendTeamName } = JSON.parse(message.msgContent);
  // The team's id decides if the message has one; only otherwise is the company sought by the name
  // in the content.
  const company = companiesOf(world).find(({ id, teamName }) =>
    message.teamId ? id === message.teamId : teamName === sendTeamName,
  );
  if (isAccepted) joinCompany(world, account, company);
  const sender = senderOf(request, message);
  // The sender hears of a rejection as well as of an acceptance.
  if (sender) sendBinding(request, sender, isAccepted ? 'BindMemberAccept' : 'BindMemberReject', 'Binded');
};

/** Answers a request to join: if accepted, the sender joins the user's company. */
const answerApplicant = (request: SimulatedCloudRequest, message: BindMessage, isAccepted: boolean) => {
  const { world, account } = request;
  const sender = senderOf(request, message);
  // Takes the first company that has the user as a member, whatever his role there.
  const company = companiesOf(world).find(({ members }) => members.some(({ accountId }) => accountId === account.id));
  if (isAccepted && sender) joinCompany(world, sender, company);
};

const addAnswerRoute = (
  path: string,
  msgType: string,
  onAnswer?: (request: SimulatedCloudRequest, message: BindMessage, isAccepted: boolean) => void,
) =>
  route('POST', path, (request) => {
    const message = demandMessage(request);
    if (message.msgType !== msgType) throw new Refusal(4000, 'Another kind of request');
    if (message.bindStatus !== 'Init') throw new Refusal(7003, 'The request is no longer open');
    // Anything but the text 'true' counts as a rejection, including a missing parameter.
    const isAccepted = request.query.accept === 'true';
    // Must come before the status is changed: if the effect refuses, the message remains 'Init'
    // and can be answered again.
    onAnswer?.(request, message, isAccepted);
    Object.assign(message, { bindStatus: isAccepted ? 'Binded' : 'Reject', haveRead: 'True' });
    return {};
  });

/** Answers a customer: if accepted, the user becomes the sender's service provider. */
const answerCustomer = (request: SimulatedCloudRequest, message: BindMessage, isAccepted: boolean) => {
  const sender = senderOf(request, message);
  // An account has one provider, so accepting replaces an earlier one.
  if (isAccepted && sender) sender.documents.providerId = request.account.id;
};

/** Answers a company: if accepted, it becomes a service provider. */
const answerCompany = (request: SimulatedCloudRequest, message: BindMessage, isAccepted: boolean) => {
  const sender = senderOf(request, message);
  const company = sender && companyOf(request.world, sender);
  // `||` also turns an empty level into 'Two'. If the sender has no company, nothing is changed
  // here, but the message is still closed.
  if (isAccepted && company)
    Object.assign(company, { teamType: 'Provider', providerLevel: request.query.level || 'Two' });
};

addAnswerRoute('/bind/provider/verify', 'RequestBind', answerCustomer);
addAnswerRoute('/bind/team/verify', 'BindTeamRequest', answerApplicant);
addAnswerRoute('/bind/auth/verify', 'AuthProviderRequest', answerCompany);
addAnswerRoute('/market/request/verify', 'BindMemberRequest', answerInvitation);
// Unlike the route above, this one has no default level: an acceptance must name 'One' or 'Two',
// while a rejection needs none. The refusal is thrown before the message is closed, so the user
// can answer again with a level.
addAnswerRoute('/bind/auth/verify/intl', 'AuthProviderRequest', (request, message, isAccepted) => {
  if (isAccepted && !/^(One|Two)$/.test(request.query.level ?? '')) throw new Refusal(4000, 'Which level?');
  answerCompany(request, message, isAccepted);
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
  // From then on the list of modules reports 0 unread instead of 1 for this account.
  account.documents.demoBoxRead = true;
  return {};
});
