export { NetSceneSmart } from './area/NetSceneSmart';
export { isHalfMade, removeWifi } from './area/saveWifi';
export { visitorWifi } from './area/visitorWifi';
export { SmartViewPrePare } from './introduction/SmartViewPrePare';
export { useIntroduction } from './introduction/useIntroduction';
