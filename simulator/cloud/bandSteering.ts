/*
 * Simulates band steering on top of the Wi-Fi settings and invents a client history that fits
 * them. Whether steering is on is read from the Wi-Fis of the LAN, while the network's documents
 * hold when it was last set and what the user answered. The PUT writes both places, and the trend,
 * the daily counts and the question to the user are derived from them at each request. No history
 * is stored.
 */
import { devicesOf, lanOfNetwork, networkOf, onlineStatusOf } from '../cloudWorld';
import { commonTypeOf } from '../models';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Network, SsidEntry, World } from '../world';

// Clients with both bands are steered to 5 GHz. The setting is part of the Wi-Fis; the cloud counts the clients on each
// band.

const BAND_STEERING = '/service/api/band_steering/group/:groupId';
const DAY = 24 * 3600 * 1000;
const DAYS_PER_WEEK = 7;

/**
 * A network without a LAN or without Wi-Fi settings has no entries, so steering counts as off
 * there.
 */
const ssidsOf = (world: World, { lnid }: Network): SsidEntry[] =>
  lanOfNetwork(world, lnid)?.documents.wireless?.ssidList ?? [];
/**
 * One steered Wi-Fi is enough. The setting is the text 'true', not a boolean.
 */
const isOn = (world: World, network: Network) =>
  ssidsOf(world, network).some(({ bandSelectEnable }) => bandSelectEnable === 'true');

/** Whether an access point or wireless router is online. Bridges have radios, too, but no clients. */
const canSteer = ({ world }: SimulatedCloudRequest, network: Network) =>
  devicesOf(world, network).some(
    (device) => /^(AP|QO)$/.test(commonTypeOf(device.productType)) && onlineStatusOf(world, device) === 'ON',
  );

/** Counts the clients of the last days, oldest first. With steering more of them use 5 GHz. */
const clientCountsOf = (world: World, network: Network, days: number) => {
  // The present number of wireless clients is the base for all past days. Without any, the history
  // is empty.
  const lanId = lanOfNetwork(world, network.lnid)?.id;
  const clients = world.clients.filter((client) => client.lanId === lanId && client.ssid).length;
  if (!clients) return [];
  const now = world.clock.now();
  // While steering is off, or its start is unknown, the start is now. All rows lie at least one
  // day back, so none of them counts as steered.
  const since = isOn(world, network) ? (network.documents.steeredSince ?? now) : now;
  return Array.from({ length: days }, (_, index) => {
    const time = now - (days - index) * DAY;
    // The variation depends only on the day number, so repeated requests on one day agree. With 10
    // clients on day 20000 the count is 30 + 3 * 4 = 42 and the share 0.51 + 6 / 80 = 0.585, which
    // gives 25 clients on 5 GHz. With steering the share is 0.815 and gives 34. The share stays
    // below 1, at most 0.94.
    const day = Math.floor(time / DAY);
    const clientCount = clients * 3 + ((day * 7) % 11) * 4;
    const share = (time >= since ? 0.74 : 0.51) + ((day * 5) % 17) / 80;
    return { create_time: time, asso_5G_count: Math.round(clientCount * share), asso_count: clientCount };
  });
};

route('GET', `${BAND_STEERING}/ability`, (request) => {
  const network = networkOf(request, request.params.groupId);
  if (canSteer(request, network)) return { data: { support: true } };
  return { data: { support: false, reason: 'no access point with both bands is online.' } };
});

route('GET', BAND_STEERING, (request) => ({
  data: { enable: isOn(request.world, networkOf(request, request.params.groupId)) },
}));

route('PUT', BAND_STEERING, (request) => {
  const network = networkOf(request, request.params.groupId);
  // Refuses before anything is written, so a failed request leaves the Wi-Fis and the start time
  // as they were.
  if (!canSteer(request, network)) throw new Refusal(4005, 'No access point answers');
  const enable = request.body.enable === true;
  // Written as text because `isOn` compares with 'true'. Anything but a real `true` in the request
  // turns steering off.
  for (const ssid of ssidsOf(request.world, network)) ssid.bandSelectEnable = `${enable}`;
  // Each PUT restarts the week after which the user is asked, even if the setting stays the same.
  network.documents.steeredSince = request.world.clock.now();
  return {};
});

route('GET', `${BAND_STEERING}/trend`, (request) => {
  // Three weeks of rows yield two weeks of averages, since each average also needs the six days
  // before it.
  const counts = clientCountsOf(request.world, networkOf(request, request.params.groupId), 3 * DAYS_PER_WEEK);
  const sumOf = (rows: typeof counts, field: 'asso_count' | 'asso_5G_count') =>
    rows.reduce((total, count) => total + count[field], 0);
  const data = counts.slice(DAYS_PER_WEEK).map(({ create_time }, index) => {
    // The seven days end with the row's own day: for index 0 the row is counts[7] and the week is
    // counts[1] to counts[7].
    const week = counts.slice(index + 1, index + 1 + DAYS_PER_WEEK);
    return { create_time, online_rate_7_day: sumOf(week, 'asso_5G_count') / sumOf(week, 'asso_count') };
  });
  return { data };
});

route('GET', `${BAND_STEERING}/days`, (request) => ({
  data: clientCountsOf(request.world, networkOf(request, request.params.groupId), DAYS_PER_WEEK),
}));

/** After a week of steering the user is asked once how it went. */
route('GET', `${BAND_STEERING}/comment`, (request) => {
  const network = networkOf(request, request.params.groupId);
  // An unknown start counts as now, so the question is not due.
  const { steeredSince = request.world.clock.now(), steeringComment } = network.documents;
  const isDue = isOn(request.world, network) && request.world.clock.now() - steeredSince >= DAYS_PER_WEEK * DAY;
  return { data: { ask: isDue && !steeringComment } };
});

route('PUT', `${BAND_STEERING}/comment`, (request) => {
  // Accepts numbers only, not '1'. All three are truthy, which the check for an existing answer
  // relies on.
  if (![1, 2, 3].includes(request.body.answer)) throw new Refusal(3, 'answer is missing');
  networkOf(request, request.params.groupId).documents.steeringComment = request.body.answer;
  return {};
});
