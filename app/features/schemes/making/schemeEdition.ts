import { Constant } from '#/core/constants/Constant';
import type { RouteName } from '#/core/navigation';

type SchemeEdition = {
  /** Mbps that a switch's ports may have. */
  portRates: number[];
  /** The Internet line and the gateway have a step of their own. */
  asksForGateway: boolean;
  /** People are counted against what a scene takes, room by room. */
  countsPeople: boolean;
  /** One band or both for access points on the ceiling. */
  choosesBands: boolean;
  /** Whoever describes a place as a whole that is too large can call the people who plan it. */
  offersCall: boolean;
  /** The most Mbps for a villa. */
  villaBandwidth: number;
  /** How a room is sent: the marks that say how it is built, and the bands of a wall plate. */
  roomMarks: number;
  wallPlateBands: number;
  /** The device line that the cloud draws from; empty: its own choice. */
  deviceType: string;
  /** The installer decides whether the customer sees prices. */
  showsPrices: boolean;
  sharesFromList: boolean;
  /** Where the user tells what he misses. */
  suggestions: Extract<RouteName, 'Suggestion' | 'Feedback'>;
  /** What the user does is counted. */
  isTracked: boolean;
  /** From a quote that was just made, the phone's back button leads to the list, as the header's does. */
  backKeyToList: boolean;
  /** A quote tells what it costs. */
  hasPrices: boolean;
  /** The user adds rows of his own to a quote. */
  hasOwnRows: boolean;
  /** The most letters of a quote that gets another name, and whether the rules for names hold for it. */
  longestName: number;
  checksName: boolean;
};

const domestic: SchemeEdition = {
  portRates: [100, 1000],
  asksForGateway: true,
  countsPeople: true,
  choosesBands: true,
  offersCall: true,
  villaBandwidth: 500,
  roomMarks: 0,
  wallPlateBands: 0,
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
  roomMarks: 1,
  wallPlateBands: 2,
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

/** In what the two installers' editions differ where they make a quote. */
export const schemeEdition = () => (Constant.isIntlVersion() ? intl : domestic);
