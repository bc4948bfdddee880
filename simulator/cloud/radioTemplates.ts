import { lanOfNetwork, networkOf } from '../cloudWorld';
import { type CloudAsk, Refusal, route } from '../routes';
import type { Doc } from '../world';

// The radio settings in a network's only template, whose id is the group id plus 500000.

const radiosOf = (ask: CloudAsk) => {
  const network = networkOf(ask, Number(ask.params.templateId) - 500000);
  const lan = lanOfNetwork(ask.world, network.lnid);
  if (!lan) throw new Refusal(4004, 'The network has no devices');
  lan.documents.radioTemplate ??= [1, 2].map((radioId) => ({ id: radioId, radioId, kickstaRssilow: 0 }));
  return lan.documents.radioTemplate as Doc[];
};

route('GET', '/service/api/conf/template/:templateId/confs', (ask) => ({ radioList: radiosOf(ask) }));

route('PUT', '/service/api/conf/template/:templateId/radio/:id', (ask) => {
  const radio = radiosOf(ask).find(({ id }) => `${id}` === ask.params.id);
  if (!radio) throw new Refusal(5, 'The radio does not exist');
  Object.assign(radio, ask.body.radioConfEntity);
  return {};
});
