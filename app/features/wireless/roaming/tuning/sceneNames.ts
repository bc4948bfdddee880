import { allSceneList } from '#/model/scene/sceneTables';

/** The kinds of places by their keys, in the present language. */
export const sceneNames = (): Record<string, string> =>
  Object.fromEntries(allSceneList.map(({ key, name }) => [key, name]));
