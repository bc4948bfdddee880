import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { nimboKeyMapSceneTypeName } from '#/core/helpers/sceneType';
import { I18n } from '#/core/text/I18n';
import { allSceneList } from '../sceneTables';

/** How a scene is shown. Pictures go by their names. */
type SceneDisplay = {
  /** The cloud's scene type. */
  key: string;
  readonly name: string;
  sceneNameYw?: string;
  guideTextColor?: string;
  sceneBgColor?: string;
  sourceIcon?: string;
  sourceImg?: string;
  /** On the card by which the scene is chosen. */
  sceneImg: string;
  alias?: string;
};

const icons: Record<string, string> = {
  COMMON: 'tongyong1',
  HOTEL: 'hotel',
  VILLA: 'home',
  SMB: 'office',
  STORE: 'shangyemendian',
  SUPERMARKET: 'shangyezongheti',
  CHAIN: 'shangyezongheti',
  EDU: 'zhongxiaojiaoyu',
  APARTMENT: 'dalou',
  DEWELLING: 'jiayong',
  MONITOR: 'jiankong',
};

const display = (key: string): SceneDisplay => ({
  key,
  get name() {
    return nimboKeyMapSceneTypeName(key);
  },
  sourceIcon: icons[key],
  sourceImg: `scene_${key}`,
  sceneImg: `scene_${key}`,
});

/** By the cloud's scene type. */
export const sceneKeyList: Record<string, SceneDisplay> = Object.fromEntries(
  allSceneList.map(({ nimboKey }) => [nimboKey, display(nimboKey)]),
);

const unknownScene = {
  sceneName: '',
  sourceIcon: '',
  guideTextColor: '',
  sceneNameYw: '',
  sceneBgColor: '',
  sourceImg: null,
  alias: '',
};

/**
 * Returns the name, picture and colours for a kind of place, such as a hotel. For an unknown one, everything is empty.
 */
export const _initSmartSceneName = (sceneKey?: string) => {
  const row = Object.values(sceneKeyList).find(({ key }) => key === sceneKey);
  if (!row) return unknownScene;
  const sceneName = row.name || I18n.t('domain.commonScence');
  return {
    sceneName,
    sourceIcon: row.sourceIcon || '',
    guideTextColor: row.guideTextColor || Colors.primary6,
    sceneNameYw: Constant.isIntlVersion()
      ? I18n.t('projectV2.projectStatus')
      : row.sceneNameYw || I18n.t('utils.projectStatus', { scene: sceneName }),
    sceneBgColor: row.sceneBgColor || Colors.primary01,
    sourceImg: row.sourceImg || 'NetInfoDetail3_project_scenes0',
    alias: row.alias || '',
  };
};
