import { paged } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

const kinds = [
  { id: 'SCORE', desc: 'Points' },
  { id: 'SYSTEM', desc: 'System' },
  { id: 'NETWORK', desc: 'Networks' },
];

const messagesOf = ({ world, account }: CloudAsk): Doc[] => {
  const hour = 3600000;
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

const unread = (list: Doc[]) => list.filter(({ read }) => !read).length;

route('GET', '/appMsg/unreadnum', (ask) => ({ totalNum: unread(messagesOf(ask)) }));

route('GET', '/appMsg/modulelist', (ask) => ({
  data: kinds.map(({ id, desc }) => {
    const own = messagesOf(ask).filter(({ type }) => type === id);
    return { id, desc, content: own.at(-1)?.title ?? '', unReadNum: unread(own), readNum: own.length - unread(own) };
  }),
}));

route('GET', '/appMsg/module/infolist', (ask) => {
  const own = messagesOf(ask)
    .filter(({ type }) => type === ask.query.messageType)
    .reverse();
  return { data: paged(own, ask.query), totalNum: own.length };
});

route('POST', '/appMsg/message/flag', (ask) => {
  for (const message of messagesOf(ask)) if (message.type === ask.query.messageType) message.read = true;
  return {};
});
route('POST', '/appMsg/message/flag/:id', (ask) => {
  const message = messagesOf(ask).find(({ id }) => `${id}` === ask.params.id);
  if (!message) throw new Refusal(5, 'The message does not exist');
  message.read = true;
  return {};
});
