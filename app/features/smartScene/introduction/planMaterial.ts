import { randomNum } from '#/core/helpers/data';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { filmAddress, getMaterialQuery, type Material } from '#/services/cloud/publishedContent';

const INTRODUCTION = 'smartSceneIntro';
const FILM = 'smartSceneVideo';

export type Film = { title: string; picUrl: string; videoUrl: string };

/** The cloud's texts, pictures and films about a programme. */
export type PlanMaterial = {
  desc?: string;
  picUrl?: string;
  /** Examples of networks that use it, each with its page. */
  caseList?: { desc: string; url: string }[] | null;
  videoList: Film[];
};

/** Returns which introduction of a programme to show. It is chosen once at random, and then stays. */
const planOf = (key: string): number => {
  const plans = (store.getState().app.commonABTest ?? {}) as Record<string, number>;
  const earlierPlan = plans[key];
  if (earlierPlan) return earlierPlan;
  const newPlan = randomNum(1, 2);
  store.dispatch(appActions.setCommonABTest({ ...plans, [key]: newPlan }));
  return newPlan;
};

const readMaterials = async (type: string, key: string, limit: number): Promise<Material[]> => {
  const { code, results } = await getMaterialQuery([type], { limit, offset: 0 });
  if (code !== 0) return [];
  return (results ?? []).filter((row) => row.type === type && row.route === key && row.details);
};

const filmOf = (film: Material): Film => ({
  title: film.title,
  picUrl: film.details.picUrl,
  videoUrl: filmAddress(film),
});

/** Returns which of two introductions to show, and its material. Both are undefined if the cloud has no material. */
export const readPlan = async (key: string): Promise<{ plan?: number; material?: PlanMaterial }> => {
  const introductions = await readMaterials(INTRODUCTION, key, 100);
  if (!introductions.length) return {};
  const plan = planOf(key);
  const introduction = introductions.find(({ details }) => Number(details.plan) === plan);
  if (!introduction) return { plan };
  const films = (await readMaterials(FILM, key, 1000)).filter(({ details }) => details.picUrl);
  return { plan, material: { ...introduction.details, videoList: films.map(filmOf) } };
};
