import { NO_NETWORK, NO_RIGHT, networkOf, typeCounts } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network } from '../world';

type Offer = { code: string; groupId: number; operation: number; expiredAt: number; aliasName: string; from: number };

const offers = ({ world }: CloudAsk): Offer[] => {
  world.documents.offers ??= [];
  return world.documents.offers;
};

const mustOwn = (ask: CloudAsk, groupId: unknown): Network => {
  const network = networkOf(ask, groupId);
  const tenant = ask.world.tenants.find(({ id }) => id === network.tenantId);
  if (!tenant?.memberIds.includes(ask.account.id))
    throw new Refusal(NO_RIGHT, 'Only the owner of a network may do this');
  return network;
};

const CODE_CHARACTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

route('POST', '/service/api/network/cooperate/share', (ask) => {
  const { groupId, operation = 3, expiredAt = 2147483647000, aliasName = '' } = ask.body;
  mustOwn(ask, groupId);
  const code = Array.from(
    { length: 8 },
    () => CODE_CHARACTERS[Math.floor(Math.random() * CODE_CHARACTERS.length)],
  ).join('');
  offers(ask).push({ code, groupId, operation, expiredAt, aliasName, from: ask.account.id });
  return { shareCode: code };
});

route('POST', '/service/api/network/cooperate/share/import', (ask) => {
  const { world, account, query } = ask;
  const offer = offers(ask).find(({ code }) => code === `${query.shareCode ?? ''}`.trim());
  const network = world.networks.find(({ groupId }) => groupId === offer?.groupId);
  if (!offer || !network) throw new Refusal(2051, 'The share code is not valid');
  if (offer.expiredAt < world.clock.now()) throw new Refusal(2052, 'The share has ended');
  if (offer.from === account.id) throw new Refusal(2053, 'This is your own network');
  network.shares = network.shares.filter(({ accountId }) => accountId !== account.id);
  const privilege = offer.operation === 1 ? 'READ' : 'WRITE';
  network.shares.push({ accountId: account.id, privilege, shareCode: offer.code, since: world.clock.now() });
  return { groupId: network.groupId };
});

const followed = ({ world, account }: CloudAsk) =>
  world.networks.filter(({ shares }) => shares.some(({ accountId }) => accountId === account.id));

route('GET', '/service/api/network/cooperate/share/list', (ask) => {
  const counts = typeCounts(ask.world);
  return {
    groups: followed(ask).map((network) => ({
      groupId: network.groupId,
      lnid: network.lnid,
      groupName: network.name,
      lgid: network.lgid,
      tenantId: network.tenantId,
      tenantName: ask.world.tenants.find(({ id }) => id === network.tenantId)?.name ?? '',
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

route('DELETE', '/service/api/network/cooperate/share/unfollow', (ask) => {
  const network = followed(ask).find(({ groupId }) => `${groupId}` === ask.query.group_id);
  if (!network) throw new Refusal(NO_NETWORK, 'The network is not shared with you');
  network.shares = network.shares.filter(({ accountId }) => accountId !== ask.account.id);
  return {};
});

/** Moves the network to another account. The user may go on working on it. */
route('POST', '/service/api/network/cooperate/transfer', (ask) => {
  const { world, account, body } = ask;
  const network = mustOwn(ask, body.groupId);
  const name = `${body.account ?? body.phone ?? body.tel ?? body.receiver ?? ''}`.trim();
  const owner = world.accounts.find((one) => [one.account, one.phone, one.email].includes(name));
  if (!owner) throw new Refusal(24, 'The account does not exist');
  if (owner.id === account.id) throw new Refusal(2053, 'This is your own network');
  network.tenantId = owner.defaultTenantId;
  network.shares = network.shares.filter(({ accountId }) => accountId !== owner.id);
  network.shares.push({ accountId: account.id, privilege: 'WRITE', shareCode: '', since: world.clock.now() });
  return { qrCodeUrl: `${ask.origin}/pages/handover?group=${network.groupId}` };
});

// The accounts with which a network is shared, and their rights.
route('GET', '/service/api/group/privilege/:groupId', (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  return {
    managers: network.shares.map(({ accountId, privilege, since, shareCode }) => {
      const one = ask.world.accounts.find(({ id }) => id === accountId);
      const offer = offers(ask).find(({ code }) => code === shareCode);
      return {
        userId: accountId,
        userName: one?.account ?? '',
        userAliasName: offer?.aliasName || one?.name || '',
        privilege,
        createTime: since,
      };
    }),
  };
});

route('GET', '/service/api/group/privilege/state/:groupId', (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  return { privilege: network.shares.find(({ accountId }) => accountId === ask.account.id)?.privilege ?? 'WRITE' };
});

route('POST', '/service/api/group/privilege/operation', (ask) => {
  const { groupId, userId, operation } = ask.body as Doc;
  const share = mustOwn(ask, groupId).shares.find(({ accountId }) => `${accountId}` === `${userId}`);
  if (!share) throw new Refusal(24, 'The network is not shared with this account');
  share.privilege = operation === 'READ' || operation === 1 ? 'READ' : 'WRITE';
  return {};
});

route('DELETE', '/service/api/group/privilege', (ask) => {
  const network = mustOwn(ask, ask.query.group_id);
  network.shares = network.shares.filter(({ accountId }) => `${accountId}` !== ask.query.user_id);
  return {};
});
