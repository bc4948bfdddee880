import { decipher } from '../cipher';
import { hasWebApi } from '../models';
import { Answer, devicePages, type SimulatedDeviceRequest } from '../routes';

/** The device's own web page. The user signs in by hand, or with the password that the cloud has. */
const page = devicePages(({ productType }) => hasWebApi(productType) && !/^(PEQ|FEP)$/.test(productType));
const atRoot = devicePages(({ productType }) => /^(PEQ|GATEWAY)$/.test(productType));

const answerHomePage = ({ world, device, body }: SimulatedDeviceRequest) => {
  const isIn = !!body?.webPwd && decipher(`${body.webPwd}`, world.deviceKey) === device.password;
  const content = isIn ? `<p>Signed in to ${device.hostName}</p>` : '<form><input type="password"></form>';
  return new Answer(
    `<!doctype html><meta name="viewport" content="width=device-width"><title>${device.productClass}</title>` +
      `<h1>${device.productClass}</h1>${content}`,
  );
};

page('GET', '/cgi-bin/luci/', answerHomePage);
page('POST', '/cgi-bin/luci/', answerHomePage);
atRoot('GET', '/', answerHomePage);
atRoot('POST', '/', answerHomePage);
