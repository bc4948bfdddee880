/*
 * Keeps uploaded materials in one list in the world's documents and serves their pictures by id. A
 * material is found either by its id or by its tag and type, a pair that `addMaterial` accepts
 * only once. Replies that show a material pass through `shownMaterialOf`, which puts an address in
 * place of the picture's bytes.
 */
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, World } from '../world';

// Pictures and texts that users upload. Each has a tag and a type.

type Material = Doc & { id: number; data?: Buffer };

const materialsIn = (world: World): Material[] => {
  // Returns the stored list itself, so that a `push` to it lasts.
  world.documents.materials ??= [];
  return world.documents.materials;
};

/**
 * A PNG file has these letters in its second to fourth bytes. Everything else is reported as JPEG.
 */
const mimeTypeOf = (data: Buffer) => (data.subarray(1, 4).toString() === 'PNG' ? 'image/png' : 'image/jpeg');

export const findMaterial = (world: World, tag: unknown, kind: unknown): Material | undefined =>
  materialsIn(world).find(({ materialTag, materialType }) => materialTag === `${tag}` && materialType === `${kind}`);

/**
 * The address is given only while there is a picture, so it disappears once the source is deleted.
 */
const shownMaterialOf = ({ origin }: SimulatedCloudRequest, { data, ...material }: Material): Doc => ({
  ...material,
  ...(data && { materialUrl: `${origin}/cloud4/market/material/${material.id}` }),
});

const demandMaterial = ({ world }: SimulatedCloudRequest, id: unknown): Material => {
  const foundMaterial = materialsIn(world).find((otherMaterial) => `${otherMaterial.id}` === `${id}`);
  if (!foundMaterial) throw new Refusal(404, 'There is no such material');
  return foundMaterial;
};

const addMaterial = (request: SimulatedCloudRequest, info: Doc, data?: Buffer) => {
  const { world } = request;
  if (findMaterial(world, info.materialTag, info.materialType)) {
    throw new Refusal(400, 'This material is there already');
  }
  // The id comes after the spread, so an id in `info` can't replace the new one.
  const material = { ...info, id: world.nextId(), data };
  materialsIn(world).push(material);
  return { data: shownMaterialOf(request, material) };
};

route('GET', '/market/qr', (request) => {
  const foundMaterial = findMaterial(request.world, request.query.materialTag, request.query.materialType);
  return foundMaterial ? { data: shownMaterialOf(request, foundMaterial) } : {};
});

route('POST', '/market/qr/add', (request) => addMaterial(request, request.body));

route('POST', '/market/qr/upload', (request) => {
  const { file, info } = request.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  // The details come as JSON text beside the file; without them the material has neither tag nor
  // type.
  return addMaterial(request, JSON.parse(info ?? '{}'), file.data);
});

route('POST', '/market/qr/picture', (request) => {
  const { file, materialId } = request.body;
  if (!file?.data) throw new Refusal(400, 'no picture');
  // `Object.assign` changes the stored material and returns it, so the new picture keeps the old
  // id and address.
  return { data: shownMaterialOf(request, Object.assign(demandMaterial(request, materialId), { data: file.data })) };
});

route('POST', '/market/qr/update', (request) => {
  // The id only selects the material and is kept out of the changes. Fields that aren't sent stay
  // as they are.
  const { id, ...fields } = request.body;
  Object.assign(demandMaterial(request, id), fields);
  return {};
});

route('POST', '/market/qr/source/delete', (request) => {
  // Removes just the picture; the material stays in the list, and its picture's address answers
  // with 404.
  demandMaterial(request, request.query.id).data = undefined;
  return {};
});

route('POST', '/market/qr/delete', (request) => {
  const deletedMaterial = demandMaterial(request, request.query.id);
  // Puts a new list in place of the old one, so an array obtained earlier still holds the deleted
  // material.
  request.world.documents.materials = materialsIn(request.world).filter(
    (otherMaterial) => otherMaterial !== deletedMaterial,
  );
  return {};
});

route(
  'GET',
  '/market/material/:id',
  ({ world, params }) => {
    // Reads the raw bytes, so the answer needs its own content type instead of JSON.
    const data = materialsIn(world).find(({ id }) => `${id}` === params.id)?.data;
    return data ? new Answer(data, 200, { 'content-type': mimeTypeOf(data) }) : new Answer('', 404);
  },
  { open: true },
);
