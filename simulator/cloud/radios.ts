/*
 * Serves and changes channel, width, power and country of radios. Widths and country lie in the
 * Wi-Fi document of the network's LAN, while channel and power lie on the devices' own radios. The
 * lists of allowed channels are computed from two constants. Both writing routes ask for the right
 * to write before they change anything.
 */
import { demandWriting, deviceOf, devicesOf, lanOfNetwork, networkOf } from '../cloudWorld';
import { radioCountries } from '../radioCountries';
import { Refusal, route } from '../routes';
import type { Doc } from '../world';

const LOW_CHANNELS = Array.from({ length: 13 }, (_, i) => i + 1);
const HIGH_CHANNELS = [36, 40, 44, 48, 52, 56, 60, 64, 149, 153, 157, 161, 165];
/**
 * True for 52 to 64 in the list above; 48 and 149 are allowed outdoors too.
 */
const isIndoorOnly = (channel: number) => channel > 48 && channel < 149;

route('GET', '/service/api/conf/radio/countries', () => ({
  data: radioCountries.map(({ name, code }) => ({ desc: name, code })),
}));

/** Channel widths and country, from the network's Wi-Fi document. */
route('GET', '/service/api/conf/radio/group/:groupId/width', (request) => {
  const lan = lanOfNetwork(request.world, networkOf(request, request.params.groupId).lnid);
  // Without a Wi-Fi document the list is empty, and the defaults below answer instead.
  const radios: Doc[] = lan?.documents.wireless?.radioList ?? [];
  const countryCode = radios[0]?.country ?? 'CN';
  return {
    countryCode,
    countryCodeDesc: radioCountries.find(({ code }) => code === countryCode)?.name ?? '',
    bandWidthRadio1: radios[0]?.bandWidth ?? '20',
    bandWidthRadio2: radios[1]?.bandWidth ?? '80',
    bandWidthRadio3: radios[2]?.bandWidth ?? '',
  };
});

route('PUT', '/service/api/conf/radio/group/:groupId/width', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  const { countryCode: country, ...widths } = request.body;
  if (!radioCountries.some(({ code }) => code === country)) throw new Refusal(4000, 'The country does not exist');
  const radios: Doc[] = lanOfNetwork(request.world, network.lnid)?.documents.wireless?.radioList ?? [];
  radios.forEach((radio, i) => {
    // The country goes to every radio. Widths are numbered from 1, so the radio at index 0 takes
    // `bandWidthRadio1`; a width that wasn't sent stays as it is.
    Object.assign(radio, { country, bandWidth: widths[`bandWidthRadio${i + 1}`] || radio.bandWidth });
  });
  return {};
});

route('GET', '/service/api/conf/radio/channels/:country/:place', ({ params }) => {
  // Any place other than "indoor" is treated as outdoors and loses 52 to 64.
  const allowedChannels = HIGH_CHANNELS.filter((channel) => params.place === 'indoor' || !isIndoorOnly(channel));
  // 165 is offered at 20 MHz only.
  const wideChannels = allowedChannels.filter((channel) => channel !== 165);
  return {
    channel2g20: LOW_CHANNELS.join(),
    channel2g40: LOW_CHANNELS.slice(0, 9).join(),
    channel5g20: allowedChannels.join(),
    channel5g40: wideChannels.join(),
    channel5g80: wideChannels.join(),
    channel5g160: wideChannels.filter((channel) => channel < 100).join(),
  };
});

route('GET', '/service/api/conf/dev_confs/channel_power/device/:sn', (request) => ({
  radioList: deviceOf(request, request.params.sn).radios.map(({ radioId, channel, power, fixed, freePower }) => ({
    radioId,
    // "auto" only if that was set.
    channel: fixed === false ? 'auto' : `${channel}`,
    transmitPower: freePower ? 'auto' : `${power}`,
  })),
}));

route('PUT', '/service/api/conf/dev_confs/channel_power/group/:groupId', (request) => {
  const network = demandWriting(request, networkOf(request, request.params.groupId));
  const ownDevices = devicesOf(request.world, network);
  for (const row of (request.body.radioList ?? []) as Doc[]) {
    // Searches this network's devices only, so the right checked above covers each device that is
    // changed.
    const device = ownDevices.find(({ serialNumber }) => serialNumber === row.sn);
    if (!device) throw new Refusal(4004, 'The device does not exist');
    device.radios.forEach((radio, i) => {
      // The first radio takes the 2g fields of the row, any further one the 5g fields.
      const band = i ? '5g' : '2g';
      // With "auto" the device chooses, and keeps its present value.
      const channel = row[`channel${band}`];
      // A missing field changes nothing. "44" fixes the radio and sets channel 44, while "auto"
      // only clears `fixed`, because Number("auto") is NaN and the next line skips it.
      if (channel) radio.fixed = channel !== 'auto';
      if (Number(channel)) radio.channel = Number(channel);
      const power = row[`power${band}`];
      // Power works the same way, but the flag is reversed: `freePower` is true for "auto".
      if (power) radio.freePower = power === 'auto';
      if (Number(power)) radio.power = Number(power);
    });
  }
  return {};
});
