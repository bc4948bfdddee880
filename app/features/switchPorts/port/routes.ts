import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Alarm } from '#/services/switch/cloud/care';
import type { FlowSample } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';

declare module '#/core/navigation' {
  interface Routes {
    /** The callbacks are the switch's page's. */
    DevDetailPortInfo: SwitchScreenParams & {
      selPortData: SwitchPort;
      localOnly?: boolean;
      /** The switch's open alarms; none on site. */
      diagnosisInfo?: Alarm[];
      scene?: unknown;
      isSupportPoe?: boolean;
      /** Begins with the question what hangs on the port. */
      isSetDevLink?: boolean;
      /** What the port carried lately, when that is known already. */
      flowData?: FlowSample[];
      onPressRefsh?: (kind?: string, delay?: number) => unknown;
      getPortLinkType?: () => unknown;
      restartPort?: (port: SwitchPort) => unknown;
    };
    DevDetailInfoSet: SwitchScreenParams & {
      selAliasData: SwitchPort;
      localOnly?: boolean;
      /** What a scene programme made of the network; it then sees to the VLANs itself. */
      scene?: unknown;
      isSupportPoe?: boolean;
    };
    DevDetailCable: SwitchScreenParams & { portListArr: SwitchPort[] };
  }
}

export const switchPortRoutes = {
  default: {
    default: {
      DevDetailPortInfo: { screen: lazyScreen(() => import('./DevDetailPortInfo')) },
      DevDetailInfoSet: { screen: lazyScreen(() => import('./DevDetailInfoSet')) },
      DevDetailCable: { screen: lazyScreen(() => import('./DevDetailCable')) },
    },
  },
} satisfies ModuleScreenMap;
