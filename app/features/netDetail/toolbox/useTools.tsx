import { useState } from 'react';
import { MultiGatewayHandle } from '#/components/network/MultiGatewayHandle';
import { LoadingModal } from '#/components/overlay/LoadingModal';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import type { Job, Toolbox, ToolboxProps } from './Toolbox';

/** What the tools of a page share: one job at a time, and what stands above the page meanwhile. */
export const useTools = (props: ToolboxProps) => {
  const [gatewaysFor, showGateways] = useState<Parameters<Toolbox['showGateways']>[0]>();
  const { run, isBusy } = useWrite(
    (job: Job) => job(),
    [],
    (follow) => follow?.(),
    `tools ${props.network.lnid}`,
  );
  const toolbox: Toolbox = { ...props, run, showGateways };
  const overlay = (
    <>
      <LoadingModal visible={isBusy} txt={I18n.t('NetInfoDetail.loadingData')} />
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
