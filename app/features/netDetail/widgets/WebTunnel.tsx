import { useEffect } from 'react';
import { createMasterDeviceWebTunnel } from '#/services/cloud/webTunnels';
import type { DetailWidgetProps } from './DetailWidgetProps';

/** Draws nothing: opens the ways to the main devices before a tool needs them. */
export function WebTunnel({ network, fromNimbo = true }: Pick<DetailWidgetProps, 'network'> & { fromNimbo?: boolean }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each visit, whatever becomes of the record
  useEffect(() => {
    if (fromNimbo) createMasterDeviceWebTunnel(network).catch(() => {});
  }, []);
  return null;
}
