import { G, Path, Rect } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { outlines } from '../icon/outlines';
import type { PortState } from './drawing';

const portColors: Record<PortState, string> = {
  fast: Colors.success5,
  slow: '#E09A2B',
  free: '#B5BECC',
  off: Colors.text4,
  fault: Colors.danger5,
};

type Props = { state: PortState; fibre?: boolean; chosen?: boolean; upsideDown?: boolean };

/**
 * Draws a socket for a network cable, on a field of 24 by 24. Its state can be told without colours: slow has a dashed
 * frame, free a hollow jack, a fault a dark ground, and off is struck through.
 */
export function PortFace({ state, fibre, chosen, upsideDown }: Props) {
  const color = chosen ? Colors.primary5 : portColors[state];
  const isFault = state === 'fault' && !chosen;
  const hollow = { fill: 'none', stroke: color, strokeWidth: 2 };
  const copper = upsideDown ? 'port-copper-up' : 'port-copper-down';
  const jack = outlines[fibre ? 'port-fibre' : copper];
  const ground = isFault ? color : Colors.bg3;
  return (
    <G>
      <Rect
        // An iPhone can't remove the dashes of a line, so another rectangle replaces it.
        key={`${state === 'slow'}`}
        x={0.75}
        y={0.75}
        width={22.5}
        height={22.5}
        rx={4}
        fill={chosen ? Colors.primary1 : ground}
        stroke={color}
        strokeWidth={1.5}
        strokeDasharray={state === 'slow' ? '4 2.5' : undefined}
      />
      <G transform="translate(12 12) scale(0.72) translate(-12 -12)">
        <Path d={jack} {...(state === 'free' ? hollow : { fill: isFault ? Colors.bg3 : color })} />
      </G>
      {state === 'off' ? <Path d="M5 19 19 5" stroke={Colors.text3} strokeWidth={1.5} /> : null}
    </G>
  );
}
