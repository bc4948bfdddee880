/** One kind of room in a scene, with the initial values of its form. */
export type SceneRoomTemplate = {
  /** In the language in which the quote was begun: the customer reads it in the quote. */
  name: string;
  number: number;
  /** Asks for the people in each room. */
  isPeopleType?: boolean;
  peopleDefault?: number;
  /** Network sockets in each room. */
  portNumber: number;
  /** Which access points can be mounted there. */
  isApTypeWall?: boolean;
  isApTypeCelling?: boolean;
  apDefault: 'wall' | 'single' | 'double';
  /** Its people count for the scene's limit. */
  isCounted?: boolean;
};

/** The form for one kind of room. An empty number is ''. */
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

/** One kind of room in the cloud's form. Flags are 0 and 1. */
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
  /** In square metres. Only for a general place. */
  area: number;
  /** People in each room, or in the whole of a general place. */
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
  /** The line of devices that the cloud chooses from. */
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

/** What the customer's site needs. Each step fills in its part. */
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
  /** The number of people from the room step. */
  staNumber?: number;
  sceneReq: {
    gateways: GatewayNeeds;
    switchs: SwitchNeeds;
    aps: { floor: number; roomsNameList: SceneRoomTemplate[]; rooms: SchemeRoom[] };
  };
  /** When it was begun. Not sent to the cloud. */
  begun: number;
  /** The forms of the steps, as the user left them. Not sent to the cloud. */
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
  /** The device class. It contains "自定义" in the user's own rows. */
  type: string;
  model: string;
  num?: number;
  /** Only in the user's own rows. */
  unit?: string;
  /** List price of one device. -1: the cloud withholds it. A text if the user has typed it. */
  marketPrice: number | string;
  /** Cost price of one device. -1: withheld. 0: ask the sales people. */
  channelPrice: number | string;
  selected: boolean;
  room?: { name: string; number: number };
  shotDesc?: string;
  descurl?: string;
  similarList?: SimilarModel[];
};

/** A quote as the cloud stores it. Other fields that it has are sent back unchanged. */
export type SchemeResult = {
  status_code?: number;
  schemeId: string | number;
  projectName?: string;
  sceneType?: string;
  sceneId?: string | number;
  devices: SchemeDeviceRow[];
  /** The user's own rows. */
  selfdefine_devices?: SchemeDeviceRow[];
  wirelessSchemeFeatures?: string;
  switchSchemeFeatures?: string;
  gatewaySchemeFeatures?: string;
  /** Address of the quote as a web page. Empty if there is none. */
  shareUrl?: string;
  /** Address of the quote as a spreadsheet. Empty if there is none. */
  xlsShareUrl?: string;
  /** False: prices are hidden from the customer. */
  isShowPrice?: boolean;
};

/** A row of the list of saved quotes. */
export type SchemeListEntry = {
  schemeId: string | number;
  projectName?: string;
  /** As text, in the cloud's format. */
  createTime?: string;
  sceneType?: string;
  shareUrl?: string;
};
