import { type PortListProps, PortTable } from './PortTable';

/** The ports of a switch with one panel, one by one. */
export function DevDetailPortList(props: PortListProps & { ipcWarnPort?: number[] }) {
  if (!props.portListArr.length) return null;
  return <PortTable {...props} nameOf={({ order }) => `${order}`} />;
}
