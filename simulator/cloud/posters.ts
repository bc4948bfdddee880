import { demandWriting, networkOf } from '../cloudWorld';
import { drawQrCode } from '../qrPicture';
import { Answer, Refusal, route, type SimulatedCloudRequest } from '../routes';
import { html, list, result, row, sayTo, webPage } from '../webPage';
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

route(
  'GET',
  '/pages/qvm',
  (request) => {
    const say = sayTo(request);
    const { ssid = '', password = '', materialTag } = request.query;
    const isOnline = isRight(request);
    const material = findMaterial(request.world, materialTag, isOnline ? 'conSuccess' : 'conFail');
    const picture =
      material?.data &&
      html`<img src="/cloud4/market/material/${material.id}" alt="${say('Welcome', '欢迎')}" width="100%">`;
    const scannedPassword = Buffer.from(password, 'base64').toString();
    return webPage(
      request,
      { title: 'Wi-Fi' },
      isOnline
        ? result('success', say('You are connected', '已连接 Wi-Fi'), ssid)
        : result(
            'warning',
            say('You are not connected', '未连接 Wi-Fi'),
            say('Join it in your phone’s settings.', '请在手机设置中连接。'),
          ),
      picture,
      !isOnline &&
        list(say('Your Wi-Fi', '您的 Wi-Fi'), [
          row({ name: say('Name', '名称'), value: ssid }),
          row({ name: say('Password', '密码'), value: scannedPassword || say('None', '无') }),
        ]),
    );
  },
  { open: true },
);
