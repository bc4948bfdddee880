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

/** Sets the survey that the next prompt asks. */
export const setLastestNpsSurvey = ({ npsId, npsTitle }: SurveyEntry) =>
  store.dispatch(appActions.setLasterNpsSurvey({ npsId, npsTitle }));
