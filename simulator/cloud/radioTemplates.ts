/*
 * Reads and changes the two radio entries kept with a network's LAN. Both routes use one helper,
 * which creates the entries on first use and returns the stored array, so changes to an entry
 * last.
 */
import { lanOfNetwork, networkOf } from '../cloudWorld';
import { Refusal, route, type SimulatedCloudRequest } from '../routes';
import type { Doc } from '../world';

// The radio settings in a network's only template, whose id is the group id plus 500000.

const radiosOf = (request: SimulatedCloudRequest) => {
  // Template 500012 belongs to network 12.
  const network = networkOf(request, Number(request.params.templateId) - 500000);
  const lan = lanOfNetwork(request.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  lan.documents.radioTemplate ??= [1, 2].map((radioId) => ({ id: radioId, radioId, kickstaRssilow: 0 }));
  return lan.documents.radioTemplate as Doc[];
};

route('GET', '/service/api/conf/template/:templateId/confs', (request) => ({ radioList: radiosOf(request) }));

route('PUT', '/service/api/conf/template/:templateId/radio/:id', (request) => {
  // The id in the path is text and the stored one a number, hence the conversion.
  const radio = radiosOf(request).find(({ id }) => `${id}` === request.params.id);
  if (!radio) throw new Refusal(5, 'The radio does not exist');
  Object.assign(radio, request.body.radioConfEntity);
  return {};
});
