import { I18n } from '#/core/text/I18n';
import { listed } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import type { Layer3Switch } from '../layer3/interfaces';
import { isDefault, lostRoutes, readRoutes, staticRoutesKey } from './staticRoutes';

/** Returns a warning about the static routes that a change of an interface breaks, or '' if none are known. */
export const useLostRoutes = (device: Layer3Switch) => {
  const { data } = useRead(staticRoutesKey(device.item, `${device.fromNimbo}`), () => readRoutes(device));
  return (before: L3InterfaceEntry, after?: L3InterfaceEntry): string => {
    const routes = lostRoutes(data?.l3StaticRouteList ?? [], before, after);
    if (!routes.length) return '';
    const targets = routes.map((route) =>
      isDefault(route) ? I18n.t('components.internet') : `${route.target}/${route.netmask}`,
    );
    return I18n.t('switch.l3RoutesLost', { targets: listed([...new Set(targets)]) });
  };
};
