import { store } from '#/core/store/store';
import { NpsSurvey, setLastestNpsSurvey } from './npsSurvey';

// Nothing uses these today.

export const setDefaultNpsSurvey = () => setLastestNpsSurvey(NpsSurvey.nothing);

export const getLastestNpsSurvey = () => {
  const { npsId, npsTitle } = store.getState().app;
  if (typeof npsId !== 'string' || npsId === NpsSurvey.nothing.npsId) return { success: false as const };
  return { success: true as const, npsId, npsTitle };
};

const onDetailPage: string[] = [NpsSurvey.scene, NpsSurvey.netOptimize, NpsSurvey.netCheck].map(({ npsId }) => npsId);

/** Whether the survey belongs on a network's page. */
export const isNetworkDetailSurvey = (npsId: string) => onDetailPage.includes(npsId);
