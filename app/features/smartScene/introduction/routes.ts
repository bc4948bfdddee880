import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { RatedPlan, SurveyQuestion } from './survey';

declare module '#/core/navigation' {
  interface Routes {
    /** `surveyQs`: other questions than the usual ones. `closeModal`: runs when the user leaves after his answers. */
    ScenePlanSurvey:
      | { network?: NetworkRecord; scenePlanInfo?: RatedPlan; surveyQs?: SurveyQuestion[]; closeModal?: () => void }
      | undefined;
    /** `lookType` and `scheme` say what is shown, and of which programme. */
    SmartSceneVideo: {
      network: NetworkRecord;
      source: { uri: string };
      videoTitle?: string;
      lookType?: string;
      scheme?: string;
    };
  }
}

export const introductionRoutes = {
  default: {
    default: {
      ScenePlanSurvey: { screen: lazyScreen(() => import('./ScenePlanSurvey')) },
      SmartSceneVideo: { screen: lazyScreen(() => import('./SmartSceneVideo')) },
    },
  },
} satisfies ModuleScreenMap;
