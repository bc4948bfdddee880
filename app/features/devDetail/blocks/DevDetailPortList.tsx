import { type PortListProps, PortTable } from './PortTable';

/** The list of ports of a switch with a single board. */
export function DevDetailPortList(props: PortListProps & { ipcWarnPort?: number[] }) {
  if (!props.portListArr.length) return null;
  return <PortTable {...props} nameOf={({ order }) => `${order}`} />;
}
