import { devicesAt } from '../air';
import { install, versionFor } from '../firmwareFile';
import { Answer, type DeviceAsk, devicePages, Refusal } from '../routes';
import { knowsPassword, takesLogin } from './smartSwitch';
import { page, systemCall, withSession } from './webApi';

// Firmware that a phone brings: the file first, then the order to install it.

page(
  'POST',
  '/cgi-bin/luci/api/upload/upgradeLocal',
  withSession(({ device, body }) => {
    const version = versionFor(device, body.file?.data);
    if (!version) return { code: 1, invalid: 1, error: 'not a firmware of this device' };
    device.documents.uploadedImage = version;
    return { code: 0, invalid: 0, fileName: body.file.name, size: body.file.data.length };
  }),
);

systemCall('system', 'upgradeConfirm', ({ world, lan, device, params }) => {
  const version = device.documents.uploadedImage;
  if (!version) throw new Refusal(5, 'no firmware image');
  device.documents.uploadedImage = undefined;
  const targets = params.isPykAll
    ? devicesAt(world, lan.id).filter(({ productType }) => productType === 'PYK')
    : [device];
  for (const one of targets) install(world, one, version);
});

// Smart switches take it through their own pages, and install it by themselves.
const switchPage = devicePages(({ productType }) => productType === 'LOQ');

const withPassword = (handler: (ask: DeviceAsk) => unknown) => (ask: DeviceAsk) => {
  const { headers, device } = ask;
  // These pages take the plain password of every generation, too.
  const isAllowed = knowsPassword(device, headers.authorization) || takesLogin(device, headers.authorization);
  return isAllowed ? handler(ask) : new Answer({ code: 401, result: 'wrong password' }, 401);
};

switchPage(
  'POST',
  '/upgrade_config.cgi',
  withPassword(({ device }) => {
    device.documents.awaitsFirmware = true;
    return { code: 0, result: '' };
  }),
);

switchPage(
  'POST',
  '/httpupg.cgi',
  withPassword(({ world, device, body }) => {
    const version = device.documents.awaitsFirmware && versionFor(device, body.file?.data);
    if (!version) return { code: 1, invalid: 1, result: 'not a firmware of this switch' };
    device.documents.awaitsFirmware = undefined;
    install(world, device, version);
    return { code: 0, result: '' };
  }),
);
