import type { IconName } from '../icon/Iconfont';
import type { Tone } from '../theme';

/** The key of a text, or letters that are the same in every language. */
export type Words = string;

export type PictureNode = { icon: IconName; label?: Words; tone?: Tone };

/** `cable` and `radio` connect; `broken` should and does not; `barred` must not. */
export type PictureLink = 'cable' | 'radio' | 'broken' | 'barred';

/** What `getImage` gives and `Picture` draws. With `english`, its words are English in every language. */
export type Drawing = Shape & { english?: boolean };

/** All pictures are made of the same shapes: a tinted disc, one device, few details. */
type Shape =
  | { kind: 'one'; icon: IconName; tone?: Tone; mark?: { icon: IconName; tone: Tone }; label?: Words }
  /** Devices in a row and what runs between them; one link for all, or one for each. */
  | { kind: 'chain'; nodes: PictureNode[]; links: PictureLink | PictureLink[]; label?: Words }
  /** The phone's list of Wi-Fi networks with the one to choose, or the one that is joined. */
  | { kind: 'wifi'; name: Words; joined?: boolean }
  /** A port of a switch panel. */
  | { kind: 'port'; state: PortState; fibre?: boolean }
  /** Behind a whole page. */
  | { kind: 'ground'; icon: IconName };

export type PortState = 'fast' | 'slow' | 'free' | 'off' | 'fault';
