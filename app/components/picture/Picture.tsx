import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Circle, G, Line, Rect, Text } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';
import { I18n } from '#/core/text/I18n';
import type { IconName } from '../icon/Iconfont';
import { type Tone, tones } from '../theme';
import type { Drawing, PictureLink, PictureNode, Words } from './drawing';
import { Glyph } from './Glyph';
import { GradientRect } from './GradientRect';
import { PortFace } from './PortFace';

type Props = { source: Drawing; style?: StyleProp<ViewStyle>; accessibilityLabel?: string };

/** For each tone, a colour between its ground and its full colour. */
const discColors: Record<Tone, string> = {
  neutral: '#DFE4EC',
  primary: '#D2E2FC',
  success: '#C9E9D7',
  warning: '#FBE2B8',
  danger: '#F9D2D4',
};

type LabelProps = { x: number; y: number; size?: number; color?: string; bold?: boolean; children: string };

const Label = ({ x, y, size = 12, color = Colors.text2, bold, children }: LabelProps) => (
  <Text
    x={x}
    y={y}
    fontSize={size}
    fontWeight={bold ? '600' : '400'}
    fontFamily="System, -apple-system, Roboto, Arial, sans-serif"
    fill={color}
    textAnchor="middle"
  >
    {children}
  </Text>
);

type SingleDrawing = Extract<Drawing, { kind: 'one' }>;

/** An icon on a disc, perhaps with a smaller sign at its corner and a text below. */
const Single = ({ icon, tone = 'primary', mark, label }: SingleDrawing & { label?: string }) => (
  <>
    <Circle cx={100} cy={76} r={70} fill={tones[tone].ground} />
    <Circle cx={100} cy={76} r={49} fill={discColors[tone]} />
    <Glyph name={icon} x={100} y={76} size={54} color={tones[tone].text} />
    {mark ? (
      <>
        <Circle cx={138} cy={112} r={19} fill={Colors.bg3} />
        <Circle cx={138} cy={112} r={16} fill={tones[mark.tone].text} />
        <Glyph name={mark.icon} x={138} y={112} size={20} color={Colors.bg3} />
      </>
    ) : null}
    {label ? (
      <Label x={100} y={166} size={15} color={Colors.text1} bold>
        {label}
      </Label>
    ) : null}
  </>
);

const linkColors: Record<PictureLink, string> = {
  cable: '#A9B7CC',
  radio: Colors.primary5,
  broken: Colors.text3,
  barred: Colors.danger5,
};

/** The line between two devices. One that doesn't connect them has a sign in its middle. */
const Link = ({ link, from, to, y }: { link: PictureLink; from: number; to: number; y: number }) => (
  <>
    <Line
      // An iPhone can't remove the dashes of a line, so another line replaces it.
      key={`${link === 'cable'}`}
      x1={from}
      x2={to}
      y1={y}
      y2={y}
      stroke={linkColors[link]}
      strokeWidth={2.5}
      strokeLinecap="round"
      strokeDasharray={link === 'cable' ? undefined : '1 6'}
    />
    {link === 'barred' || link === 'broken' ? (
      <>
        <Circle cx={(from + to) / 2} cy={y} r={9} fill={linkColors[link]} />
        <Glyph name={link === 'barred' ? 'guanbi' : 'shan'} x={(from + to) / 2} y={y} size={13} color={Colors.bg3} />
      </>
    ) : null}
  </>
);

type ChainProps = {
  nodes: PictureNode[];
  links: PictureLink | PictureLink[];
  label?: string;
  translate: (words: Words) => string;
};

const WIDTH = 320;
/** Larger than this, its words would be larger than the page's. */
const rowStyle: ViewStyle = { maxWidth: 400, alignSelf: 'center' };

/** Devices in a row, with their names below and lines between them. */
function Chain({ nodes, links, label, translate }: ChainProps) {
  const step = WIDTH / nodes.length;
  const radius = nodes.length > 3 ? 26 : 32;
  const centreOf = (index: number) => step * (index + 0.5);
  return (
    <>
      {nodes.slice(1).map((node, index) => (
        <Link
          key={`${node.icon} ${centreOf(index)}`}
          link={Array.isArray(links) ? (links[index] ?? 'cable') : links}
          from={centreOf(index) + radius + 7}
          to={centreOf(index + 1) - radius - 7}
          y={52}
        />
      ))}
      {nodes.map(({ icon, label: name, tone = 'primary' }, index) => (
        <G key={`${icon} ${centreOf(index)}`}>
          <Circle cx={centreOf(index)} cy={52} r={radius} fill={tones[tone].ground} />
          <Glyph name={icon} x={centreOf(index)} y={52} size={radius * 1.1} color={tones[tone].text} />
          {name ? (
            <Label x={centreOf(index)} y={52 + radius + 18}>
              {translate(name)}
            </Label>
          ) : null}
        </G>
      ))}
      {label ? (
        <Label x={WIDTH / 2} y={36} size={13} color={Colors.text1} bold>
          {label}
        </Label>
      ) : null}
    </>
  );
}

/** The top of a phone with its list of Wi-Fi networks. */
const WifiList = ({ name, joined, title }: { name: string; joined?: boolean; title: string }) => {
  const color = joined ? Colors.success5 : Colors.primary5;
  return (
    <>
      <Rect x={40} y={4} width={240} height={190} rx={26} fill={Colors.primary1} />
      <Rect x={50} y={14} width={220} height={190} rx={18} fill={Colors.bg3} />
      <Rect x={135} y={22} width={50} height={6} rx={3} fill={Colors.line2} />
      <Label x={160} y={50} size={13} color={Colors.text1} bold>
        {title}
      </Label>
      <Rect x={60} y={62} width={200} height={38} rx={10} fill={joined ? Colors.success10 : Colors.primary1} />
      <Label x={146} y={86} size={14} color={Colors.text1} bold>
        {name}
      </Label>
      <Glyph name={joined ? 'dagou' : 'wifi'} x={240} y={81} size={20} color={color} />
      {[112, 142].map((y, index) => (
        <G key={y}>
          <Rect x={74} y={y} width={index ? 70 : 96} height={9} rx={4.5} fill={Colors.line2} />
          <Glyph name="wifi" x={240} y={y + 5} size={16} color={Colors.text4} />
        </G>
      ))}
    </>
  );
};

/** The signs behind a page, as [x, y, size]. The lower end stays free for texts. */
const spots = [
  [40, 60, 40],
  [250, 40, 56],
  [150, 150, 84],
  [60, 250, 52],
  [270, 230, 40],
] as const;

/** A coloured ground for a whole page. */
const Ground = ({ icon }: { icon: IconName }) => (
  <>
    <GradientRect width={320} height={360} colors={[Colors.primary6, '#4F8BF5']} to={[0.4, 1]} />
    {spots.map(([x, y, size]) => (
      <G key={`${x} ${y}`}>
        <Circle cx={x} cy={y} r={size * 0.9} fill={Colors.bg3} fillOpacity={0.07} />
        <Glyph name={icon} x={x} y={y} size={size} color="rgba(255, 255, 255, 0.14)" />
      </G>
    ))}
  </>
);

const boxOf = (drawing: Drawing): [width: number, height: number] => {
  if (drawing.kind === 'one') return [200, drawing.label ? 176 : 152];
  if (drawing.kind === 'chain') return [WIDTH, drawing.nodes.some(({ label }) => label) ? 112 : 100];
  if (drawing.kind === 'wifi') return [WIDTH, 168];
  if (drawing.kind === 'port') return [24, 24];
  return [WIDTH, 360];
};

/**
 * Draws one of the application's own pictures, which `getImage` returns by their names. By default it is as wide as its
 * parent; on a wide page, what has words in it stays as large as on a phone.
 */
export function Picture({ source, style, accessibilityLabel }: Props) {
  const [width, height] = boxOf(source);
  const fillsPage = source.kind === 'ground';
  const isRow = source.kind === 'chain' || source.kind === 'wifi';
  // The key of a text has a dot in it; other words are the same in every language.
  const translate = (words: Words) =>
    /^[a-z]\w*\.\w+$/.test(words) ? I18n.t(words, {}, source.english ? 'en' : undefined) : words;
  return (
    <Svg
      viewBox={`0 0 ${width} ${height}`}
      preserveAspectRatio={fillsPage ? 'xMidYMid slice' : 'xMidYMid meet'}
      role={accessibilityLabel ? 'img' : undefined}
      aria-label={accessibilityLabel}
      aria-hidden={!accessibilityLabel}
      style={[{ width: '100%', aspectRatio: width / height }, isRow && rowStyle, style]}
    >
      {source.kind === 'one' ? <Single {...source} label={source.label && translate(source.label)} /> : null}
      {source.kind === 'chain' ? <Chain {...source} translate={translate} /> : null}
      {source.kind === 'wifi' ? (
        <WifiList name={translate(source.name)} joined={source.joined} title={translate('picture.wifi')} />
      ) : null}
      {source.kind === 'port' ? <PortFace {...source} /> : null}
      {source.kind === 'ground' ? <Ground icon={source.icon} /> : null}
    </Svg>
  );
}
