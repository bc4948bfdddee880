/*
 * Lets the owner of a network share it by code, change or withdraw the rights of others, and hand
 * it over. An offer with its code waits in the world's documents until another account imports it,
 * which adds an entry to the network's `shares`. The routes for followed networks and rights then
 * read those shares, not the offers. Offers stay after an import, and the list of managers still
 * takes the alias names from them.
 */
import { countDevicesByType, NO_NETWORK, NO_RIGHT, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, Network } from '../world';

/**
 * `operation` 1 stands for reading, other values for writing. `expiredAt` is in milliseconds, and
 * `from` is the id of the account that made the offer.
 */
type Offer = { code: string; groupId: number; operation: number; expiredAt: number; aliasName: string; from: number };

/**
 * Returns the stored array itself, so what a caller pushes into it is kept.
 */
const offersIn = ({ world }: SimulatedCloudRequest): Offer[] => {
  world.documents.offers ??= [];
  return world.documents.offers;
};

/**
 * Ownership means membership in the network's tenant. A share is not enough here, even one with
 * the privilege WRITE.
 */
const demandOwnNetwork = (request: SimulatedCloudRequest, groupId: unknown): Network => {
  const network = networkOf(request, groupId);
  const tenant = request.world.tenants.find(({ id }) => id === network.tenantId);
  if (!tenant?.memberIds.includes(request.account.id))
    throw new Refusal(NO_RIGHT, 'Only the owner of a network may do this');
  return network;
};

/**
 * I, O, 0 and 1 are left out, as they are easily confused when a code is read out or typed.
 */
const CODE_CHARACTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

route('POST', '/service/api/network/cooperate/share', (request) => {
  const { groupId, operation = 3, expiredAt = 2147483647000, aliasName = '' } = request.body;
  demandOwnNetwork(request, groupId);
  const code = Array.from(
    { length: 8 },
    () => CODE_CHARACTERS[Math.floor(Math.random() * CODE_CHARACTERS.length)],
  ).join('');
  offersIn(request).push({ code, groupId, operation, expiredAt, aliasName, from: request.account.id });
  return { shareCode: code };
});

route('POST', '/service/api/network/cooperate/share/import', (request) => {
  const { world, account, query } = request;
  const offer = offersIn(request).find(({ code }) => code === `${query.shareCode ?? ''}`.trim());
  // Without an offer no network is found either, so the next check covers both an unknown code and
  // a network that is gone.
  const network = world.networks.find(({ groupId }) => groupId === offer?.groupId);
  if (!offer || !network) throw new Refusal(2051, 'The share code is not valid');
  // The end limits only the import. A share that was already made is not checked against it again.
  if (offer.expiredAt < world.clock.now()) throw new Refusal(2052, 'The share has ended');
  if (offer.from === account.id) throw new Refusal(2053, 'This is your own network');
  // Removing the former share first keeps one entry per account. A second code thus replaces the
  // right: after READ, a code for writing leaves only WRITE.
  network.shares = network.shares.filter(({ accountId }) => accountId !== account.id);
  const privilege = offer.operation === 1 ? 'READ' : 'WRITE';
  network.shares.push({ accountId: account.id, privilege, shareCode: offer.code, since: world.clock.now() });
  return { groupId: network.groupId };
});

const followedNetworksOf = ({ world, account }: SimulatedCloudRequest) =>
  world.networks.filter(({ shares }) => shares.some(({ accountId }) => accountId === account.id));

route('GET', '/service/api/network/cooperate/share/list', (request) => {
  // Counted once for all networks and looked up by `lnid` below. A network without an entry gets
  // an empty list.
  const counts = countDevicesByType(request.world);
  return {
    groups: followedNetworksOf(request).map((network) => ({
      groupId: network.groupId,
      lnid: network.lnid,
      groupName: network.name,
      lgid: network.lgid,
      tenantId: network.tenantId,
      tenantName: request.world.tenants.find(({ id }) => id === network.tenantId)?.name ?? '',
      timezone: network.timezone,
      businessType: network.businessType,
      createTime: network.createTime,
      netOptimizeType: network.sceneType,
      ...(network.demo ? { extendGroup: { type: 'DEMO' } } : {}),
      devTypeDetail: (counts.get(network.lnid) ?? []).map((row) => ({
        productType: row.type,
        onCount: row.onlineCount,
        offCount: row.totalCount - row.onlineCount,
        totalCount: row.totalCount,
      })),
    })),
  };
});

route('DELETE', '/service/api/network/cooperate/share/unfollow', (request) => {
  // Searching only the followed networks means that an account can end just its own share.
  const network = followedNetworksOf(request).find(({ groupId }) => `${groupId}` === request.query.group_id);
  if (!network) throw new Refusal(NO_NETWORK, 'The network is not shared with you');
  network.shares = network.shares.filter(({ accountId }) => accountId !== request.account.id);
  return {};
});

/** Moves the network to another account. The user may go on working on it. */
route('POST', '/service/api/network/cooperate/transfer', (request) => {
  const { world, account, body } = request;
  const network = demandOwnNetwork(request, body.groupId);
  // The receiver may come in any of four fields; the first that is present counts, and it is
  // compared with account name, phone and email.
  const name = `${body.account ?? body.phone ?? body.tel ?? body.receiver ?? ''}`.trim();
  const owner = world.accounts.find((otherAccount) =>
    [otherAccount.account, otherAccount.phone, otherAccount.email].includes(name),
  );
  if (!owner) throw new Refusal(24, 'The account does not exist');
  if (owner.id === account.id) throw new Refusal(2053, 'This is your own network');
  // The new tenant makes the receiver the owner, so his former share goes. The user gets a share
  // with WRITE instead, since he may no longer be a member of the owning tenant. Shares of other
  // accounts stay.
  network.tenantId = owner.defaultTenantId;
  network.shares = network.shares.filter(({ accountId }) => accountId !== owner.id);
  network.shares.push({ accountId: account.id, privilege: 'WRITE', shareCode: '', since: world.clock.now() });
  return { qrCodeUrl: `${request.origin}/pages/handover?group=${network.groupId}` };
});

// The accounts with which a network is shared, and their rights.
route('GET', '/service/api/group/privilege/:groupId', (request) => {
  const network = networkOf(request, request.params.groupId);
  return {
    managers: network.shares.map(({ accountId, privilege, since, shareCode }) => {
      const account = request.world.accounts.find(({ id }) => id === accountId);
      // A share from a transfer has no offer, so its alias falls back to the account's name, as it
      // does for an offer with an empty alias.
      const offer = offersIn(request).find(({ code }) => code === shareCode);
      return {
        userId: accountId,
        userName: account?.account ?? '',
        userAliasName: offer?.aliasName || account?.name || '',
        privilege,
        createTime: since,
      };
    }),
  };
});

route('GET', '/service/api/group/privilege/state/:groupId', (request) => {
  const network = networkOf(request, request.params.groupId);
  // An account without a share, such as the owner, gets WRITE.
  return { privilege: network.shares.find(({ accountId }) => accountId === request.account.id)?.privilege ?? 'WRITE' };
});

route('POST', '/service/api/group/privilege/operation', (request) => {
  const { groupId, userId, operation } = request.body as Doc;
  const share = demandOwnNetwork(request, groupId).shares.find(({ accountId }) => `${accountId}` === `${userId}`);
  if (!share) throw new Refusal(24, 'The network is not shared with this account');
  // Takes the right as a word or as the number used in offers. Anything but 'READ' or 1 gives
  // WRITE. The share is changed in place and keeps its code and start time.
  share.privilege = operation === 'READ' || operation === 1 ? 'READ' : 'WRITE';
  return {};
});

route('DELETE', '/service/api/group/privilege', (request) => {
  const network = demandOwnNetwork(request, request.query.group_id);
  // Both ids are compared as text, because the query holds text. If the account has no share,
  // nothing changes and the request still succeeds.
  network.shares = network.shares.filter(({ accountId }) => `${accountId}` !== request.query.user_id);
  return {};
});
