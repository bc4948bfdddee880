import { handOver } from '#/features/netShare/handOver';
import { changeRight, endShare, type Partner } from '#/features/netShare/managers';
import { makeShareCode } from '#/features/netShare/useInvitation';
import { acceptRequest } from '#/features/notices/centre/answerRequest';
import type { BindMessage } from '#/features/notices/centre/bindMessage';
import { deleteInCloud, type InCloud, unfollow } from '#/features/projectHome/projects/projectActions';
import { acceptShare } from '#/model/share/acceptShare';
import { getBindMsgList } from '#/services/cloud/customerBind';
import type { Sim } from './Change';
import { testEveryCut } from './everyCut';
import { HOTEL, OFFICE, openNetwork } from './places';

const officeIn = ({ world }: Sim) => {
  const office = world.networks.find(({ lnid }) => lnid === OFFICE);
  if (!office) throw new Error('There is no office.');
  return office;
};

/** Opens the office, and shares it with a colleague. */
const openShared = async (sim: Sim) => {
  const guest = sim.world.accounts.find(({ email }) => email === 'colleague@example.com');
  const office = officeIn(sim);
  if (!guest) throw new Error('There is no colleague.');
  office.shares.push({ accountId: guest.id, privilege: 'WRITE', shareCode: '', since: 0 });
  const partner: Partner = { userId: guest.id, userName: guest.account, privilege: 'WRITE' };
  return [await openNetwork(sim, OFFICE), partner] as const;
};

testEveryCut({
  'a user is invited to a project': {
    open: async (sim) => {
      const network = await openNetwork(sim, HOTEL);
      return () => makeShareCode(network, 1, 'Lena');
    },
    // The code comes only with the answer. If that is lost, the user needs another code.
    harmless: /^All is done|^documents\.offers/,
  },
  'a project is handed over': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      const begun = {};
      return () => handOver(network, 'owner@example.com', begun);
    },
  },
  'a project that a colleague shares is accepted': {
    account: 'colleague@example.com',
    open: async (sim) => {
      const { groupId, name: networkName } = officeIn(sim);
      const shareCode = 'OFFICE22';
      sim.world.documents.offers = [{ code: shareCode, groupId, expiredAt: Number.MAX_SAFE_INTEGER }];
      return () => acceptShare({ shareCode, networkName });
    },
  },
  'an invitation is accepted': {
    account: 'owner@example.com',
    open: async () => {
      const [invitation] = (await getBindMsgList()).data as BindMessage[];
      return () => acceptRequest(invitation as BindMessage);
    },
  },
  'a partner may only look': {
    open: async (sim) => {
      const [network, partner] = await openShared(sim);
      return () => changeRight(network, partner, 'READ');
    },
  },
  'a partner is sent away': {
    open: async (sim) => {
      const [network, partner] = await openShared(sim);
      return () => endShare(network, partner);
    },
  },
  'a project is deleted': {
    open: async (sim) => {
      const network = await openNetwork(sim, OFFICE);
      return () => deleteInCloud(network as InCloud);
    },
  },
  "a colleague's project is given up": {
    open: async (sim) => {
      const network = await openNetwork(sim, 'oldtowncafe001');
      return () => unfollow(network);
    },
  },
});
