import { type CloudAsk, Refusal, route } from '../routes';

/** Somebody follows the invitation by then. */
const ACCEPTED = 15000;

const roomsOf = ({ world }: CloudAsk): Record<string, string> => {
  world.documents.videos ??= {};
  return world.documents.videos;
};

route('POST', '/ovraapp/video/create', (ask) => {
  const rooms = roomsOf(ask);
  const id = `${ask.world.nextId()}`;
  rooms[id] = 'WAITING';
  ask.world.clock.after(ACCEPTED, () => {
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
