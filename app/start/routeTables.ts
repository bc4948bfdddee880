import { pageDemoRoutes, uiDemoRoutes } from '#/components/demo/routes';
import { Constant } from '#/core/constants/Constant';
import { lazyScreen } from '#/core/lazyScreen';
import type { RouteName } from '#/core/navigation';
import type { ModuleScreenMap, NamesIn } from '#/core/routes';
import { accountRoutes } from '#/features/account/routes';
import { appPagesRoutes } from '#/features/appPages/routes';
import { bridgeDeviceRoutes } from '#/features/bridges/device/routes';
import { bridgeRoutes } from '#/features/bridges/routes';
import { aclRoutes } from '#/features/clients/access/routes';
import { appBlockRoutes } from '#/features/clients/appBlock/routes';
import { ipManageRoutes } from '#/features/clients/ip/routes';
import { staToolRoutes } from '#/features/clients/routes';
import { staffCompanyRoutes } from '#/features/company/routes';
import { conflictRoutes } from '#/features/conflict/routes';
import { createNetRoutes } from '#/features/createNet/routes';
import { configureRoutes } from '#/features/createNetDefault/configure/routes';
import { joinRoutes } from '#/features/createNetDefault/join/routes';
import { cloudDeviceRoutes } from '#/features/devDetail/cloud/routes';
import { controllerRoutes } from '#/features/devDetail/controller/routes';
import { devDetailRoutes } from '#/features/devDetail/routes';
import { diagnosticsRoutes } from '#/features/diagnostics/routes';
import { netCheckRoutes } from '#/features/diagnostics/walk/routes';
import { olderBridgeRoutes } from '#/features/legacyBridges/projects/routes';
import { olderBridgeSetupRoutes } from '#/features/legacyBridges/setup/routes';
import { olderBridgeToolRoutes } from '#/features/legacyBridges/tools/routes';
import { netPagesRoutes } from '#/features/netDetail/pages/routes';
import { netDetailRoutes } from '#/features/netDetail/routes';
import { cameraRoutes } from '#/features/netServices/cameras/routes';
import { scanWifiRoutes } from '#/features/netServices/posters/routes';
import { printerRoutes } from '#/features/netServices/printers/routes';
import { vpnRoutes } from '#/features/netServices/vpn/routes';
import { alarmRoutes } from '#/features/netSettings/alarms/routes';
import { cloudWifiRoutes } from '#/features/netSettings/cloudWifi/routes';
import { netSettingsRoutes } from '#/features/netSettings/routes';
import { netShareRoutes } from '#/features/netShare/routes';
import { messageCenterRoutes } from '#/features/notices/routes';
import { subAccountRoutes } from '#/features/partner/accounts/routes';
import { activityRoutes, checkInRoutes } from '#/features/partner/checkIn/routes';
import { workshopRoutes } from '#/features/partner/events/routes';
import { partnerRoutes } from '#/features/partner/members/routes';
import { projectHomeRoutes, type TabRoutes } from '#/features/projectHome/routes';
import { customTunnelRoutes } from '#/features/sceneApps/access/routes';
import { communityRoutes } from '#/features/sceneApps/community/routes';
import { bandWidthMonitorRoutes, policyRouteRoutes } from '#/features/sceneApps/lines/routes';
import { sceneEditorRoutes } from '#/features/sceneConfig/editors/routes';
import { scenePageRoutes } from '#/features/sceneConfig/pages/routes';
import { sceneWizardRoutes } from '#/features/sceneConfig/wizard/routes';
import { deliveryRoutes } from '#/features/schemes/delivery/routes';
import { schemeRoutes } from '#/features/schemes/making/routes';
import { schemeResultRoutes } from '#/features/schemes/result/routes';
import { searchRoutes } from '#/features/search/routes';
import { smartSceneAreaRoutes } from '#/features/smartScene/area/routes';
import { smartSceneEditorRoutes } from '#/features/smartScene/editors/routes';
import { introductionRoutes } from '#/features/smartScene/introduction/routes';
import { businessMapRoutes } from '#/features/smartScene/topology/routes';
import { switchPortRoutes } from '#/features/switchPorts/port/routes';
import { portToolRoutes } from '#/features/switchPorts/tools/routes';
import { switchVlanRoutes } from '#/features/switchTools/device/routes';
import { switchNetworkRoutes } from '#/features/switchTools/network/routes';
import { upgradeRoutes } from '#/features/upgrade/routes';
import { fiveGfirstRoutes, loadBalanceRoutes } from '#/features/wireless/balance/routes';
import { cloudOptimizeRoutes } from '#/features/wireless/cloud/routes';
import { highDensityRoutes } from '#/features/wireless/density/routes';
import { zarRoutes } from '#/features/wireless/oneKey/routes';
import { roamingTestRoutes, roamOptimizeRoutes } from '#/features/wireless/roaming/routes';
import { optimizeRoutes } from '#/features/wireless/routes';
import { homeAccountRoutes } from '#/home/account/routes';
import { homeClientRoutes } from '#/home/devices/client/routes';
import { homeDevInfoRoutes } from '#/home/devices/routes';
import { guardRoutes } from '#/home/guard/routes';
import { healthModeRoutes } from '#/home/scene/health/routes';
import { gameAccelerateRoutes, smartViewRoutes } from '#/home/scene/routes';
import { homeServiceRoutes } from '#/home/services/routes';
import { homeMeshRoutes, homeSetupRoutes } from '#/home/setup/routes';
import { type HomeTabRoutes, homeStackRoutes } from '#/home/shell/routes';

/** The developers' gallery of the controls. */
const gallery = {
  default: {
    default: {
      KitDemo: { screen: lazyScreen(() => import('#/components/demo/KitDemo')) },
      comonComponents: { screen: lazyScreen(() => import('#/components/demo/ComonComponents')) },
    },
  },
} satisfies ModuleScreenMap;

const everywhere = [
  uiDemoRoutes,
  pageDemoRoutes,
  gallery,
  accountRoutes,
  appPagesRoutes,
  staffCompanyRoutes,
  netDetailRoutes,
  netPagesRoutes,
  netSettingsRoutes,
  alarmRoutes,
  cloudWifiRoutes,
  netShareRoutes,
  conflictRoutes,
  staToolRoutes,
  aclRoutes,
  appBlockRoutes,
  ipManageRoutes,
  switchPortRoutes,
  portToolRoutes,
  switchVlanRoutes,
  switchNetworkRoutes,
  createNetRoutes,
  joinRoutes,
  configureRoutes,
  devDetailRoutes,
  cloudDeviceRoutes,
  controllerRoutes,
  diagnosticsRoutes,
  netCheckRoutes,
  messageCenterRoutes,
  upgradeRoutes,
  optimizeRoutes,
  roamingTestRoutes,
  roamOptimizeRoutes,
  cloudOptimizeRoutes,
  zarRoutes,
  fiveGfirstRoutes,
  loadBalanceRoutes,
  highDensityRoutes,
  cameraRoutes,
  sceneEditorRoutes,
  scenePageRoutes,
  sceneWizardRoutes,
  smartSceneAreaRoutes,
  printerRoutes,
  scanWifiRoutes,
  vpnRoutes,
  customTunnelRoutes,
  communityRoutes,
  introductionRoutes,
  smartSceneEditorRoutes,
  businessMapRoutes,
  bandWidthMonitorRoutes,
  policyRouteRoutes,
  bridgeRoutes,
  bridgeDeviceRoutes,
  olderBridgeRoutes,
  olderBridgeSetupRoutes,
  olderBridgeToolRoutes,
  schemeRoutes,
  schemeResultRoutes,
  deliveryRoutes,
] as const;
const forInstallers = [
  projectHomeRoutes,
  searchRoutes,
  activityRoutes,
  checkInRoutes,
  partnerRoutes,
  subAccountRoutes,
  workshopRoutes,
] as const;
const forHomes = [
  homeStackRoutes,
  homeSetupRoutes,
  homeMeshRoutes,
  guardRoutes,
  homeClientRoutes,
  homeAccountRoutes,
  gameAccelerateRoutes,
  smartViewRoutes,
  healthModeRoutes,
  homeDevInfoRoutes,
  homeServiceRoutes,
] as const;

/** The screens of all areas. Later tables replace screens of the same name. */
export const routeTables = (): ModuleScreenMap[] => [
  ...everywhere,
  ...(Constant.isHomeApp() ? forHomes : forInstallers),
];

type Tables = typeof everywhere | typeof forInstallers | typeof forHomes;
type MissingRoute = Exclude<RouteName, NamesIn<Tables[number]> | keyof TabRoutes | keyof HomeTabRoutes>;
// The compiler names here every declared route that has no screen.
({}) satisfies Record<MissingRoute, unknown>;
