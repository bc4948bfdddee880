import type { ImageSourcePropType } from 'react-native';
import { internetPicture } from '#/model/catalog/pictures';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getRealTopoDataCloud, type TopoNode } from '#/services/cloud/topology';

/** A node as it is drawn. */
type RealTopoNode = Omit<TopoNode, 'children'> & {
  productClassImg: ImageSourcePropType;
  children: RealTopoNode[];
  /** Only on the root, which is the Internet: how many tiers the tree has. */
  level?: number;
};

const withPictures = ({ children, ...node }: TopoNode): RealTopoNode => ({
  ...node,
  productClassImg: deviceTypeImg(node.productClass),
  children: (children ?? []).map(withPictures),
});

const depthOf = ({ children }: RealTopoNode): number => 1 + Math.max(0, ...children.map(depthOf));

/**
 * Reads from the cloud how the network's devices are connected, as a tree below the Internet. `data` is null if the
 * cloud can't tell.
 */
export const getRealTopoData = async (
  network: NetworkRecord,
): Promise<{ code?: number; msg: string; data: RealTopoNode | null; isAllOffline: boolean }> => {
  const { nimboGroupId } = network;
  if (!nimboGroupId) return { msg: '', data: null, isAllOffline: false };
  const reply = await callInTenant(network, () => getRealTopoDataCloud(nimboGroupId));
  const { code, msg } = reply;
  if (!reply.success || !reply.data) return { code, msg, data: null, isAllOffline: false };
  const root = withPictures(reply.data);
  const isAllOffline = root.children.length > 0 && root.children[0]?.onlineStatus !== 'ON';
  return {
    code,
    msg,
    isAllOffline,
    data: { ...root, productClassImg: internetPicture(!isAllOffline), level: depthOf(root) },
  };
};
