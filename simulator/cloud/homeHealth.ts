/*
 * Answers requests for a network's Wi-Fi list, its time presets, its template and its health
 * settings. The Wi-Fi routes work through the helpers of `./networks`, while the quickstart flag
 * and the health settings live in the network's `documents`. The quickstart sets the flag that
 * `hasTemplate` reads, and the template's id leads back to the network in the health routes.
 */
import { demandWriting, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc, Network, World } from '../world';
import { replaceWifis, wifiRowsOf } from './networks';

// The hours of a home's Wi-Fi, and its health mode.

const always = { tmngtName: '', tmmode: 'all', ssidTmngInfo: null };

// The defaults fill in only what is undefined in a row, so a row's own values win and a stored
// null stays null.
route('GET', '/ssid/v2/groupid/:groupId/key/:key', (request) => ({
  list: wifiRowsOf(request.world, networkOf(request, request.params.groupId)).map(
    ({ tmngt = always, supportTmngt = true, ...ssid }) => ({ ...ssid, tmngt, supportTmngt }),
  ),
}));
route('POST', '/ssid/config/full/groupid/:groupId/key/:key', (request) =>
  replaceWifis(request, networkOf(request, request.params.groupId), request.body.list ?? []),
);

const GROUP = '/service/api/ovra/conf/group/:groupId';
route('GET', `${GROUP}/tmngt`, (request) => {
  networkOf(request, request.params.groupId);
  const workingHours = Object.fromEntries(
    ['mon', 'tue', 'wed', 'thu', 'fri'].map((day) => [day, [['08:00', '18:00']]]),
  );
  return {
    list: [
      { tmngtName: '所有时段', type: 'system' },
      { tmngtName: '工作日', type: 'system', time: workingHours },
    ],
  };
});

const TEMPLATE_ID_OFFSET = 500000;

/** Tells whether a network has a template. A home has none before its `quickstart`. */
const hasTemplate = ({ tenants, accounts }: World, { tenantId, documents }: Network) => {
  // An owner who can't be found doesn't count as a home, so such a network has a template from the
  // start.
  const owner = tenants.find(({ id }) => id === tenantId)?.ownerId;
  return !!documents.isQuickStarted || accounts.find(({ id }) => id === owner)?.kind !== 'home';
};

route('GET', '/service/api/conf/group/:groupId/templates', (request) => {
  const network = networkOf(request, request.params.groupId);
  // The id is derived, not stored: group 12 has template 500012.
  return { tempList: hasTemplate(request.world, network) ? [{ id: TEMPLATE_ID_OFFSET + network.groupId }] : [] };
});

route('POST', '/service/api/conf/quickstart/group/:groupId', (request) => {
  const { documents } = demandWriting(request, networkOf(request, request.params.groupId));
  const { scene, flagAsTemplate } = request.body;
  // The flag is compared as text, so a boolean `false` is refused too.
  if (scene !== 'COMMON' || flagAsTemplate !== 'false') throw new Refusal(3, 'Bad parameters');
  documents.isQuickStarted = true;
  return {};
});

const HEALTH_MODE = '/service/api/ovra/conf/template/:templateId/healthy';
/**
 * Reverses the sum made in the list of templates: 500012 leads back to group 12. The parameter is
 * text, hence `Number`.
 */
const documentsOf = (request: SimulatedCloudRequest): Doc =>
  networkOf(request, Number(request.params.templateId) - TEMPLATE_ID_OFFSET).documents;

route('GET', HEALTH_MODE, (request) => ({
  data: documentsOf(request).healthy ?? { enable: false, tmngtName: '', tmngInfo: null },
}));
route('PUT', HEALTH_MODE, (request) => {
  // The body replaces the earlier settings as a whole; nothing is merged.
  documentsOf(request).healthy = request.body;
  return {};
});
