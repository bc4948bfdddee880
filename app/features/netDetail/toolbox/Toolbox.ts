import type { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** What the network's page gives its tools. */
export type ToolboxProps = NetworkTarget & {
  /** What the page has read of the topology. */
  reState?: { topoType?: string; topoInfo?: unknown };
  /** The page without scenes, where a tool opens the newer one. */
  isEarlier?: boolean;
  /** Called when a scene application was switched on or off. */
  updateApplyStatus?: (update: { name: string; status: boolean }) => void;
};

/** Reads or changes something while the user waits. If he still does then, the returned function runs. */
export type Job = () => Promise<(() => void) | undefined>;

export type Toolbox = ToolboxProps & {
  /** Why the phone couldn't reach the cloud when it last tried. */
  cloudFault?: Error;
  /** The key of the tool that the user has pressed. */
  tool?: string;
  /** Called by the tool's screen after it has changed something. */
  onChanged?: () => void;
  /** Runs one job at a time, and shows its error. The user may stop waiting, unless it `changes` something. */
  run: (job: Job, changes?: boolean) => void;
  /** Explains that the tool needs a single gateway. */
  showGateways: (tool: Parameters<typeof MultiGatewayHandle>[0]['btnType']) => void;
};
