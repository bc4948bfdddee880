import { I18n } from '#/core/text/I18n';
import type { Drawing } from '../picture/drawing';
import { getImage } from '../picture/getImage';

/** How a network shows the scene that it was set up for. */
export type SceneStyle = {
  sceneName: string;
  sourceImg: Drawing;
  guideText: string;
  guideTextColor: string;
  tipDialogImg: Drawing;
  sceneNameYw: string;
  sceneBgColor: string;
};

/** Name, picture, guide, the guide's colour, tip picture, business caption, background. */
type SceneRow = [string, number, string, string, number, string, string];

const PALE_GREEN = 'rgba(34,96,95,0.05)';

const rows = new Map<string, SceneRow>([
  ['hotel', ['hotlePrjStatus', 1, 'hotelGoodNet', '#7E4A06', 2, 'hotelBusiness', '#FCFAF6']],
  ['office', ['officePrjStatus', 2, 'officeGoodNameNet', '#0D5050', 1, 'officeBusiness', PALE_GREEN]],
  ['customize', ['projectStatus', 3, 'vlanClick2Config', '#0166FF', 3, 'customBusiness', PALE_GREEN]],
  ['home', ['homePrjStatus', 4, 'homeGoodNet', '#B3764D', 3, 'homeBusiness', PALE_GREEN]],
  ['estate', ['estatePrjStatus', 1, 'hotelGoodNet', '#7E4A06', 2, 'hotelBusiness', '#FCFAF6']],
]);
const general: SceneRow = ['projectStatus', 0, '', '', 3, 'commonPrjBusiness', '#F7FAFE'];

/**
 * Returns the name, pictures and colours for a kind of place, such as a hotel, or general ones if the kind is unknown.
 */
export const _initSceneName = (sceneKey?: string | null): SceneStyle => {
  const [name, picture, guide, guideTextColor, tip, caption, sceneBgColor] = rows.get(sceneKey ?? '') ?? general;
  return {
    sceneName: I18n.t(`utils.${name}`),
    sourceImg: getImage(`NetInfoDetail3_project_scenes${picture}`),
    guideText: guide && I18n.t(`utils.${guide}`),
    guideTextColor,
    tipDialogImg: getImage(`NetInfoDetail3_tipDialog${tip}`),
    sceneNameYw: I18n.t(`utils.${caption}`),
    sceneBgColor,
  };
};
