import { emptyLayers } from '#/model/topology/layers';
import type { LayerName } from '#/model/topology/TopoLayer';
import { hasSkill, skillNames } from './skillNames';
import { alwaysGranted, grantedLocally, grantedRemotely, skillRules } from './skillRules';
import { getSkillsByLayers, getSkillsByProductTypeCountInfos } from './skills';

/** Layers that hold one device of the type each, with its model where that matters; `-` before the type: offline. */
const layersOf = (devices: Partial<Record<LayerName, string>>) =>
  emptyLayers().map((layer) => {
    const type = devices[layer.name];
    if (!type) return layer;
    const counts = { onlineCount: type.startsWith('-') ? 0 : 1, offlineCount: 0, totalCount: 1 };
    const [productType = '', model = productType] = type.replace('-', '').split(' ');
    return { ...layer, ...counts, members: [{ ...counts, productType, productClass: model, deviceType: model }] };
  });

test('each skill can be had', () => {
  const granted = [...skillRules.values()].flat().filter((rule) => !rule.forbidden);
  const all = [...granted.map((rule) => rule.content), ...alwaysGranted, ...grantedLocally, ...grantedRemotely];
  expect(new Set(all)).toEqual(new Set(Object.keys(skillNames)));
});

test('a network without devices has what every network has', () => {
  expect(getSkillsByLayers(emptyLayers(), ['remoteOnly'])).toEqual([
    ...alwaysGranted,
    ...grantedLocally,
    ...grantedRemotely,
  ]);
  expect(getSkillsByLayers(emptyLayers(), ['localOnly'], true)).toEqual([...alwaysGranted, ...grantedLocally]);
});

test.each<[string, Partial<Record<LayerName, string>>, string[], string[]]>([
  ['an access point', { apLayer: 'KIV' }, ['configWifi', 'roamingTuning', 'wanControl'], ['flowControl', 'loopCheck']],
  ['one that became the router', { gwLayer: 'KIV', apLayer: 'KIV' }, ['wanControl', 'lanControl'], ['flowControl']],
  ['one behind a gateway', { gwLayer: 'GATEWAY', apLayer: 'KIV' }, ['internetAccess'], ['blockApp', 'flowControl']],
  ['a second home router', { gwLayer: 'WIM', apLayer: 'WIM' }, ['roamingTuning', 'netRoaming'], ['flowControl']],
  ['a gateway with radios', { gwLayer: 'VUX VU60W' }, ['countryCode', 'channelOptimize'], ['roamingTuning']],
  ['one that is offline', { apLayer: '-KIV' }, ['offlineCheck'], ['configWifi', 'reboot']],
  ['one in another layer', { unknownLayer: 'KIV' }, ['configWifi'], ['roamingTuning', 'sceneAP']],
  ['one offline beside a gateway', { gwLayer: 'VUX', apLayer: '-KIV' }, ['wanControl', 'configWifi'], ['countryCode']],
  ['one under an enterprise controller', { acLayer: 'AC', apLayer: 'KIV' }, ['configWifi'], ['roamingTuning']],
  ['one beside it, led by a gateway', { gwLayer: 'VUX', acLayer: 'AC', apLayer: 'KIV' }, ['roamingTuning'], []],
  ['enterprise devices', { gwLayer: 'GATEWAY', acLayer: 'AC', apLayer: 'AP' }, ['reboot'], ['timedReboot']],
  ['a switch', { switchLayer: 'LOQ' }, ['loopCheck', 'loqConflictCheck'], ['configWifi', 'vpnConfig']],
])('%s decides what is offered', (_, devices, offered, missing) => {
  const skills = getSkillsByLayers(layersOf(devices));
  expect(offered.filter((skill) => !hasSkill(skills, skill))).toEqual([]);
  expect(missing.filter((skill) => hasSkill(skills, skill))).toEqual([]);
});

test('types alone offer the same as layers', () => {
  const layers = layersOf({ gwLayer: 'VUX', switchLayer: '-LOQ', apLayer: 'KIV' });
  const types = layers.flatMap(({ members }) => members);
  expect(getSkillsByProductTypeCountInfos(types)).toEqual(getSkillsByLayers(layers));
  expect(hasSkill(undefined, 'reboot')).toBe(false);
});
