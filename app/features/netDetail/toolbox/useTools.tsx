import { useId, useRef, useState, useSyncExternalStore } from 'react';
import { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import { useWrite } from '#/core/changes/useWrite';
import { queryClient } from '#/core/useRead';
import { stateKey } from '../networkPage/readNetwork';
import { useUplink } from '../widgets/useUplink';
import type { Job, Toolbox, ToolboxProps } from './Toolbox';
import { Waiting } from './Waiting';

const runJob = (job: Job) => job();
const showNext = (next?: () => void) => next?.();

const queryCache = queryClient.getQueryCache();
const watchReads = (onChange: () => void) => queryCache.subscribe(onChange);

/**
 * Returns why the phone doesn't reach the cloud, if it doesn't. From afar, that is why the page's own read of the network
 * has failed.
 */
const useCloudFault = (props: ToolboxProps): Error | undefined => {
  const { network, fromNimbo } = props;
  const { cloudFault } = useUplink(props);
  const readFault = useSyncExternalStore(watchReads, () => queryClient.getQueryState(stateKey(network, true))?.error);
  return fromNimbo ? (readFault ?? undefined) : cloudFault;
};

/**
 * Returns what the tools of a page need to run (`toolbox`), and an `overlay` for the page. The overlay covers the page
 * while a tool runs, and warns if a tool can't run because the network has several gateways. Only one change runs at a
 * time. The user can stop waiting for a tool that only reads.
 */
export const useTools = (props: ToolboxProps) => {
  const [gatewaysFor, showGateways] = useState<Parameters<Toolbox['showGateways']>[0]>();
  const name = `tools ${props.network.lnid}`;
  const change = useWrite(runJob, [], showNext, { name });

  // A read that the user no longer waits for doesn't block the next one, here or in another part of the page: each gets
  // a name of its own.
  const id = useId();
  const [stopCount, setStopCount] = useState(0);
  const latestStopCount = useRef(stopCount);
  const read = useWrite(runJob, [], showNext, { name: `${name} ${id} ${stopCount}` });
  const stopReading = () => setStopCount(++latestStopCount.current);
  const runRead = (job: Job) =>
    read.run(async () => {
      const countBefore = latestStopCount.current;
      try {
        return await job();
      } catch (error) {
        const isStopped = latestStopCount.current !== countBefore;
        if (!isStopped) throw error;
      }
    });

  const run: Toolbox['run'] = (job, changes) => (changes ? change.run : runRead)(job);
  const cloudFault = useCloudFault(props);
  const toolbox: Toolbox = { ...props, cloudFault, run, showGateways };
  const overlay = (
    <>
      {change.isBusy ? <Waiting /> : null}
      {read.isBusy && !change.isBusy ? <Waiting onStop={stopReading} /> : null}
      <MultiGatewayHandle
        visible={!!gatewaysFor}
        btnType={gatewaysFor}
        deviceList={props.network.gwLayerDevices}
        network={props.network}
        onClose={() => showGateways(undefined)}
      />
    </>
  );
  return { toolbox, overlay };
};
