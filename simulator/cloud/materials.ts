import { Answer, type CloudAsk, Refusal, route } from '../routes';
import type { Doc, World } from '../world';

// Pictures and texts that users upload. Each has a tag and a type.

type Kept = Doc & { id: number; data?: Buffer };

const keptIn = (world: World): Kept[] => {
  world.documents.materials ??= [];
  return world.documents.materials;
};

const mimeTypeOf = (data: Buffer) => (data.subarray(1, 4).toString() === 'PNG' ? 'image/png' : 'image/jpeg');

export const materialOf = (world: World, tag: unknown, kind: unknown): Kept | undefined =>
  keptIn(world).find(({ materialTag, materialType }) => materialTag === `${tag}` && materialType === `${kind}`);

const shown = ({ origin }: CloudAsk, { data, ...material }: Kept): Doc => ({
  ...material,
  ...(data && { materialUrl: `${origin}/cloud4/market/material/${material.id}` }),
});

const withId = ({ world }: CloudAsk, id: unknown): Kept => {
  const found = keptIn(world).find((one) => `${one.id}` === `${id}`);
  if (!found) throw new Refusal(404, 'There is no such material');
  return found;
};

const add = (ask: CloudAsk, info: Doc, data?: Buffer) => {
  const { world } = ask;
  if (materialOf(world, info.materialTag, info.materialType)) {
    throw new Refusal(400, 'This material is there already');
  }
  const material = { ...info, id: world.nextId(), data };
  keptIn(world).push(material);
  return { data: shown(ask, material) };
};

route('GET', '/market/qr', (ask) => {
  const found = materialOf(ask.world, ask.query.materialTag, ask.query.materialType);
  return found ? { data: shown(ask, found) } : {};
});

route('POST', '/market/qr/add', (ask) => add(ask, ask.body));

route('POST', '/market/qr/upload', (ask) => {
  const { file, info } = ask.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  return add(ask, JSON.parse(info ?? '{}'), file.data);
});

route('POST', '/market/qr/picture', (ask) => {
  const { file, materialId } = ask.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  return { data: shown(ask, Object.assign(withId(ask, materialId), { data: file.data })) };
});

route('POST', '/market/qr/update', (ask) => {
  const { id, ...fields } = ask.body;
  Object.assign(withId(ask, id), fields);
  return {};
});

route('POST', '/market/qr/source/delete', (ask) => {
  withId(ask, ask.query.id).data = undefined;
  return {};
});

route('POST', '/market/qr/delete', (ask) => {
  const gone = withId(ask, ask.query.id);
  ask.world.documents.materials = keptIn(ask.world).filter((one) => one !== gone);
  return {};
});

route(
  'GET',
  '/market/material/:id',
  ({ world, params }) => {
    const data = keptIn(world).find(({ id }) => `${id}` === params.id)?.data;
    return data ? new Answer(data, 200, { 'content-type': mimeTypeOf(data) }) : new Answer('', 404);
  },
  { open: true },
);
