import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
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

const shown = ({ origin }: SimulatedCloudRequest, { data, ...material }: Kept): Doc => ({
  ...material,
  ...(data && { materialUrl: `${origin}/cloud4/market/material/${material.id}` }),
});

const withId = ({ world }: SimulatedCloudRequest, id: unknown): Kept => {
  const found = keptIn(world).find((one) => `${one.id}` === `${id}`);
  if (!found) throw new Refusal(404, 'There is no such material');
  return found;
};

const add = (request: SimulatedCloudRequest, info: Doc, data?: Buffer) => {
  const { world } = request;
  if (materialOf(world, info.materialTag, info.materialType)) {
    throw new Refusal(400, 'This material is there already');
  }
  const material = { ...info, id: world.nextId(), data };
  keptIn(world).push(material);
  return { data: shown(request, material) };
};

route('GET', '/market/qr', (request) => {
  const found = materialOf(request.world, request.query.materialTag, request.query.materialType);
  return found ? { data: shown(request, found) } : {};
});

route('POST', '/market/qr/add', (request) => add(request, request.body));

route('POST', '/market/qr/upload', (request) => {
  const { file, info } = request.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  return add(request, JSON.parse(info ?? '{}'), file.data);
});

route('POST', '/market/qr/picture', (request) => {
  const { file, materialId } = request.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  return { data: shown(request, Object.assign(withId(request, materialId), { data: file.data })) };
});

route('POST', '/market/qr/update', (request) => {
  const { id, ...fields } = request.body;
  Object.assign(withId(request, id), fields);
  return {};
});

route('POST', '/market/qr/source/delete', (request) => {
  withId(request, request.query.id).data = undefined;
  return {};
});

route('POST', '/market/qr/delete', (request) => {
  const gone = withId(request, request.query.id);
  request.world.documents.materials = keptIn(request.world).filter((one) => one !== gone);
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
