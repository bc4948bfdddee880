import { memoControl } from '#/components/kit/memoControl';
import { type PortListProps, PortTable } from './PortTable';

/** The list of ports of a switch with a single board. */
export const DevDetailPortList = memoControl((props: PortListProps & { ipcWarnPort?: number[] }) =>
  props.portListArr.length ? <PortTable {...props} /> : null,
);
