import Svg, { Path } from 'react-native-svg';
import { Iconfont, type IconName } from '#/components/icon/Iconfont';
import { Colors } from '#/core/constants/Colors';
import { clientName } from '#/core/helpers/staInfo';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import { logoFactory } from './logoFactory';

/** Records don't tell what a client is, but its name often does: "Emma's phone", "LGwebOSTV", "会议室电视". */
const kinds: [words: RegExp, icon: IconName][] = [
  [/tablet|ipad|平板|планшет|แท็บเล็ต|máy tính bảng/i, 'tablet'],
  [/laptop|notebook|macbook|笔记本|ноутбук|portátil|dizüstü|แล็ปท็อป|máy tính xách tay/i, 'laptop'],
  [/desktop|computer|\bpc\b|电脑|компьютер|ordenador|bilgisayar|คอมพิวเตอร์|máy tính/i, 'desktop-tower-monitor'],
  [/tv\b|television|电视|телевизор|televisi|ทีวี/i, 'television'],
  [/camera|\bipc\b|摄像|камера|cámara|kamera|กล้อง/i, 'cctv'],
  [/printer|打印|принтер|impresora|yazıcı|pencetak|เครื่องพิมพ์|máy in/i, 'printer'],
  [/phone|手机|телефон|teléfono|móvil|telefon|ponsel|โทรศัพท์|มือถือ|điện thoại|ဖုန်း/i, 'cellphone'],
];

export const iconOf = (name: string) => kinds.find(([words]) => words.test(name))?.[1];

type Props = { client: StaInfo; fromNimbo: boolean; size: number };

/** The logo of a client's maker, or else an icon for its kind. On site, the maker isn't certain. */
export const ClientPicture = ({ client, fromNimbo, size }: Props) => {
  const icon = iconOf(clientName(client, fromNimbo));
  const logo = fromNimbo && logoFactory[client.manufacture || client.manufactureEn || ''];
  if (!logo) return <Iconfont name={icon ?? 'terminal'} size={size} color={Colors.text2} />;
  // Many logos are words, which need more room.
  const logoSize = size * 1.25;
  return (
    <Svg width={logoSize} height={logoSize} viewBox="0 0 24 24" aria-hidden>
      <Path d={logo} fill={Colors.text2} />
    </Svg>
  );
};
