import { I18n } from '#/core/text/I18n';
import { HIDDEN_SWITCH, layerOf } from './layers';
import type { Counts, LayerMember, LayerName, TopoDrawItem, TopoLayer } from './TopoLayer';

const countsOf = ({ onlineCount, offlineCount, totalCount }: Counts): Counts => ({
  onlineCount,
  offlineCount,
  totalCount,
});

const blockOf = (member: LayerMember, levelType: LayerName): TopoDrawItem => {
  const model = member.deviceType || member.productClass;
  const imgName = model === HIDDEN_SWITCH ? I18n.t('NetInfoDetail.smartMonitorSw') : model;
  return { ...countsOf(member), imgUri: model, imgName, levelType, productClass: member.productClass };
};

const blocksOf = (layer: TopoLayer) => layer.members.map((member) => blockOf(member, layer.name));

/** Returns the layer as one block: its only device, or the whole group under a caption. */
const groupBlockOf = (layer: TopoLayer, caption: string): TopoDrawItem[] =>
  layer.totalCount === 1
    ? blocksOf(layer).slice(0, 1)
    : [{ ...countsOf(layer), imgUri: layer.name, imgName: I18n.t(caption), levelType: layer.name, productClass: '' }];

/**
 * Returns the rows of the drawing that shows how a network's devices are connected: gateways on top, then controllers,
 * switches and access points. Rows without devices are left out.
 */
export const createNetTopologyPlusData = (layers: TopoLayer[] | null | undefined): TopoDrawItem[][] => {
  const layer = (name: LayerName) => layerOf(layers, name);
  const gateways = layer('gwLayer');
  const controllers = layer('acLayer');
  const switches = layer('switchLayer');
  const aps = layer('apLayer');
  const unknownDevices = layer('unknownLayer');
  const hasLowestRow = aps.totalCount + unknownDevices.totalCount > 0;

  // Only the lowest row shows each model by itself.
  const rows: TopoDrawItem[][] = [];
  if (gateways.totalCount) rows.push(groupBlockOf(gateways, 'domain.outInterface'));
  if (controllers.totalCount) rows.push(groupBlockOf(controllers, 'domain.hang'));
  if (switches.totalCount) rows.push(hasLowestRow ? groupBlockOf(switches, 'domain.switch') : blocksOf(switches));
  if (hasLowestRow) rows.push([aps, layer('pykLayer'), unknownDevices].flatMap(blocksOf));
  return rows;
};
