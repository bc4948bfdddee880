import { useRef, useState } from 'react';
import { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import { useWrite } from '#/core/changes/useWrite';
import type { Job, Toolbox, ToolboxProps } from './Toolbox';
import { Waiting } from './Waiting';

const begin = (job: Job) => job();
const showResult = (follow?: () => void) => follow?.();

/** Runs one job of the page's tools at a time, and covers the page meanwhile. */
export const useTools = (props: ToolboxProps) => {
  const [gatewaysFor, showGateways] = useState<Parameters<Toolbox['showGateways']>[0]>();
  const name = `tools ${props.network.lnid}`;
  const change = useWrite(begin, [], showResult, { name });
  // A read that the user no longer waits for doesn't block the next one, which gets another name.
  const [stopped, setStopped] = useState(0);
  const latest = useRef(stopped);
  const question = useWrite(begin, [], showResult, { name: `${name} ${stopped}` });
  const stop = () => setStopped(++latest.current);
  const ask = (job: Job) =>
    question.run(async () => {
      const mine = latest.current;
      try {
        return await job();
      } catch (error) {
        if (latest.current === mine) throw error;
      }
    });
  const run: Toolbox['run'] = (job, changes) => (changes ? change.run : ask)(job);
  const toolbox: Toolbox = { ...props, run, showGateways };
  const overlay = (
    <>
      {change.isBusy ? <Waiting /> : question.isBusy ? <Waiting onStop={stop} /> : null}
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
