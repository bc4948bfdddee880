/*
 * Checks for which tab, login and list the header shows its banner, by looking for the banner's
 * title.
 */
import { render, screen } from '@testing-library/react-native';
import { HomeTabHeader } from './HomeTabHeader';

const auth = { account: 'a' };
const network = {};

test.each([
  { moduleKey: 'Project', dataList: [], invites: true },
  { moduleKey: 'Project', dataList: [network], invites: false },
  { moduleKey: 'Project', dataList: [], nimboAuth: auth, invites: false },
  { moduleKey: 'UserCenter', invites: true },
  { moduleKey: 'VelaService', nimboAuth: auth, invites: true },
  { moduleKey: 'VelaService', nimboAuth: auth, isRealCode: true, invites: false },
] as const)('$moduleKey invites to try it: $invites', ({ invites, dataList, ...tab }) => {
  // `as const` makes the lists read-only, which the prop's type refuses, so a copy is passed; a
  // missing list stays undefined.
  render(<HomeTabHeader {...tab} dataList={dataList && [...dataList]} title="Look around" />);
  expect(!!screen.queryByText('Look around')).toBe(invites);
});
