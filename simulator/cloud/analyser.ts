/*
 * Simulates a measurement that takes time without running any timer. The POST only notes the
 * current time in the network's documents, and the GET compares that time with the clock to decide
 * between a running and a finished answer. The rows are built from the devices at the moment of
 * the GET, so they show the present state and not that of the POST.
 */
import { isUp } from '../air';
import { devicesOf, networkOf } from '../cloudWorld';
import { route } from '../routes';
import type { Device } from '../world';

// The radio analyser collects data, then shows how busy each access point's channels are.

const COLLECTION_MS = 3000;

/**
 * Gives `36` for a fixed channel 36 and `auto(36)` for a chosen one. A device without a radio at
 * this index yields undefined.
 */
const channelTextOf = ({ radios }: Device, index: number) => {
  const radio = radios[index];
  return radio && (radio.fixed ? `${radio.channel}` : `auto(${radio.channel})`);
};

const RADIO_ANALYSER = '/service/api/ovraapp/maintenance/analyser/radio';

route('POST', RADIO_ANALYSER, (request) => {
  networkOf(request, request.body.buildingId).documents.radiosAsked = request.world.clock.now();
  return {};
});

route('GET', RADIO_ANALYSER, (request) => {
  const { world, query } = request;
  const network = networkOf(request, query.buildingId);
  // Without a POST the time is 0, so the collection counts as long finished.
  const requestedAt: number = network.documents.radiosAsked ?? 0;
  const times = {
    startTime: new Date(requestedAt).toISOString(),
    endTime: new Date(requestedAt + COLLECTION_MS).toISOString(),
  };
  // The service spells it so.
  if (world.clock.now() - requestedAt < COLLECTION_MS) return { status: 'EXCUTEING', ...times, detail: [] };
  const accessPoints = devicesOf(world, network).filter((device) => device.radios.length && isUp(world, device));
  return {
    status: 'FINISH',
    ...times,
    detail: accessPoints.map((device) => ({
      serialNumber: device.serialNumber,
      hostName: device.hostName,
      deviceType: device.productClass,
      product: device.productType,
      software: device.software,
      channel0: channelTextOf(device, 0),
      channel1: channelTextOf(device, 1),
      radio0Unavailable: device.radios[0]?.chutil,
      radio1Unavailable: device.radios[1]?.chutil,
    })),
  };
});
