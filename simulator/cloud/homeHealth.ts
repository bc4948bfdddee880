import { mayWrite, networkOf } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc, Network, World } from '../world';
import { wifiRows, writeWifi } from './networks';

// The hours of a home's Wi-Fi, and its health mode.

const always = { tmngtName: '', tmmode: 'all', ssidTmngInfo: null };

route('GET', '/ssid/v2/groupid/:groupId/key/:key', (ask) => ({
  list: wifiRows(ask.world, networkOf(ask, ask.params.groupId)).map(
    ({ tmngt = always, supportTmngt = true, ...ssid }) => ({ ...ssid, tmngt, supportTmngt }),
  ),
}));
route('POST', '/ssid/config/full/groupid/:groupId/key/:key', (ask) =>
  writeWifi(ask, networkOf(ask, ask.params.groupId), ask.body.list ?? []),
);

const group = '/service/api/ovra/conf/group/:groupId';
route('GET', `${group}/tmngt`, (ask) => {
  networkOf(ask, ask.params.groupId);
  const work = Object.fromEntries(['mon', 'tue', 'wed', 'thu', 'fri'].map((day) => [day, [['08:00', '18:00']]]));
  return {
    list: [
      { tmngtName: '所有时段', type: 'system' },
      { tmngtName: '工作日', type: 'system', time: work },
    ],
  };
});

const TEMPLATE_ID_OFFSET = 500000;

/** Tells whether a network has a template. A home has none before its `quickstart`. */
const hasTemplate = ({ tenants, accounts }: World, { tenantId, documents }: Network) => {
  const owner = tenants.find(({ id }) => id === tenantId)?.ownerId;
  return !!documents.isQuickStarted || accounts.find(({ id }) => id === owner)?.kind !== 'home';
};

route('GET', '/service/api/conf/group/:groupId/templates', (ask) => {
  const network = networkOf(ask, ask.params.groupId);
  return { tempList: hasTemplate(ask.world, network) ? [{ id: TEMPLATE_ID_OFFSET + network.groupId }] : [] };
});

route('POST', '/service/api/conf/quickstart/group/:groupId', (ask) => {
  const { documents } = mayWrite(ask, networkOf(ask, ask.params.groupId));
  const { scene, flagAsTemplate } = ask.body;
  if (scene !== 'COMMON' || flagAsTemplate !== 'false') throw new Refusal(3, 'Bad parameters');
  documents.isQuickStarted = true;
  return {};
});

const healthy = '/service/api/ovra/conf/template/:templateId/healthy';
const documentsOf = (ask: CloudAsk): Doc =>
  networkOf(ask, Number(ask.params.templateId) - TEMPLATE_ID_OFFSET).documents;

route('GET', healthy, (ask) => ({
  data: documentsOf(ask).healthy ?? { enable: false, tmngtName: '', tmngInfo: null },
}));
route('PUT', healthy, (ask) => {
  documentsOf(ask).healthy = ask.body;
  return {};
});
