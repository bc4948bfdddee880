import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { signIn } from '#/model/signIn.fixture';
import { gethomeData } from '#/services/cloud/homeContent';
import { useSimulator } from '#/testing/simulator';
import { getProviderMember, getTeamMemberSelf } from './membership';

useSimulator();

const read = () => Promise.all([getProviderMember(), getTeamMemberSelf()]);
const kept = () => store.getState().userCenter;

test('an answer that comes after the user has signed out is not kept for the next user', async () => {
  await signIn();
  await gethomeData();
  await read();
  expect(kept()).toMatchObject({
    provideMember: { memberCount: 4 },
    teamMembers: { teamMember: { teamRole: 'Owner' } },
  });

  const late = read();
  store.dispatch(appActions.clearAccount());
  store.dispatch(appActions.clearAccountUserCenter());
  await late;
  expect(kept()).toMatchObject({ provideMember: null, teamMembers: null });
});
