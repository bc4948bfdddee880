/*
 * Serves the page that a simulated device shows in a browser, at `/cgi-bin/luci/` and at the root
 * path. Without a password the answer is a sign-in form. With one, the web API's login decides
 * between the same form with an error and a page of address, firmware, client count and ports. The
 * password is read from each request's own body, so opening the page anew asks for it again.
 */
import { lanOf } from '../air';
import { hasWebApi } from '../models';
import { devicePages, type SimulatedDeviceRequest } from '../routes';
import { card, html, list, pictureOf, result, row, sayTo, webPage } from '../webPage';
import { logIn } from './webApi';

/** Answers with the device's own web page. The user signs in by hand, or with the password that the cloud has. */
const answerHomePage = (request: SimulatedDeviceRequest) => {
  const { world, device, body } = request;
  const say = sayTo(request);
  const password = body?.webPwd ?? body?.password;
  // A password typed into the form arrives as `password` and goes to the login with `encry` false;
  // a non-empty `webPwd` sets it to true.
  const params = { username: 'admin', password, encry: !!body?.webPwd };
  // A missing password skips the login, so a first visit shows the form without an error.
  const isIn = password !== undefined && !!logIn({ ...request, body: { params } }).data;
  const { hostName, productClass, serialNumber, software, ip, ports, productType } = device;
  const head = row({ name: hostName, note: serialNumber, picture: pictureOf(productType) });
  const page = { title: productClass };
  const heading = html`<h1>${productClass}</h1>`;
  if (!isIn) {
    return webPage(
      request,
      page,
      heading,
      html`<section><ul>${head}</ul></section>`,
      password !== undefined &&
        result('danger', say('Not signed in', '登录失败'), say('The password is wrong.', '密码错误。')),
      card(
        say('Sign in', '登录'),
        html`<form method="post"><label>${say('Password', '密码')}<input type="password" name="password" required></label><button>${say('Sign in', '登录')}</button></form>`,
      ),
    );
  }
  // All clients of the place go through its main device.
  const isMain = lanOf(world, device).mainSn === serialNumber;
  // A client attached to another device of the place counts on that device's page and on the main
  // device's page too.
  const clients = world.clients.filter(
    ({ online, lanId, parentSn }) => online && (isMain ? lanId === device.lanId : parentSn === serialNumber),
  );
  return webPage(
    request,
    page,
    heading,
    list(say('This device', '本设备'), [
      head,
      row({ name: say('Address', 'IP 地址'), value: ip }),
      row({ name: say('Firmware', '固件版本'), note: software }),
      row({ name: say('Clients', '终端'), value: clients.length }),
    ]),
    list(
      say('Ports', '端口'),
      ports.map(({ name, up, speed }) =>
        row({
          name,
          value: up ? `${speed} Mbps` : say('Nothing connected', '未连接'),
          tone: up ? 'success' : 'neutral',
        }),
      ),
    ),
  );
};

/**
 * PEQ and FEP pass `hasWebApi` but are left out here, so they answer at the root path only.
 */
const page = devicePages(({ productType }) => hasWebApi(productType) && !/^(PEQ|FEP)$/.test(productType));
const atRoot = devicePages(({ productType }) => productType !== 'AP');
// The form has no action, so it posts back to the path it was opened on; both paths therefore need
// both methods.
for (const method of ['GET', 'POST']) {
  page(method, '/cgi-bin/luci/', answerHomePage);
  atRoot(method, '/', answerHomePage);
}
