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

const learning: PlainRoute[] = ['Services', 'MoreLearn'];

/** Where editions without a page of their own for it have what comes nearest. */
const instead: Partial<Record<string, PlainRoute[]>> = {
  Create: ['Project'],
  Discovery: ['Services'],
  Scheme: ['Services'],
  Search: ['Services'],
  Feedback: ['Suggestion'],
  GatewayGuidePre: learning,
  VideoList: learning,
  FacebookList: learning,
  LearningTask: learning,
};

/** What a message may open: the first of these screens that the edition has. */
export const screensFor = (pageName: string): string[] => [
  // A message doesn't say which network's notices it means, and none may be open.
  pageName === 'ExampleNoticeCenter' ? 'DiagnosisInfoListAll' : pageName,
  ...(instead[pageName] ?? []),
];
