import type { RouteName, Routes } from '#/core/navigation';

/** Screens that open without parameters. */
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

/** The screens that a message or a page of the cloud may open. `true`: they need a login. */
export const plainScreens = new Map<unknown, boolean>([
  ...forEveryone.map((name) => [name, false] as const),
  ...forUsers.map((name) => [name, true] as const),
]);

const learning: PlainRoute[] = ['Services', 'MoreLearn'];

/** The nearest pages, for editions that lack the one in the message. */
const replacements: Partial<Record<string, PlainRoute[]>> = {
  Create: ['Project'],
  Discovery: ['Services'],
  Scheme: ['Services'],
  MakeSchemes: ['Services'],
  Search: ['Services'],
  Feedback: ['Suggestion'],
  GatewayGuidePre: learning,
  VideoList: learning,
  FacebookList: learning,
  LearningTask: learning,
};

/** Returns the screens for a message. The first one that the edition has is opened. */
export const screensFor = (pageName: string): string[] => [
  // A message doesn't say which network's notices it means, and none may be open.
  pageName === 'ExampleNoticeCenter' ? 'DiagnosisInfoListAll' : pageName,
  ...(replacements[pageName] ?? []),
];
