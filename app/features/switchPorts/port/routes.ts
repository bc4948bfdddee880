import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { SwitchPort } from '#/services/switch/SwitchPort';

declare module '#/core/navigation' {
  interface Routes {
    /** The callbacks are the switch's page's. */
    DevDetailPortInfo: SwitchScreenParams & {
      selPortData: SwitchPort;
      localOnly?: boolean;
      /** The switch's open alarms; none on site. */
      diagnosisInfo?: object[];
      scene?: unknown;
      isSupportPoe?: boolean;
      /** Begins with the question what hangs on the port. */
      isSetDevLink?: boolean;
      onPressRefsh?: (kind?: string, delay?: number) => unknown;
      getPortsConfAll?: () => unknown;
      getPortLinkType?: () => unknown;
      restartPort?: (port: SwitchPort) => unknown;
    };
    DevDetailInfoSet: SwitchScreenParams & { localOnly?: boolean };
    DevDetailCable: SwitchScreenParams & { portListArr: SwitchPort[] };
  }
}

const later = { screen: lazyScreen(() => import('#/components/screen/LaterPage')) };

export const switchPortRoutes = {
  default: { default: { DevDetailPortInfo: later, DevDetailInfoSet: later, DevDetailCable: later } },
} satisfies ModuleScreenMap;
