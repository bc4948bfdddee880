import type { RouteName, Routes } from '#/core/navigation';

/** Screens that need to know nothing when they open. */
type PlainRoute = { [Name in RouteName]: undefined extends Routes[Name] ? Name : never }[RouteName];

const forEveryone: PlainRoute[] = [
  'Project',
  'Discovery',
  'Create',
  'Scheme',
  'UserCenter',
  'Search',
  'Update',
  'About',
  'Suggestion',
  'Feedback',
  'Faq',
  'FaqDevice',
  'ShareApp',
  'Banner',
  'ProductIntroduction',
  'PoeCalculator',
  'GatewayGuidePre',
  'Knowledge',
  'TeachingVideo',
  'GuideVideo',
  'VideoList',
  'FacebookList',
  'LearningTask',
  'MoreLearn',
  'SellPoint',
  'ProjectExperience',
  'SpeedTestIndex',
];

const forUsers: PlainRoute[] = [
  'MsgLargeClassList',
  'DiagnosisInfoListAll',
  'ExampleNoticeCenter',
  'UserBind',
  'SystemNotice',
  'Invitation',
  'GreadSet',
  'thirdAccountBind',
];

/** The screens to which a push message may lead. `true`: only who has signed in finds something there. */
export const pages = new Map<unknown, boolean>([
  ...forEveryone.map((name) => [name, false] as const),
  ...forUsers.map((name) => [name, true] as const),
]);
