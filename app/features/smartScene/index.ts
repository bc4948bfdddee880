export { NetSceneSmart } from './area/NetSceneSmart';
export { removeWifi } from './area/saveWifi';
export { visitorWifi } from './area/visitorWifi';
export { SmartViewPrePare } from './introduction/SmartViewPrePare';
export { SurveyInvitation } from './introduction/SurveyInvitation';
export { useIntroduction } from './introduction/useIntroduction';
