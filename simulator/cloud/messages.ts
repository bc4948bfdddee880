/*
 * Keeps the user's messages of the simulated cloud and answers the application's requests for
 * them. The list lives in the account's documents, and messagesOf creates it at the first request,
 * whichever route that is. Counts are worked out afresh from the `read` flags, so a message marked
 * by one of the two POST routes is missing from the next unread number.
 */
import { pageOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';

const kinds = [
  { id: 'SCORE', desc: 'Points' },
  { id: 'SYSTEM', desc: 'System' },
  { id: 'NETWORK', desc: 'Networks' },
];

type Message = { id: number; type: string; title: string; content: string; read: boolean; createTime: number };

/** Returns the user's messages, oldest first. At the first request he has three. */
const messagesOf = ({ world, account }: SimulatedCloudRequest): Message[] => {
  const hour = 3600000;
  // Stored on the account, so `createTime` is fixed at the first request and the messages then age
  // with the clock.
  account.documents.messages ??= [
    {
      id: 1,
      type: 'NETWORK',
      title: 'A network was shared with you',
      content: 'You can now look after “Old Town Café”.',
      age: 70 * hour,
      read: true,
    },
    {
      id: 2,
      type: 'SYSTEM',
      title: 'New firmware',
      content: 'A new version is ready for three access points.',
      age: 20 * hour,
      read: false,
    },
    {
      id: 3,
      type: 'SCORE',
      title: '20 points',
      content: 'You received 20 points for a finished network.',
      age: 3 * hour,
      read: false,
    },
  ].map(({ age, ...message }) => ({ ...message, createTime: world.clock.now() - age }));
  return account.documents.messages;
};

const countUnread = (list: Message[]) => list.filter(({ read }) => !read).length;

route('GET', '/appMsg/unreadnum', (request) => ({ totalNum: countUnread(messagesOf(request)) }));

route('GET', '/appMsg/modulelist', (request) => ({
  data: kinds.map(({ id, desc }) => {
    // The oldest comes first, so at(-1) below is the newest message.
    const ownMessages = messagesOf(request).filter(({ type }) => type === id);
    return {
      id,
      desc,
      content: ownMessages.at(-1)?.title ?? '',
      unReadNum: countUnread(ownMessages),
      readNum: ownMessages.length - countUnread(ownMessages),
    };
  }),
}));

route('GET', '/appMsg/module/infolist', (request) => {
  // The filter makes a new array, so reverse puts the newest first without turning the stored list
  // round.
  const ownMessages = messagesOf(request)
    .filter(({ type }) => type === request.query.messageType)
    .reverse();
  return { data: pageOf(ownMessages, request.query), totalNum: ownMessages.length };
});

route('POST', '/appMsg/message/flag', (request) => {
  for (const message of messagesOf(request)) if (message.type === request.query.messageType) message.read = true;
  return {};
});
route('POST', '/appMsg/message/flag/:id', (request) => {
  // `params.id` is text and `id` a number, hence the template.
  const message = messagesOf(request).find(({ id }) => `${id}` === request.params.id);
  if (!message) throw new Refusal(5, 'The message does not exist');
  message.read = true;
  return {};
});
