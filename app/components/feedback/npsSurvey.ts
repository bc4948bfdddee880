import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';

type SurveyEntry = { npsId: string; npsTitle: string };

/** The surveys that a user can be asked to answer. */
export const NpsSurvey = {
  toolBox: { npsId: 'toolBox', npsTitle: '工具箱' },
  createNet: { npsId: 'createNet', npsTitle: '自组网' },
  kaijuNew: {
    npsId: 'kaijuNew',
    get npsTitle() {
      return I18n.t('components.configProcess');
    },
  },
  netOptimize: { npsId: 'netOptimize', npsTitle: '网优' },
  netCheck: { npsId: 'netCheck', npsTitle: '全网诊断' },
  scene: { npsId: 'scene', npsTitle: '场景化' },
  nothing: { npsId: 'nothing', npsTitle: '没东西' },
} satisfies Record<string, SurveyEntry>;

/** The next survey prompt asks this one. */
export const setLastestNpsSurvey = ({ npsId, npsTitle }: SurveyEntry) =>
  store.dispatch(appActions.setLasterNpsSurvey({ npsId, npsTitle }));

export const setDefaultNpsSurvey = () => setLastestNpsSurvey(NpsSurvey.nothing);

export const getLastestNpsSurvey = () => {
  const { npsId, npsTitle } = store.getState().app;
  if (typeof npsId !== 'string' || npsId === NpsSurvey.nothing.npsId) return { success: false as const };
  return { success: true as const, npsId, npsTitle };
};

const onDetailPage: string[] = [NpsSurvey.scene, NpsSurvey.netOptimize, NpsSurvey.netCheck].map((s) => s.npsId);

/** Whether the network detail page is the place to ask it. */
export const isNetworkDetailSurvey = (npsId: string) => onDetailPage.includes(npsId);
