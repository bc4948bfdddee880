import { normalizeDevMode } from '#/core/helpers/devMode';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { isLedBy } from '#/model/devices/leader';
import { getLayerSummary, layerNameOf } from '#/model/topology/layers';
import type { Counts, LayerMember, LayerName, TopoLayer } from '#/model/topology/TopoLayer';
import { platformName } from '#/platform/phone';
import type { SkillName } from './skillNames';
import { alwaysGranted, type ContextTag, grantedLocally, grantedRemotely, skillRules } from './skillRules';

type DeviceKind = Pick<Counts, 'onlineCount'> & { productType: string; layerName: LayerName };

/**
 * Returns the tools that a network offers, by the rules for each kind of device in it. If one rule grants a tool and
 * another forbids it, the network doesn't offer it. `exactContext`: leaves out tools that work only on site or only
 * through the cloud, unless `contextTags` has "localOnly" or "remoteOnly".
 */
const skillsOf = (kinds: DeviceKind[], contextTags: ContextTag[], exactContext: boolean): SkillName[] => {
  const context = new Set<ContextTag>([...contextTags, platformName]);
  if (!exactContext) context.add('localOnly').add('remoteOnly');
  const granted = new Set<SkillName>();
  const forbidden = new Set<SkillName>();
  for (const { productType, onlineCount, layerName } of kinds) {
    if (onlineCount > 0) context.add('online');
    else context.delete('online');
    if (isLedBy({ productTypeCountList: kinds }, productType)) context.add('leading');
    else context.delete('leading');
    for (const rule of skillRules.get(productType) ?? []) {
      if (!(rule.rules ?? []).every((tag) => context.has(tag))) continue;
      if (rule.layerName && rule.layerName !== layerName) continue;
      (rule.forbidden ? forbidden : granted).add(rule.content);
    }
  }
  return [
    ...[...granted].filter((skill) => !forbidden.has(skill)),
    ...alwaysGranted,
    ...(context.has('localOnly') ? grantedLocally : []),
    ...(context.has('remoteOnly') ? grantedRemotely : []),
  ];
};

/** The gateway with radios of its own offers what a wireless router does, too. */
const typesOfMember = ({ productType, deviceType }: LayerMember) =>
  deviceType.includes(WIRELESS_ROUTER_GATEWAY_MODEL) ? [productType, 'ZOQ'] : [productType];

const isOneAccessPoint = (layers: TopoLayer[]) => {
  const countOf = (name: LayerName) => getLayerSummary(layers, name).totalCount;
  return countOf('apLayer') === 1 && !countOf('gwLayer') && !countOf('acLayer');
};

const kindsIn = (layers: TopoLayer[]): DeviceKind[] => {
  const kinds: DeviceKind[] = [];
  for (const { name: layerName, members, totalCount } of layers) {
    if (totalCount <= 0) continue;
    for (const member of members) {
      for (const productType of typesOfMember(member)) kinds.push({ ...member, productType, layerName });
    }
  }
  return kinds;
};

/** Returns the tools that the network offers. Unless the context is exact, both ways of managing the network count. */
export const getSkillsByLayers = (
  layers: TopoLayer[],
  contextTags: ContextTag[] = [],
  exactContext = false,
): SkillName[] => {
  const tags = isOneAccessPoint(layers) ? [...contextTags, 'oneAccessPoint'] : contextTags;
  return skillsOf(kindsIn(layers), tags, exactContext);
};

/** Returns the tools of a network of which only the device types are known: each type counts in its usual layer. */
export const getSkillsByProductTypeCountInfos = (
  productTypeCountList: { productType: string; onlineCount: number }[] | null | undefined,
): SkillName[] =>
  skillsOf(
    (productTypeCountList ?? []).map(({ productType, onlineCount }) => ({
      productType,
      onlineCount,
      layerName: layerNameOf(normalizeDevMode(productType)),
    })),
    [],
    false,
  );
