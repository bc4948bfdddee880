import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { getOpMap } from '#/core/routes';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { networkStore } from '#/model/store/networkStore';
import { type Fields, type PageHost, textOf } from './PageHost';
import { plainScreens, screensFor } from './plainScreens';

const otherScreens = new Set(['HomeTabs', 'Login', 'MakeSchemes']);

/** Returns whether the cloud's pages and notices may open a screen by its name: one that needs no parameters. */
export const isOpenToAll = (route: string): boolean =>
  plainScreens.has(route) || otherScreens.has(route) || getOpMap().has(route);

/**
 * Opens the screen of the network with the cloud's id `groupId`, or of the device with the serial number `sn` in it,
 * for a web page that asks for it.
 */
const openNetworkScreen = async (route: string, { sn, groupId }: Fields, host: PageHost) => {
  const network = networkStore
    .queryNetwork()
    .find(({ nimboGroupId }) => nimboGroupId && `${nimboGroupId}` === textOf(groupId));
  if (!network) return toast.showCenterTips(I18n.t('components.noFindNet', { name: textOf(groupId) }));
  const params = { network, fromNimbo: true, localOnly: false };
  if (route === 'NetInfoDetailTabs') {
    // Back leads to the page that has opened it.
    if (!Constant.isHomeApp()) return host.open(route, { ...params, isGotoHome: false });
    // The first tab shows the home that was chosen last.
    store.dispatch(appActions.setLastNet({ lnid: network.lnid, networkName: network.networkName }));
    return host.open('Project');
  }
  host.busy(I18n.t('netInfo.loadingInfo'));
  const { code, msg, data: item } = await getDeviceInfo(network, true, textOf(sn));
  host.busy('');
  if (code || !item) toast.showCenterTips(msg);
  else host.open(Constant.isHomeApp() ? 'WimDetailInfo' : route, { ...params, item });
};

/**
 * Opens a screen that the page names, if it is on the list, or the nearest one that the edition has. If the screen needs
 * a login, the user signs in first. Networks come from the store, not from the page.
 */
export const toAppPages = async (host: PageHost, { routeName, params }: Fields) => {
  const route = textOf(routeName);
  if (['DevDetailInfo', 'NetInfoDetailTabs'].includes(route) && params) {
    return openNetworkScreen(route, params as Fields, host);
  }
  const needsLogin = plainScreens.get(route) && !store.getState().app.nimboAuth;
  if (needsLogin) return logIn(host);
  const isOpen = isOpenToAll(route) && screensFor(route).some((screen) => host.open(screen, { key: screen }));
  if (!isOpen) toast.showCenterTips(I18n.t('components.noSuchPage'));
};

export const logIn = (host: PageHost) => {
  if (!store.getState().app.nimboAuth) host.open('Login');
};
