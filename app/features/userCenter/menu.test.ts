import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';
import { configure, type Edition } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { liveView } from '#/platform/liveView';
import { menuOf, menuOfIntl, type UserCenterMenuEntry } from './menu';
import { runMenuEntry } from './menuActions';

/** The screen that each entry opens, in a version that has them all. */
const leads: Partial<Record<Edition, Record<string, string>>> = {
  default: {
    thirdAccountBind: 'thirdAccountBind',
    serviceProvider: 'serviceProvider',
    remoteCreateNet: 'PrePareNetTunnel',
    remotePush: 'RemotePushGuide',
    downExperience: 'ExperienceversionMgr',
    repairDevice: 'OvraViewCommon',
    commonProblem: 'Faq',
    feedback: 'Suggestion',
    share: 'ShareApp',
    updateIsGood: 'Update',
    updateBetaIsBest: 'Update',
    aboutus: 'About',
    set: 'GreadSet',
  },
  intl: {
    joinTeam: 'JoinCompany',
    bom: 'MakeSchemes',
    attendance: 'CheckQRCode',
    PoECalculator: 'PoeCalculator',
    vu: 'GatewayGuidePre',
    feedback: 'Feedback',
    update: 'Update',
    about: 'About',
    set: 'GreadSet',
  },
};

let routeNames: string[] = [];
const opened: string[] = [];
beforeAll(() => {
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  jest.spyOn(navigationRef, 'getRootState').mockImplementation(() => ({ routeNames, routes: [] }) as never);
  jest.spyOn(navigationRef, 'dispatch').mockImplementation((action) => {
    opened.push((action as { payload: { name: string } }).payload.name);
  });
});

const results = (entries: UserCenterMenuEntry[]) =>
  Object.fromEntries(
    entries.map((entry) => {
      opened.length = 0;
      for (const { id } of overlays.list()) overlays.close(id);
      runMenuEntry(entry);
      return [entry.key, opened[0] ?? (overlays.list().length ? 'says something' : 'dead')];
    }),
  );

test.each(['default', 'intl'] as const)('edition %s: each entry leads on', (edition) => {
  configure({ edition });
  store.dispatch(appActions.setNimboAuth({ account: '19900000001', userFlag: 'u1', key: 'k' }));
  const all = (edition === 'intl' ? menuOfIntl(false) : menuOf(true)).flat();
  const expected = leads[edition] ?? {};
  const entries = all.filter(({ key }) => key in expected);
  expect(entries.map(({ key }) => key).sort()).toEqual(Object.keys(expected).sort());

  routeNames = Object.values(expected);
  expect(results(entries)).toEqual(expected);
});

test('users without a company can join one, and signed-in users can choose a provider', () => {
  const keys = (hasRole: boolean) => menuOfIntl(hasRole).flatMap((menu) => menu.map(({ key }) => key));
  expect([keys(false)[0], keys(true).includes('joinTeam')]).toEqual(['joinTeam', false]);

  configure({ edition: 'default' });
  routeNames = ['serviceProvider'];
  const provider = menuOf(false)
    .flat()
    .filter(({ key }) => key === 'serviceProvider');
  store.dispatch(appActions.clearAccount());
  expect(results(provider)).toEqual({ serviceProvider: 'says something' });
});

test('a build that cannot show live video offers none', () => {
  jest.spyOn(liveView, 'isBuiltIn').mockReturnValueOnce(false);
  expect(menuOf(false).flatMap((menu) => menu.filter(({ key }) => key === 'remotePush'))).toEqual([]);
});
