import type { ProductType } from '#/core/productTypes';

export type Counts = { onlineCount: number; offlineCount: number; totalCount: number };

/** The devices of one model within a product type. */
export type ProductClassCount = Counts & {
  productClass: string;
  productType: string;
  commonType: string;
  /** The distinct software versions, in the order in which they were seen. */
  softVersionList: string[];
};

/** The devices of one product type within a network. */
export type ProductTypeCount = Counts & {
  productType: string;
  /** Absent on entries made from the cloud's summaries. */
  commonType?: string;
  /** A glyph of the icon font. */
  iconName: string;
  productClassList?: ProductClassCount[];
};

export type LayerName = 'gwLayer' | 'acLayer' | 'switchLayer' | 'apLayer' | 'pykLayer' | 'unknownLayer';

/** The devices of one model within a layer. */
export type LayerMember = Counts & { deviceType: string; productClass: string; productType: string };

/** One of the six layers of a network's topology, which always come in the order of `LayerName`. */
export type TopoLayer = Counts & { index: number; name: LayerName; members: LayerMember[] };

type PerKind<Kind extends string> = Record<`${'online' | 'offline' | 'total'}${Kind}`, number>;

/** Sums over a network's product types; `oflineCount` is spelled as the stored records have it. */
export type DeviceKindCounts = PerKind<NonNullable<ProductType['countedAs']> | 'Unknow'> & {
  totalCount: number;
  onlineCount: number;
  oflineCount: number;
};

/** The shape of a network: gateway with access points, gateway alone, access points alone, anything else. */
export type TopoType = 'vuap' | 'vu' | 'ap' | 'none';

/** One block of the topology drawing. */
export type TopoDrawItem = Counts & {
  /** The name under which `deviceTypeImg` finds the picture. */
  imgUri: string;
  /** The caption. */
  imgName: string;
  levelType: LayerName;
  /** Empty for a block that stands for a group of models. */
  productClass: string;
};
