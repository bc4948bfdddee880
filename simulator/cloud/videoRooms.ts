import { type CloudAsk, Refusal, route } from '../routes';

const ACCEPT_DELAY_MS = 15000;

const roomsOf = ({ world }: CloudAsk): Record<string, string> => {
  world.documents.videos ??= {};
  return world.documents.videos;
};

route('POST', '/ovraapp/video/create', (ask) => {
  const rooms = roomsOf(ask);
  const id = `${ask.world.nextId()}`;
  rooms[id] = 'WAITING';
  ask.world.clock.after(ACCEPT_DELAY_MS, () => {
    if (rooms[id] === 'WAITING') rooms[id] = 'ACCEPT';
  });
  return { id };
});

route('GET', '/ovraapp/video/:videoId', (ask) => {
  const status = roomsOf(ask)[`${ask.params.videoId}`];
  if (!status) throw new Refusal(5, 'The room does not exist');
  return { status };
});

route('POST', '/ovraapp/video/:videoId/status', (ask) => {
  roomsOf(ask)[`${ask.params.videoId}`] = `${ask.body.status}`;
  return {};
});
