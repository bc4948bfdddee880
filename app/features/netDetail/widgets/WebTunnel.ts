import { useEffect } from 'react';
import { createMasterDeviceWebTunnel } from '#/services/cloud/webTunnels';
import type { DetailWidgetProps } from './DetailWidgetProps';

type Props = Pick<DetailWidgetProps, 'network'> & { fromNimbo?: boolean };

/** Opens the tunnels to the main devices before a tool needs them. Draws nothing. */
export function WebTunnel({ network, fromNimbo = true }: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit, whatever becomes of the record
  useEffect(() => {
    if (fromNimbo) createMasterDeviceWebTunnel(network).catch(() => {});
  }, []);
  return null;
}
