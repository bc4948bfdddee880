/** One kind of room that a scene has, and what a quote for it begins with. */
export type SceneRoomTemplate = {
  /** In the language in which the quote was begun: the customer reads it in the result. */
  name: string;
  number: number;
  /** The people in each room are asked for. */
  isPeopleType?: boolean;
  peopleDefault?: number;
  /** Network sockets in each room. */
  portNumber: number;
  /** Which access points may hang there. */
  isApTypeWall?: boolean;
  isApTypeCelling?: boolean;
  apDefault: 'wall' | 'single' | 'double';
  /** Its people count against the scene's limit. */
  isCounted?: boolean;
};

/** A kind of room as the form holds it. An emptied number is ''. */
export type RoomCondition = {
  index: number;
  selected: boolean;
  name: string;
  number: number | '';
  isPeopleType: boolean;
  staNumber: number | '';
  portNumber: number | '';
  isApTypeWall: boolean;
  isApTypeCelling: boolean;
  apType: 'wall' | 'celling';
  apTypeDetail: 'single' | 'double';
  isCounted: boolean;
};

export type GeneralForm = { area: number; staNumber: number; portNumber: number; bandwidth: number };

export type SwitchForm = { bandWidth: number; isLayerSelect: boolean; is3Layer: boolean; isManage: boolean };

export type GatewayFlag =
  | 'hasFlowControl'
  | 'hasInternetControl'
  | 'hasWechatCertification'
  | 'hasVpn'
  | 'hasAntiRubbingNet'
  | 'hasGuestNet'
  | 'hasAcControl'
  | 'hasMultilWan'
  | 'hasSmartRouting'
  | 'hasAntiProxy'
  | 'hasFirewall'
  | 'hasCwmp';

export type GatewayForm = { bandwidth: number; staNumber: number } & Record<GatewayFlag, boolean>;

/** One kind of room to cover, as the cloud is told. Flags are 0 and 1. */
export type SchemeRoom = {
  name: string;
  number: number;
  isIronGate: number;
  isOutside: number;
  isPassagewayFixing: number;
  isSupportWallAp: number;
  /** 0: wall plate or general place; 1: one band; 2: both. */
  isDoubleFrequencyFirst: number;
  reservePortNum: number;
  length: number;
  /** Square metres, of a general place only. */
  area: number;
  /** People in each room; of a general place all of them. */
  staNumber: number;
  smb_classify?: string;
};

type SwitchNeeds = {
  smb_classify?: string;
  isPOE?: number;
  /** Mbps of a port. */
  bandWidth?: number;
  hasNetworkManager?: number;
  layer?: number;
};

export type GatewayNeeds = {
  /** The device line that the cloud draws from. */
  smb_classify?: string;
  /** Mbps of the Internet line. */
  bandWidth?: number;
  staNumber?: number;
  wanNumber?: number;
  hasAP?: number;
  has3defense?: boolean;
  hasWebCertification?: boolean;
  /** "HUZ" or empty. */
  hasAcControl?: string;
  acFunction?: string;
} & Partial<Record<Exclude<GatewayFlag, 'hasAcControl' | 'hasMultilWan'>, boolean>>;

/** What the customer's site needs. One record goes from step to step, and each fills in its part. */
export type SchemeRequest = {
  projectName: string;
  sceneType: string;
  staNmberMax: number;
  switchIs100M?: boolean;
  bandWidth?: number;
  switchIsLayerSelect?: boolean;
  switchIs3Layer?: boolean;
  switchIsManage?: boolean;
  gatewayBandwidth?: number;
  /** The people that the room step has counted. */
  staNumber?: number;
  sceneReq: {
    gateways: GatewayNeeds;
    switchs: SwitchNeeds;
    aps: { floor: number; roomsNameList: SceneRoomTemplate[]; rooms: SchemeRoom[] };
  };
  /** When it was begun. The cloud gets neither this nor the forms, which are as they were left. */
  begun: number;
  answers: {
    rooms?: RoomCondition[];
    general?: GeneralForm;
    switchs?: SwitchForm;
    gateway?: GatewayForm;
    name?: string;
  };
};

export type SimilarModel = { model: string; shotDesc?: string; descurl?: string; marketPrice: number };

/** One row of a quote. */
export type SchemeDeviceRow = {
  /** Unique over both lists of a quote. */
  index: number;
  /** The device class. Rows of the user's own have "自定义" in it. */
  type: string;
  model: string;
  num?: number;
  /** Of rows of the user's own. */
  unit?: string;
  /** List price of one. -1: the cloud withholds it. Text where the user typed it. */
  marketPrice: number | string;
  /** Cost price of one. -1: withheld; 0: to be asked for. */
  channelPrice: number | string;
  selected: boolean;
  room?: { name: string; number: number };
  shotDesc?: string;
  descurl?: string;
  similarList?: SimilarModel[];
};

/** A quote as the cloud stores it. It may have more fields, which a save sends back as they came. */
export type SchemeResult = {
  status_code?: number;
  schemeId: string | number;
  projectName?: string;
  sceneType?: string;
  sceneId?: string | number;
  devices: SchemeDeviceRow[];
  /** Rows of the user's own. */
  selfdefine_devices?: SchemeDeviceRow[];
  wirelessSchemeFeatures?: string;
  switchSchemeFeatures?: string;
  gatewaySchemeFeatures?: string;
  /** The quote as a web page, and as a spreadsheet. Empty: there is none. */
  shareUrl?: string;
  xlsShareUrl?: string;
  /** False: prices are hidden from the customer. */
  isShowPrice?: boolean;
};

/** A row of the list of saved quotes. */
export type SchemeListEntry = {
  schemeId: string | number;
  projectName?: string;
  /** Shown as the cloud writes it. */
  createTime?: string;
  sceneType?: string;
  shareUrl?: string;
};
