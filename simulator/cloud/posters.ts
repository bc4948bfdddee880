import { demandWriting, networkOf } from '../cloudWorld';
import { drawQrCode } from '../qrPicture';
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Network } from '../world';
import { findMaterial } from './materials';
import { ssidsOf } from './smartScene';

// Posters by which guests join a network's Wi-Fi, and the page that their code leads to.

const POSTERS = '/service/api/qrcode/wifi';

route('GET', POSTERS, (request) => {
  const { groupId, documents } = networkOf(request, request.query.group_id);
  const { posters, hasPosters } = documents;
  return posters ? { data: { groupId, qrcodeEnable: hasPosters, paramsReq: posters } } : {};
});

route('POST', POSTERS, (request) => {
  const { groupId, qrcodeEnable, paramsReq } = request.body;
  const { documents } = demandWriting(request, networkOf(request, groupId));
  if (!Array.isArray(paramsReq)) throw new Refusal(400, 'paramsReq is missing');
  Object.assign(documents, { posters: paramsReq, hasPosters: qrcodeEnable });
  return {};
});

route('GET', '/service/api/qrcode/picture', ({ query }) => {
  if (!query.text) throw new Refusal(400, 'text is missing');
  return new Answer(drawQrCode(query.text, Number(query.width)).toString('base64'));
});

const escapeHtml = (text: string) => text.replace(/[<>&"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const networkOfPoster = ({ world, query }: SimulatedCloudRequest): Network | undefined =>
  world.networks.find(({ groupId }) => `${query.materialTag}`.startsWith(`${groupId}_`));

/** Tells whether the name and password in the code are still those of the Wi-Fi. */
const isRight = (request: SimulatedCloudRequest) => {
  const { ssid, password = '', materialTag } = request.query;
  const network = networkOfPoster(request);
  const wifi = network && ssidsOf(request.world, network).find(({ wlanId }) => materialTag?.endsWith(`_${wlanId}`));
  const scannedPassword = Buffer.from(password, 'base64').toString();
  return wifi?.ssidName === ssid && (wifi?.encryptionMode === 'open' || wifi?.password === scannedPassword);
};

const landingPageFor = (request: SimulatedCloudRequest) => {
  const { ssid = '', password = '', materialTag } = request.query;
  const isOnline = isRight(request);
  const material = findMaterial(request.world, materialTag, isOnline ? 'conSuccess' : 'conFail');
  const picture = material?.data && `${request.origin}/cloud4/market/material/${material.id}`;
  const byHand = `<p>Join it yourself:</p><dl><dt>Wi-Fi</dt><dd>${escapeHtml(ssid)}</dd>
<dt>Password</dt><dd>${escapeHtml(Buffer.from(password, 'base64').toString())}</dd></dl>`;
  return `<!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Wi-Fi</title>
<style>body{font:16px/1.5 Roboto,Arial,sans-serif;margin:32px 16px;color:#1d2636;text-align:center}img{max-width:100%}</style>
<h1>${isOnline ? 'You are connected' : 'You are not connected'}</h1>
${picture ? `<img src="${picture}" alt="Welcome">` : ''}${isOnline ? `<p>${escapeHtml(ssid)}</p>` : byHand}`;
};

route(
  'GET',
  '/pages/qvm',
  (request) => new Answer(landingPageFor(request), 200, { 'content-type': 'text/html; charset=utf-8' }),
  {
    open: true,
  },
);
