import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Alarm } from '#/services/switch/cloud/care';
import type { FlowSample } from '#/services/switch/cloud/ports';
import type { SwitchPort } from '#/services/switch/SwitchPort';

declare module '#/core/navigation' {
  interface Routes {
    /** The callbacks belong to the switch's page. */
    DevDetailPortInfo: SwitchScreenParams & {
      selPortData: SwitchPort;
      localOnly?: boolean;
      /** The switch's open alarms. Only through the cloud. */
      diagnosisInfo?: Alarm[];
      scene?: unknown;
      isSupportPoe?: boolean;
      /** First asks which device is connected. */
      isSetDevLink?: boolean;
      /** The port's recent traffic, if it is known already. */
      flowData?: FlowSample[];
      onPressRefsh?: (kind?: string, delay?: number) => unknown;
      getPortLinkType?: () => unknown;
      restartPort?: (port: SwitchPort) => unknown;
    };
    DevDetailInfoSet: SwitchScreenParams & {
      selAliasData: SwitchPort;
      localOnly?: boolean;
      /** The scene of the network, which then sets the VLANs itself. */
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
