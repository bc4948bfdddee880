import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { RatedPlan, SurveyQuestion } from './survey';

declare module '#/core/navigation' {
  interface Routes {
    /** `surveyQs`: replaces the usual questions. `closeModal`: called when the user leaves after answering. */
    ScenePlanSurvey:
      | { network?: NetworkRecord; scenePlanInfo?: RatedPlan; surveyQs?: SurveyQuestion[]; closeModal?: () => void }
      | undefined;
    /** `lookType`: the kind of film. `scheme`: the name of its programme. */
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
