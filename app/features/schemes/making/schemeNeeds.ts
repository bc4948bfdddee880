import { schemeEdition } from './schemeEdition';
import type {
  GatewayFlag,
  GatewayForm,
  GatewayNeeds,
  GeneralForm,
  RoomCondition,
  SchemeRequest,
  SchemeRoom,
  SwitchForm,
} from './schemeRecords';
import { roomsNameList, type SchemeScene } from './schemeScenes';

// The initial forms of the steps, and their conversion for the cloud.

/**
 * Returns the request for a quote before the user has answered anything. `hasSeveralSteps`: he will answer the
 * questions of several steps, and the request begins with what suits the kind of place. Otherwise he only answers a few
 * questions about the whole place.
 */
export const requestFor = (scene: SchemeScene, hasSeveralSteps: boolean): SchemeRequest => {
  const { type, staNmberMax } = scene;
  const { switchIs100M, bandWidth, switchIsLayerSelect, switchIs3Layer, switchIsManage, gatewayBandwidth } = scene;
  const { deviceType } = schemeEdition();
  const deviceLine = () => (hasSeveralSteps && deviceType ? { smb_classify: deviceType } : {});
  return {
    projectName: '',
    sceneType: type,
    staNmberMax,
    ...(hasSeveralSteps &&
      ({
        switchIs100M,
        bandWidth,
        switchIsLayerSelect,
        switchIs3Layer,
        switchIsManage,
        gatewayBandwidth,
      } satisfies Partial<SchemeRequest>)),
    sceneReq: {
      gateways: deviceLine(),
      switchs: deviceLine(),
      aps: { floor: 1, roomsNameList: roomsNameList(scene), rooms: [] },
    },
    begun: Date.now(),
    answers: {},
  };
};

/** Returns the initial form about a place's rooms: all kinds of rooms that it may have, with their usual values. */
export const roomForm = ({ sceneReq }: SchemeRequest): RoomCondition[] => {
  const { choosesBands } = schemeEdition();
  return sceneReq.aps.roomsNameList.map((room, index) => ({
    index,
    selected: true,
    name: room.name,
    number: room.number,
    isPeopleType: !!room.isPeopleType,
    staNumber: (room.isPeopleType && room.peopleDefault) || 1,
    portNumber: room.portNumber,
    isApTypeWall: !!room.isApTypeWall,
    isApTypeCelling: !!room.isApTypeCelling,
    apType: room.apDefault === 'wall' ? 'wall' : 'celling',
    // If the user can't choose the bands, an access point that moves from the wall to the ceiling keeps both.
    apTypeDetail: room.apDefault === 'double' || (room.apDefault === 'wall' && !choosesBands) ? 'double' : 'single',
    isCounted: !!room.isCounted,
  }));
};

/** Returns the number of people in the rooms that count for the scene's limit. */
export const peopleIn = (rooms: RoomCondition[]): number =>
  rooms
    .filter(({ selected, isCounted }) => selected && isCounted)
    .reduce((sum, { number, staNumber }) => sum + Number(number) * Number(staNumber), 0);

/**
 * Returns the rooms that the user has chosen in the form, as the cloud expects them in the request for a quote.
 * `smb_classify`: the product line from which the cloud chooses devices; without it, the cloud chooses from all.
 */
export const schemeRooms = (form: RoomCondition[], smb_classify?: string): SchemeRoom[] => {
  const { unaskedRoomAnswer, wallPlateBandChoice } = schemeEdition();
  return form
    .filter(({ selected }) => selected)
    .map((room) => {
      const isWall = room.apType === 'wall';
      const ceilingBandChoice = room.apTypeDetail === 'double' ? 2 : 1;
      return {
        name: room.name,
        number: Number(room.number),
        isIronGate: unaskedRoomAnswer,
        isOutside: unaskedRoomAnswer,
        isPassagewayFixing: unaskedRoomAnswer,
        isSupportWallAp: isWall ? 1 : 0,
        // Despite its name, this is a number of bands.
        isDoubleFrequencyFirst: isWall ? wallPlateBandChoice : ceilingBandChoice,
        reservePortNum: Number(room.portNumber),
        length: 0,
        area: 0,
        staNumber: room.isPeopleType ? Number(room.staNumber) : 0,
        ...(smb_classify && { smb_classify }),
      };
    });
};

/** Returns the initial form of the switch step. */
export const switchForm = ({
  switchIs100M,
  bandWidth,
  switchIsLayerSelect,
  switchIs3Layer,
  switchIsManage,
}: SchemeRequest): SwitchForm => ({
  bandWidth: switchIs100M ? 100 : (bandWidth ?? 1000),
  isLayerSelect: !!switchIsLayerSelect,
  is3Layer: !!switchIs3Layer,
  isManage: !!switchIsManage,
});

/** Converts the form of the switch step for the cloud. */
export const switchNeeds = (form: SwitchForm, smb_classify?: string) => ({
  isPOE: 1,
  bandWidth: form.bandWidth,
  hasNetworkManager: form.isManage ? 1 : 0,
  layer: form.isLayerSelect && form.is3Layer ? 3 : 2,
  ...(smb_classify && { smb_classify }),
});

/** The functions of gateways, and whether they are chosen at first. */
export const gatewayFlags: Record<GatewayFlag, boolean> = {
  hasFlowControl: true,
  hasInternetControl: true,
  hasWechatCertification: true,
  hasAntiRubbingNet: true,
  hasAcControl: true,
  hasCwmp: true,
  hasGuestNet: false,
  hasVpn: false,
  hasMultilWan: false,
  hasSmartRouting: false,
  hasAntiProxy: false,
  hasFirewall: false,
};

/** Returns the initial form of the gateway step. */
export const gatewayForm = ({ gatewayBandwidth, staNumber }: SchemeRequest): GatewayForm => ({
  bandwidth: gatewayBandwidth || 100,
  staNumber: staNumber || 1,
  ...gatewayFlags,
});

/** Asks for a gateway that manages the access points, too. */
const ACCESS_POINT_CONTROL = 'HUZ';

const fixedGatewayNeeds = { hasAP: 0, has3defense: true, hasWebCertification: true };

/** Converts the form of the gateway step for the cloud. */
export const gatewayNeeds = ({
  bandwidth,
  staNumber,
  hasAcControl,
  hasMultilWan,
  ...flags
}: GatewayForm): GatewayNeeds => ({
  bandWidth: bandwidth,
  staNumber,
  wanNumber: hasMultilWan ? 2 : 1,
  ...fixedGatewayNeeds,
  ...flags,
  hasAcControl: hasAcControl ? ACCESS_POINT_CONTROL : '',
  ...(hasAcControl && ({ acFunction: ACCESS_POINT_CONTROL } satisfies Partial<GatewayNeeds>)),
});

export const generalForm = (): GeneralForm => ({ area: 100, staNumber: 50, portNumber: 0, bandwidth: 100 });

/**
 * Returns what the cloud needs for a quote about a whole place: one room called `name`, simple switches, and a gateway
 * with all functions.
 */
export const generalNeeds = (
  { area, staNumber, portNumber, bandwidth }: GeneralForm,
  name: string,
): Pick<SchemeRequest['sceneReq'], 'gateways' | 'switchs'> & { rooms: SchemeRoom[] } => ({
  rooms: [
    {
      name,
      number: 1,
      isIronGate: 0,
      isOutside: 0,
      isPassagewayFixing: 0,
      isSupportWallAp: 0,
      isDoubleFrequencyFirst: 0,
      reservePortNum: portNumber,
      length: 0,
      area,
      staNumber,
    },
  ],
  switchs: { isPOE: 1, bandWidth: 100, hasNetworkManager: 0, layer: 2 },
  gateways: {
    bandWidth: bandwidth || 100,
    staNumber,
    wanNumber: 1,
    ...fixedGatewayNeeds,
    hasAcControl: ACCESS_POINT_CONTROL,
    hasFlowControl: true,
    hasInternetControl: true,
    hasVpn: true,
    hasWechatCertification: true,
    hasGuestNet: true,
    hasAntiRubbingNet: true,
    hasSmartRouting: true,
    hasAntiProxy: true,
    hasFirewall: true,
    hasCwmp: true,
  },
});
