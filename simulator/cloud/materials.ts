import { Answer, type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

// Pictures that users hand to the cloud.

type Kept = Doc & { id: number; type: string; data: Buffer };

const keptIn = ({ world }: CloudAsk): Kept[] => {
  world.documents.materials ??= [];
  return world.documents.materials;
};

route('POST', '/market/qr/upload', (ask) => {
  const { file, info } = ask.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  const kept = keptIn(ask);
  const id = kept.length + 1;
  kept.push({ ...JSON.parse(info ?? '{}'), id, type: file.type ?? 'image/jpeg', data: file.data, by: ask.account.id });
  return { data: { id, materialUrl: `${ask.origin}/cloud4/market/material/${id}` } };
});

route(
  'GET',
  '/market/material/:id',
  (ask) => {
    const found = keptIn(ask).find(({ id }) => `${id}` === ask.params.id);
    return found ? new Answer(found.data, 200, { 'content-type': found.type }) : new Answer('', 404);
  },
  { open: true },
);
