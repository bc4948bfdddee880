import { phoneRoute } from '../routes';
import type { Phone } from '../world';

const refusedBy = (phone: Phone): string[] => [
  ...(phone.documents.refused ?? []),
  ...(phone.locationPermission === 'denied' ? ['location'] : []),
];

/** The permissions that the user refuses. `{type, granted}` changes one. */
phoneRoute('POST', '/permissions', ({ phone, body }) => {
  if (body.type === 'location') phone.locationPermission = body.granted ? 'granted' : 'denied';
  else if (body.type) {
    const otherTypes = (phone.documents.refused ?? []).filter((type: string) => type !== body.type);
    phone.documents.refused = body.granted ? otherTypes : [...otherTypes, body.type];
  }
  return { refused: refusedBy(phone) };
});

phoneRoute('POST', '/location', ({ phone, body }) => {
  phone.locationOn = body.on === true;
  return {};
});

/** The phone's address, empty if its location is off. */
phoneRoute('POST', '/place', ({ phone }) => ({ place: phone.locationOn ? '12 Harbor Street, Bayview' : '' }));

phoneRoute('POST', '/clipboard', ({ phone, body }) => {
  if (typeof body.text === 'string') phone.clipboard = body.text;
  return { text: phone.clipboard };
});

/** The codes on the labels of devices nearby, to be scanned. */
phoneRoute('POST', '/labels', ({ world, phone }) =>
  world.devices
    .filter(({ lanId }) => phone.near.includes(lanId))
    .map(({ productType, productClass, serialNumber, mac }) => {
      const digits = mac.replaceAll(':', '');
      const text =
        productType === 'PYK'
          ? `https://tolvar.example/bridge?s=${serialNumber}&d=${productClass}&m=${digits}`
          : `${productClass};SN:${serialNumber};MAC:${digits}`;
      return { name: `${productClass} ${serialNumber}`, text };
    }),
);

/** The code in front of the camera. It is seen once. */
phoneRoute('POST', '/camera', ({ phone, body }) => {
  const text = phone.camera;
  phone.camera = typeof body.show === 'string' ? body.show : '';
  return { text };
});

phoneRoute('POST', '/push/register', ({ phone, body }) => {
  const knownTags: string[] = phone.documents.tags ?? [];
  if (body.tags) phone.documents.tags = body.add ? [...new Set([...knownTags, ...body.tags])] : body.tags;
  if (body.alias !== undefined) phone.documents.alias = body.alias;
  return {};
});

phoneRoute('POST', '/push/badge', ({ phone, body }) => {
  phone.documents.badge = body.badge;
  return {};
});

/** The number of the phone's SIM card: that of the home owner, unless another was given to it. */
phoneRoute('POST', '/sim', ({ world, phone, body }) => {
  if (typeof body.number === 'string') phone.documents.number = body.number;
  const owner = world.accounts.find((account) => account.kind === 'home');
  return { number: phone.documents.number ?? owner?.phone ?? '' };
});
