import { Constant } from '#/core/constants/Constant';
import type { RouteName } from '#/core/navigation';

type SchemeEdition = {
  /** Speeds of switch ports to choose from, in Mbps. */
  portRates: number[];
  /** There is a step for the Internet line and the gateway. */
  asksForGateway: boolean;
  /** The people in the rooms are limited by the scene. */
  countsPeople: boolean;
  /** The user chooses one or two bands for access points on the ceiling. */
  choosesBands: boolean;
  /** If a place is too large, the user can call the hotline. */
  offersCall: boolean;
  /** The fastest line for a villa, in Mbps. */
  villaBandwidth: number;
  /**
   * Sent for each room as `isIronGate`, `isOutside` and `isPassagewayFixing`, 1 for yes and 0 for no: the cloud expects
   * these answers, but the user isn't asked.
   */
  unaskedRoomAnswer: number;
  /** Sent for access points in the wall as `isDoubleFrequencyFirst`: the number of their bands, or 0 for no choice. */
  wallPlateBandChoice: number;
  /** The line of devices that the cloud chooses from. Empty leaves the choice to the cloud. */
  deviceType: string;
  /** The installer decides whether the customer sees prices. */
  showsPrices: boolean;
  sharesFromList: boolean;
  /** The screen for suggestions. */
  suggestions: Extract<RouteName, 'Suggestion' | 'Feedback'>;
  /** The user's actions are counted. */
  isTracked: boolean;
  /** After a new quote, the phone's back button leads to the list, like the header's. */
  backKeyToList: boolean;
  /** Quotes show prices. */
  hasPrices: boolean;
  /** The user can add his own rows to a quote. */
  hasOwnRows: boolean;
  /** The most letters in a quote's name. */
  longestName: number;
  /** The general rules for names hold, too. */
  checksName: boolean;
};

const domestic: SchemeEdition = {
  portRates: [100, 1000],
  asksForGateway: true,
  countsPeople: true,
  choosesBands: true,
  offersCall: true,
  villaBandwidth: 500,
  unaskedRoomAnswer: 0,
  wallPlateBandChoice: 0,
  deviceType: '',
  showsPrices: true,
  sharesFromList: true,
  suggestions: 'Suggestion',
  isTracked: true,
  backKeyToList: false,
  hasPrices: true,
  hasOwnRows: true,
  longestName: 60,
  checksName: true,
};

const intl: SchemeEdition = {
  portRates: [100, 1000, 10000],
  asksForGateway: false,
  countsPeople: false,
  choosesBands: false,
  offersCall: false,
  villaBandwidth: 200,
  unaskedRoomAnswer: 1,
  wallPlateBandChoice: 2,
  deviceType: 'tolvar',
  showsPrices: false,
  sharesFromList: false,
  suggestions: 'Feedback',
  isTracked: false,
  backKeyToList: true,
  hasPrices: false,
  hasOwnRows: false,
  longestName: 62,
  checksName: false,
};

/** Returns how this edition makes quotes. */
export const schemeEdition = () => (Constant.isIntlVersion() ? intl : domestic);
