export { NetSceneSmart } from './area/NetSceneSmart';
export { removeWifi } from './area/saveWifi';
export { visitorWifi } from './area/visitorWifi';
export { SmartViewPrePare } from './introduction/SmartViewPrePare';
export { useIntroduction } from './introduction/useIntroduction';
