import type { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** What the network's page gives its tools. */
export type ToolboxProps = {
  network: NetworkRecord;
  /** The page works through the cloud, not on site. */
  fromNimbo: boolean;
  /** What the page has read of the topology. */
  reState?: { topoType?: string; topoInfo?: unknown };
  /** It is the page without scenes, from which the newer one is a tool away. */
  isEarlier?: boolean;
  /** Told when a scene application has been switched on or off. */
  updateApplyStatus?: (update: { name: string; status: boolean }) => void;
};

/** Asks or changes something while the user waits; what it gives follows if he still does. */
export type Job = () => Promise<(() => void) | undefined>;

export type Toolbox = ToolboxProps & {
  /** Called by the tool's screen after it has changed something. */
  onChanged?: () => void;
  /** One job at a time; a failure is told. The user may stop waiting for it, unless it `changes` something. */
  run: (job: Job, changes?: boolean) => void;
  /** Explains that the network has several gateways, which stand in the way of that tool. */
  showGateways: (tool: Parameters<typeof MultiGatewayHandle>[0]['btnType']) => void;
};
