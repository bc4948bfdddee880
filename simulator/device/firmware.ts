import { bridgesAt } from '../bridges';
import { install, versionFor } from '../firmwareFile';
import { Answer, devicePages, Refusal, type SimulatedDeviceRequest } from '../routes';
import type { Device, World } from '../world';
import { knowsPassword, takesLogin } from './smartSwitch';
import { page, systemCall, withSession } from './webApi';

// Firmware from a phone: it sends the file first, then the command to install it.

/** Returns the devices that get the file. A bridge passes it on to all bridges of its network. */
const receiversOf = (world: World, device: Device) =>
  device.productType === 'PYK'
    ? bridgesAt(world, device.lanId).filter(({ networkId }) => networkId === device.networkId)
    : [device];

page(
  'POST',
  '/cgi-bin/luci/api/upload/upgradeLocal',
  withSession(({ world, device, body }) => {
    const fittingDevices = receiversOf(world, device).filter((otherDevice) => versionFor(otherDevice, body.file?.data));
    const version = fittingDevices[0] && versionFor(fittingDevices[0], body.file?.data);
    if (!version) return { code: 1, invalid: 1, error: 'not a firmware of this device' };
    Object.assign(device.documents, {
      uploadedImage: version,
      uploadedFor: fittingDevices.map(({ serialNumber }) => serialNumber),
    });
    return { code: 0, invalid: 0, fileName: body.file.name, size: body.file.data.length };
  }),
);

systemCall('system', 'upgradeConfirm', ({ world, device, params }) => {
  const version = device.documents.uploadedImage;
  if (!version) throw new Refusal(5, 'no firmware image');
  device.documents.uploadedImage = undefined;
  for (const otherDevice of params.isPykAll ? receiversOf(world, device) : [device]) {
    if (device.documents.uploadedFor.includes(otherDevice.serialNumber)) install(world, otherDevice, version);
  }
});

// Smart switches get the file through their own pages, and install it at once.
const switchPage = devicePages(({ productType }) => productType === 'LOQ');

const withPassword = (handler: (request: SimulatedDeviceRequest) => unknown) => (request: SimulatedDeviceRequest) => {
  const { headers, device } = request;
  // On these pages switches of every generation also accept the plain password.
  const isAllowed = knowsPassword(device, headers.authorization) || takesLogin(device, headers.authorization);
  return isAllowed ? handler(request) : new Answer({ code: 401, result: 'wrong password' }, 401);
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
